import { computed, proxyRefs } from 'vue'
import { qvFinishSetup, type SetupOwner } from '@/common/housekeeping/qvFinishSetup'
import { translateWorkStatusToText, type WorkLike } from '@/common/housekeeping/status/workStatusTexts'
import { t } from '@/i18n/lang'
import { groupBy } from '@/lib/collections/groupBy'
import type { BarHost, ChoiceField } from '@/shell/list/bar/barConfig'
import type { FilterPatch } from '@/shell/list/filters/filters'
import { patchAddress } from '../binding/useDayAndZub'
import type { HousekeepingScreen } from '../binding/useHousekeepingScreen'
import type { WorkGroupRecord } from '../works/workRecords'
import { USUAL_STATUSES, type ListVariant } from './variants'
import type { StatusFilter } from './workListApi'

/** As the row says it. An additional task is found with the work that is as far as it is. */
const wordsOf = (work: WorkLike & SetupOwner) => translateWorkStatusToText({ ...work, flags: [] }, work)

/** Where the same status reads differently: after earlier work, without any, and in a clean room. */
const SITUATIONS: Record<string, WorkLike> = {
  after: { previousWork: {} },
  first: {},
  clean: { workUnit: { housekeepingStatus: 'clean' } },
}

/**
 * Filters by the words of the rows. Several statuses may share them: a finished cleaning reads as the
 * inspection that can begin now. The address names one case in which a row says them. `zubIDs` are those on show.
 */
export function useStatusFilter(
  { type: basicSettingsType, params }: Pick<HousekeepingScreen, 'type' | 'params'>,
  variant: ListVariant,
  zubIDs: () => readonly number[],
) {
  const casesIn = (zubID: number) => {
    const owner = { zubID, basicSettingsType }
    // The rows have read it of each zub with work.
    const routines = qvFinishSetup.knownStateOf(owner)?.routines.filter(({ enabled }) => enabled) ?? []
    return routines.flatMap(({ ID: routineID, type: routineType }) =>
      (variant.statuses[routineType] ?? USUAL_STATUSES).flatMap((workStatus) => {
        const status = { workStatus, routineID }
        return Object.entries(SITUATIONS).map(([situation, facts]) => ({
          key: `${routineID}_${workStatus}_${situation}`,
          words: wordsOf({ ...owner, ...facts, workStatus, routineType }),
          status,
        }))
      }),
    )
  }
  const options = computed(() => {
    const byWords = groupBy(zubIDs().flatMap(casesIn), ({ words }) => words)
    return [...byWords].map(([label, cases]) => ({ label, value: cases[0]?.key, cases }))
  })
  const option = computed(() =>
    options.value.find(({ cases }) => cases.some(({ key }) => key === params.value.status)),
  )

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
    /** What the server can be asked for. Nothing while all rows are shown. */
    chosen: computed((): StatusFilter | undefined => {
      const [status, ...others] = new Set(option.value?.cases.map((one) => one.status))
      // A routine belongs to one zub, and that of another one may say the same.
      const isOnly = !others.length && zubIDs().length === 1
      return status && (isOnly ? status : { workStatus: status.workStatus })
    }),
    finds: (work: WorkGroupRecord) => !option.value || wordsOf(work) === option.value.label,
    field,
    host,
    clear: () => setFilters({}),
  })
}
