import { computed, proxyRefs } from 'vue'
import { qvFinishSetup, type SetupOwner } from '@/common/housekeeping/qvFinishSetup'
import type { WorkStatus } from '@/common/housekeeping/status/statuses'
import { translateWorkStatusToText, type WorkLike } from '@/common/housekeeping/status/workStatusTexts'
import { t } from '@/i18n/lang'
import { groupBy } from '@/lib/collections/groupBy'
import type { BarHost, ChoiceField } from '@/shell/list/bar/barConfig'
import type { FilterPatch } from '@/shell/list/filters/filters'
import { patchAddress } from '../binding/useDayAndZub'
import type { HousekeepingScreen } from '../binding/useHousekeepingScreen'
import type { WorkGroupRecord } from '../works/workRecords'
import { USUAL_STATUSES, type ListVariant } from './variants'
import type { RoutineStatus } from './workListApi'

/** As the row says it. An additional task is found with the work that is as far as it is. */
const wordsOf = (work: WorkLike & SetupOwner) => translateWorkStatusToText({ ...work, flags: [] }, work)

const keyOf = ({ routineID, workStatus }: RoutineStatus) => `${routineID}_${workStatus}`

/**
 * Filters by the words of the rows. Several statuses may share them: a finished cleaning reads as the
 * inspection that can begin now. The address names one of the statuses. `zubIDs` are those on show.
 */
export function useStatusFilter(
  { type: basicSettingsType, params }: HousekeepingScreen,
  variant: ListVariant,
  zubIDs: () => readonly number[],
) {
  const statusesIn = (zubID: number) => {
    const owner = { zubID, basicSettingsType }
    const routines = qvFinishSetup.stateOf(owner)?.routines.filter(({ enabled }) => enabled) ?? []
    return routines.flatMap(({ ID: routineID, type: routineType }) => {
      const previousWork = routines.find(({ followUpID }) => followUpID === routineID)
      const said = (workStatus: WorkStatus, housekeepingStatus: string) => ({
        words: wordsOf({ ...owner, workStatus, routineType, previousWork, workUnit: { housekeepingStatus } }),
        status: { workStatus, routineID },
      })
      // What waits reads differently in a clean room.
      return (variant.statuses[routineType] ?? USUAL_STATUSES).flatMap((workStatus) =>
        ['dirty', 'clean'].map((roomStatus) => said(workStatus, roomStatus)),
      )
    })
  }
  const options = computed(() => {
    const byWords = groupBy(zubIDs().flatMap(statusesIn), ({ words }) => words)
    return [...byWords].map(([label, alike]) => {
      const statuses = new Map(alike.map(({ status }) => [keyOf(status), status]))
      return { label, value: [...statuses.keys()][0], statuses: [...statuses.values()] }
    })
  })
  const option = computed(() => options.value.find(({ value }) => value && value === params.value.status))

  const field = computed((): ChoiceField => ({
    kind: 'choice',
    key: 'status',
    label: t('Work status', 'housekeeping'),
    options: [{ label: t('All', 'housekeeping') }, ...options.value],
  }))
  const setFilters = ({ status }: FilterPatch) => patchAddress({ status })
  const host: BarHost = {
    defaults: {},
    get filters() {
      return option.value ? { status: option.value.value } : {}
    },
    setFilters,
  }

  return proxyRefs({
    /** In which statuses the rows can be. Nothing while all are shown. */
    chosen: computed(() => option.value?.statuses),
    finds: (work: WorkGroupRecord) => !option.value || wordsOf(work) === option.value.label,
    field,
    host,
    clear: () => setFilters({}),
  })
}
