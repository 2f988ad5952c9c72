import { computed } from 'vue'
import { qvFinishSetup, type SetupOwner } from '@/common/housekeeping/qvFinishSetup'
import { defaultRoutineOf } from '@/common/housekeeping/setup/setupState'
import { getUrlBaseForBasicSettingsType, type BasicSettingsType } from '@/common/housekeeping/variant'
import { useLoadOnce } from '@/core/http/useLoad'
import { rights } from '@/core/rights/rights'
import { t } from '@/i18n/lang'
import { selection } from './selection'
import { tellSetupFailure } from './tellSetupFailure'
import { useDayAndZub } from './useDayAndZub'

export type HousekeepingScreen = ReturnType<typeof useHousekeepingScreen>

/**
 * A housekeeping or maintenance screen's first call: settles day and zub, and keeps their set-up state loaded. A screen's
 * own read follows `subject`:
 *
 *     useLoadOnce(async () => (screen.selectedZub.value ? readWork() : undefined), screen.subject)
 */
export function useHousekeepingScreen(type: BasicSettingsType) {
  const dayAndZub = useDayAndZub(type)
  const { day, selectedZub } = dayAndZub
  const subject = computed(() => `${selectedZub.value}/${day.value}`)
  const owner = computed((): SetupOwner => ({ zubID: selectedZub.value, basicSettingsType: type }))

  const load = useLoadOnce(
    async () => {
      if (!selectedZub.value) return undefined
      selection.zubID = selectedZub.value
      return qvFinishSetup.read(owner.value, day.value)
    },
    subject,
    { onFailure: (failure) => tellSetupFailure(type, failure) },
  )

  // As it is by now: a label may have been saved since.
  const setup = computed(() => load.data.value && (qvFinishSetup.stateOf(owner.value) ?? load.data.value))

  return {
    ...dayAndZub,
    type,
    urlBase: getUrlBaseForBasicSettingsType(type),
    /** Changes whenever the day or the zub does. */
    subject,
    /** By whose set-up the screen words and colours what it shows. */
    owner,
    hasNoZub: computed(() => rights.isResolved && !selectedZub.value),

    /** Never that of another day or zub: nothing while theirs is being read. */
    setup,
    /** The set-up state has come, or has failed. */
    isSettled: computed(() => setup.value !== undefined || load.failure.value !== undefined),
    error: computed(() =>
      load.failure.value
        ? t('Error loading setup progress. Please contact our support team.', 'housekeeping')
        : '',
    ),
    /** Reads it anew, unless it is there. */
    retry: () => (setup.value ? Promise.resolve() : load.askAgain()),

    basicSettings: computed(() => setup.value?.settings.basicSettings ?? {}),
    routines: computed(() => setup.value?.routines ?? []),
    defaultHousekeepingRoutine: computed(() => defaultRoutineOf(setup.value, 'housekeeping')),
    defaultInspectionRoutine: computed(() => defaultRoutineOf(setup.value, 'inspection')),
    defaultGuestServiceRoutine: computed(() => defaultRoutineOf(setup.value, 'guestService')),
  }
}
