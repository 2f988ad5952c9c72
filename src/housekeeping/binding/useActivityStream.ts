import { computed } from 'vue'
import { translateWorkStatusToText } from '@/common/housekeeping/status/workStatusTexts'
import { useLoad } from '@/core/http/useLoad'
import { t } from '@/i18n/lang'
import { getPmsFieldsToConfirm, getStatusChanges } from './bindingApi'
import type { HousekeepingScreen } from './useHousekeepingScreen'

/** The latest status changes of the screen's day and zub. Apart from the binding, so that lists do not pay for it. */
export function useActivityStream({
  day,
  selectedZub,
  setup,
  currentHousekeepingStepGroup,
}: HousekeepingScreen) {
  const { data, failure, isLoading, reload } = useLoad(async () => {
    if (!setup.value) return undefined
    const group = currentHousekeepingStepGroup.value
    return getStatusChanges({
      day: day.value,
      zubID: selectedZub.value,
      routineGroup: group?.group ?? null,
      routineID: group?.firstRoutineID,
    })
  }, setup)

  return {
    isLoading,
    housekeepingActivities: computed(() =>
      (data.value ?? []).map((change) => ({
        ...change,
        statusText: translateWorkStatusToText({ ...change, workStatus: change.newStatus }),
      })),
    ),
    activityStreamError: computed(() =>
      failure.value ? t('Error loading activity stream', 'housekeeping') : '',
    ),
    updateActivityStream: reload,
  }
}

/** The number of PMS fields that wait for confirmation in the screen's zub; 0 until it is known. */
export function usePmsFieldsToConfirm({ selectedZub }: HousekeepingScreen) {
  const { data } = useLoad(
    async () => (selectedZub.value ? getPmsFieldsToConfirm(selectedZub.value) : 0),
    selectedZub,
  )
  return computed(() => data.value ?? 0)
}
