import { watch } from 'vue'
import { getDateText } from '@/core/dates/dateTexts'
import { fromServerDay } from '@/core/dates/hotelClock'
import { ajax } from '@/core/http/ajax'
import { ensureSuccess } from '@/core/http/answers'
import { loginProcess } from '@/core/session/loginProcess'
import { user } from '@/core/session/user'
import { t, tn } from '@/i18n/lang'
import { getToday } from '@/lib/dates/calendar'
import { currentMinute } from '@/lib/dates/currentTime'
import { toStamp } from '@/lib/dates/stamps'
import { lazy } from '@/lib/detached'
import { isRecord, readEach, toNumber, type WireList, type WireNumber } from '@/lib/wire'
import { defineReference, type ReferenceAnswer } from './reference'

const MAX_AGE_MS = 300_000

interface StandIn<ID> {
  type: 'group' | 'projectUser'
  standInID: ID
}

/** The first and the last day, each as its start on this device. */
export interface Absence {
  startTime: number
  endTime: number
  standInList: StandIn<number>[]
}

export interface WireAbsence {
  startTime: WireNumber
  endTime: WireNumber
  standInList?: WireList<StandIn<WireNumber>>
}

export interface AbsenceAnswer extends ReferenceAnswer {
  absence?: Record<string, WireAbsence | null> | null
}

function readAbsence({ startTime, endTime, standInList }: WireAbsence): Absence {
  return {
    startTime: fromServerDay(startTime) ?? 0,
    endTime: fromServerDay(endTime) ?? 0,
    standInList: readEach(standInList, ({ type, standInID }) => ({ type, standInID: toNumber(standInID) })),
  }
}

const reference = defineReference({
  endpoint: 'user/absence.json',
  after: loginProcess,
  read: (answer: AbsenceAnswer): ReadonlyMap<number, Absence> =>
    new Map(
      Object.entries(answer.absence ?? {}).flatMap(([ID, absence]) =>
        isRecord(absence) ? [[toNumber(ID), readAbsence(absence)]] : [],
      ),
    ),
})

/** The server names only those who are away on the day, which may begin there at another hour than here. */
const followDays = lazy(() =>
  watch(
    () => currentMinute().getHours(),
    () => void (user.isLoggedIn() && reference.refresh()),
  ),
)

let lastRefresh: number | undefined

function isAbsent(userID: WireNumber): Absence | false {
  lastRefresh ??= Date.now()
  followDays()
  const absence = reference.data.get(toNumber(userID))
  // The phone may have kept one that has ended since.
  return absence !== undefined && absence.endTime >= toStamp(getToday()) && absence
}

/** Who is away, until when, and who stands in. */
export const absenceInfo = Object.assign(reference, {
  get: () => reference.data,
  isAbsent,

  /** No cache hint names the absences, so those who show them ask for this. */
  refreshIfStale(): void {
    void reference.load()
    lastRefresh ??= Date.now()
    if (Date.now() - lastRefresh <= MAX_AGE_MS) return
    lastRefresh = Date.now()
    void reference.refresh()
  },

  getTooltip(userID: WireNumber): string {
    const absence = isAbsent(userID)
    if (!absence) return ''
    return t('Absent from [from_date] to [to_date]', 'user', {
      '[from_date]': getDateText(absence.startTime),
      '[to_date]': getDateText(absence.endTime),
    })
  },

  getChatInfo(userID: WireNumber): string {
    const absence = isAbsent(userID)
    return absence ? t('Absent until [to_date]', 'user', { '[to_date]': getDateText(absence.endTime) }) : ''
  },

  getStandInList(userID: WireNumber): Absence['standInList'] {
    const absence = isAbsent(userID)
    return absence ? absence.standInList : []
  },

  /** The question whether to add the stand-ins of that name; empty for a member who is not absent. */
  getAbsenceUserInfo(userID: number, name: string, standIns: readonly string[]): string {
    const absence = isAbsent(userID)
    if (!absence) return ''
    return tn(
      '[user_name] is absent until [to_date]. Do you want to add the defined substitute, %names, to the recipients?',
      '[user_name] is absent until [to_date]. Do you want to add the defined substitutes, %names, to the recipients?',
      standIns.length,
      'user',
      {
        '[user_name]': name,
        '[to_date]': getDateText(absence.endTime),
        '%names': standIns.join(', '),
      },
    )
  },

  /** Ends the member's own absence. */
  async endAbsence(): Promise<void> {
    try {
      ensureSuccess(await ajax<ReferenceAnswer>('user/endAbsence').get())
    } catch (failure) {
      // It may have ended all the same.
      void reference.refresh()
      throw failure
    }
    await reference.refresh()
  },
})
