import { computed } from 'vue'
import { useLoad } from '@/core/http/useLoad'
import { roomLocations } from '@/core/reference/roomLocations'
import { t } from '@/i18n/lang'
import { getStatusChanges } from '../../binding/bindingApi'
import type { HousekeepingScreen } from '../../binding/useHousekeepingScreen'
import { useRoutinesRead } from '../../binding/useRoutinesRead'
import { getAllWorkTimes, getWorkDay } from '../overviewApi'
import { activitiesOf } from '../activity/activities'
import { breaksOf, statusChangesOf } from './activity'
import { isInUse, roomEntriesOf } from './rooms'
import { shownRoutinesOf, type ShownRoutines } from './shownRoutines'

export type WorkDayState = ReturnType<typeof useWorkDay>

/** All work of the screen's day and zub. Whatever was read for another is dropped before the next paint. */
export function useWorkDay(screen: HousekeepingScreen) {
  const { day, selectedZub, setup, subject, type } = screen
  const shown = computed((): ShownRoutines =>
    setup.value ? shownRoutinesOf(setup.value, type) : { groups: [], routines: [] },
  )

  const reading = useRoutinesRead(() => shown.value.routines.map(({ ID }) => ID))

  // Beside the set-up state, though nothing shows before that is there, too.
  const main = useLoad(
    (options) =>
      selectedZub.value
        ? reading(getWorkDay(day.value, selectedZub.value, type), options)
        : Promise.resolve(undefined),
    subject,
  )
  const workDay = computed(() => (setup.value ? main.data.value : undefined))
  const workList = computed(() => workDay.value?.workList ?? [])
  // The tree only names the units that have no name of their own.
  void roomLocations.load().catch(() => undefined)

  const members = computed(() => [...new Set(workList.value.map(({ userID }) => userID).filter(Boolean))])

  // These two follow the work, and may fail without taking it off the screen. What they are read for may differ between the
  // day that the phone has kept and the server's.
  const changes = useLoad(
    async () => {
      if (!workDay.value) return undefined
      return getStatusChanges(day.value, selectedZub.value, shown.value.groups)
    },
    () => workDay.value && [subject.value, ...shown.value.groups].join(),
  )
  const times = useLoad(
    async () => {
      if (!workDay.value) return undefined
      return getAllWorkTimes(day.value, selectedZub.value, members.value)
    },
    () => workDay.value && [subject.value, ...members.value].join(),
  )

  async function refresh() {
    const wasLoaded = workDay.value !== undefined
    await Promise.all([screen.retry(), main.askAgain()])
    if (wasLoaded) await Promise.all([changes.reload(), times.reload()])
  }

  const works = computed(() =>
    type === 'ppm'
      ? workList.value
      : workList.value.filter(({ routineID }) => shown.value.routines.some(({ ID }) => ID === routineID)),
  )
  const units = computed(() =>
    (workDay.value?.workUnits ?? [])
      .filter(isInUse)
      .filter(({ roomType }) => roomType !== 'commonArea' || screen.basicSettings.value.enableCommonAreas),
  )

  return {
    isLoaded: computed(() => workDay.value !== undefined),
    isLoading: computed(() => !screen.isSettled.value || main.isLoading.value),
    hasFailed: computed(() => Boolean(screen.error.value) || main.failure.value !== undefined),
    refresh,

    routines: computed(() => shown.value.routines),
    /** Of every routine group; in housekeeping, `works` holds those of the shown one. */
    workList,
    works,
    units,
    workSections: computed(() => workDay.value?.workSections ?? []),
    rooms: computed(() => roomEntriesOf(works.value, units.value, shown.value)),

    statusChanges: computed(() => changes.data.value && statusChangesOf(changes.data.value)),
    /** How the status changes are being read, for the view that shows nothing else. */
    activityStream: changes,
    housekeepingActivities: computed(() =>
      activitiesOf(changes.data.value ?? [], workList.value, units.value),
    ),
    breaks: computed(() => breaksOf(times.data.value ?? [])),
    activityError: computed(() => {
      if (changes.failure.value) return t('Error loading activity stream', 'housekeeping')
      return times.failure.value ? t('Error loading work time', 'housekeeping') : ''
    }),
  }
}
