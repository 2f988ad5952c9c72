import { shallowRef } from 'vue'
import { ajax } from '@/core/http/ajax'
import { ensureHolds } from '@/core/http/answers'
import { user } from '@/core/session/user'
import { rootBus } from '@/lib/rootBus'
import { lazy } from '@/lib/detached'
import { toCalendars, type CalendarListAnswer, type CalendarRecord } from './calendarRecord'

const RELOAD_AFTER_MS = 3_600_000

type CalendarMap = ReadonlyMap<number, CalendarRecord>

const held = shallowRef<{ ownerID: number; map: CalendarMap }>({ ownerID: 0, map: new Map() })
let loadStart = 0

const request = () => ajax<CalendarListAnswer>('calendar/calendarList.json')

/** Those of the logged-in member: another's are not shown after a change of login. */
function current(): CalendarMap {
  const { ownerID, map } = held.value
  return ownerID === user.get().ID ? map : new Map()
}

function applyFor(ownerID: number) {
  return (answer: CalendarListAnswer): void => {
    const calendars = toCalendars(ensureHolds(answer, 'calendar'))
    held.value = { ownerID, map: new Map(calendars.map((calendar) => [calendar.ID, calendar])) }
  }
}

const listen = lazy(() => {
  rootBus.on('cacheUpdated', (keys) => {
    if (keys.includes('calendar')) void calendars.load({ force: true }).catch(() => undefined)
  })
})

/** The member's calendars. Every look-up is reactive. */
export const calendars = {
  /**
   * Reads them unless they are there and younger than an hour. Resolves with the stored or the fresh ones; what
   * comes later shows in the look-ups.
   */
  async load({ force = false } = {}): Promise<void> {
    listen()
    const isFresh = current().size > 0 && Date.now() - loadStart <= RELOAD_AFTER_MS
    if (isFresh && !force) return
    loadStart = Date.now()
    const apply = applyFor(user.get().ID)
    await (force ? request().get().then(apply) : request().getc().map(apply))
  },

  getArray: (): CalendarRecord[] => [...current().values()],
  find: (ID: number): CalendarRecord | undefined => current().get(ID),
  getCalendarsForZub: (zubID: number): CalendarRecord[] =>
    calendars.getArray().filter((calendar) => calendar.zubID === zubID),
  getCalendarColor: (ID: number): string => current().get(ID)?.color ?? '#fff',
  getCalendarName: (ID: number): string => current().get(ID)?.name ?? '',

  /** Whether the member may write an appointment into at least one of the zub's calendars. */
  mayCreateIn: (zubID: number): boolean =>
    calendars.getCalendarsForZub(zubID).some(({ isActive, mayWrite }) => isActive && mayWrite),
}
