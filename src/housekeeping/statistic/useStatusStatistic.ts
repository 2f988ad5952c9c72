import { computed, watch } from 'vue'
import { qvFinishSetup } from '@/common/housekeeping/qvFinishSetup'
import type { BasicSettingsType } from '@/common/housekeeping/variant'
import type { WorkGroupRecord, WorkUnitRecord } from '../works/workRecords'
import { simpleBarOf } from './simpleBar'
import { seriesOf } from './statusSeries'
import {
  countUnits,
  countWork,
  withoutInspection,
  type StatisticRules,
  type StatusStatsRecord,
} from './statusStats'

export interface StatisticSource {
  workList?: readonly WorkGroupRecord[]
  /** Counted when there is no work. */
  workUnitList?: readonly WorkUnitRecord[]
  /** Shown in place of counting. */
  predefinedStats?: StatusStatsRecord
  /** Counts only this member's work. */
  userId?: number
  /** "housekeeping" unless given. */
  routineType?: string
  splitOccupiedVacant?: boolean
  splitDirtyPickup?: boolean
  /** Switches the set-up state to this variant, for a screen that has not done so itself. */
  basicSettingsType?: BasicSettingsType
}

export function useStatusStatistic(source: StatisticSource) {
  watch(
    () => source.basicSettingsType,
    (type) => {
      if (type || !qvFinishSetup.settings) void qvFinishSetup.ensureLoaded(type)
    },
    { immediate: true },
  )

  const rules = computed((): StatisticRules => ({
    routineType: source.routineType || 'housekeeping',
    isInspectionEnabled: qvFinishSetup.isInspectionEnabled,
    showUnassignedInOverview: qvFinishSetup.basicSettings.showUnassignedInOverview,
    splitDirtyPickup: source.splitDirtyPickup,
    splitOccupiedVacant: source.splitOccupiedVacant,
  }))

  function count(): StatusStatsRecord {
    const { workList, workUnitList = [], userId } = source
    if (!workList?.length) return countUnits(workUnitList, rules.value)
    const works = workList.filter(({ userID }) => !userId || userID === userId)
    return countWork(works, (ID) => qvFinishSetup.getRoutineByID(ID)?.type, rules.value)
  }

  const stats = computed(() => {
    const counted = source.predefinedStats ?? count()
    return rules.value.isInspectionEnabled ? counted : withoutInspection(counted)
  })

  return {
    stats,
    series: computed(() => seriesOf(stats.value, rules.value, qvFinishSetup.qvColors)),
    simpleBar: computed(() => simpleBarOf(stats.value, rules.value, qvFinishSetup.qvColors)),
  }
}
