/*
 * Counts work or units by status and derives a chart series and a simple bar from the counts. The
 * rules are computed first; the counts read them, and both drawings read the same counts and
 * rules, so they agree with each other. Ready-made stats replace the counting but still go through
 * the inspection step.
 */
import { computed } from 'vue'
import { qvFinishSetup, type SetupOwner } from '@/common/housekeeping/qvFinishSetup'
import type { WorkGroupRecord, WorkUnitRecord } from '../works/workRecords'
import { ownRules } from './ownRules'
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
  owner: SetupOwner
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
}

export function useStatusStatistic(source: StatisticSource) {
  // The owner's rules are spread first, so the three fields after them win, even where a split is
  // undefined.
  const rules = computed((): StatisticRules => ({
    ...ownRules(source.owner),
    routineType: source.routineType || 'housekeeping',
    splitDirtyPickup: source.splitDirtyPickup,
    splitOccupiedVacant: source.splitOccupiedVacant,
  }))

  function count(): StatusStatsRecord {
    const { workList, workUnitList = [], userId } = source
    if (!workList?.length) return countUnits(workUnitList, rules.value)
    // A missing or zero `userId` keeps everyone's work. The empty-list check comes before this
    // filter, so a member with no work among that of others gets the counts of no works, not those
    // of the units.
    const works = workList.filter(({ userID }) => !userId || userID === userId)
    return countWork(works, (ID) => qvFinishSetup.routineOf(source.owner, ID)?.type, rules.value)
  }

  const stats = computed(() => {
    const counted = source.predefinedStats ?? count()
    return rules.value.isInspectionEnabled ? counted : withoutInspection(counted)
  })

  return {
    stats,
    series: computed(() => seriesOf(stats.value, rules.value, source.owner)),
    simpleBar: computed(() => simpleBarOf(stats.value, rules.value, source.owner)),
  }
}
