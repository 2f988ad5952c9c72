import { computed, watch, type Ref } from 'vue'
import {
  getAvailableHousekeepingStati,
  translateWorkUnitStatus,
} from '@/common/housekeeping/status/roomStatusTexts'
import { translateWorkStatusToText } from '@/common/housekeeping/status/workStatusTexts'
import { useLoadOnce } from '@/core/http/useLoad'
import { t } from '@/i18n/lang'
import type { ChoiceField } from '@/shell/list/bar/barConfig'
import { applyPatch, clearing, type FilterPatch } from '@/shell/list/filters/filters'
import { patchAddress } from '../../binding/useDayAndZub'
import type { HousekeepingScreen } from '../../binding/useHousekeepingScreen'
import { settingGroups } from '../../resources/settingGroups'
import type { StatusSeriesRecord } from '../../statistic/statusSeries'
import type { WorkDayState } from '../day/useWorkDay'
import type { OverviewType } from '../overviewTypes'
import {
  criteriaOfUnitSeries,
  criteriaOfWorkSeries,
  isShown,
  type Listed,
  type OverviewFilter,
  type StatusCriteria,
  type StatusCriterion,
} from './overviewFilter'
import { noteSeriesName, seriesNameOf } from './seriesNames'

const KEYS = ['searchText', 'roomStatus', 'frontOfficeStatus', 'workStatus', 'settingGroup']

/**
 * The search and the filters. They stand in the address, so that Back finds them again and a statistic can link to what it
 * counted. As the bar wants them, they are texts: several statuses are joined by commas.
 */
export function useOverviewFilter(
  { selectedZub, params }: HousekeepingScreen,
  { works, housekeepingActivities }: WorkDayState,
  overviewType: Readonly<Ref<OverviewType>>,
) {
  const filters = computed(() =>
    applyPatch({}, Object.fromEntries(KEYS.map((key) => [key, params.value[key]]))),
  )
  const setFilters = (patch: FilterPatch) =>
    patchAddress(Object.fromEntries(Object.entries(patch).map(([key, value]) => [key, value || undefined])))

  const handle = useLoadOnce(
    async () => (selectedZub.value ? settingGroups.getForZub(selectedZub.value) : undefined),
    selectedZub,
  )
  const roomTypes = computed(() => {
    const groups = handle.data.value?.settingGroups.filter(({ workUnits }) => workUnits?.length) ?? []
    return new Map(groups.map((group) => [String(group.superSettingGroupID), group]))
  })
  watch(selectedZub, (_, before) => {
    if (before && filters.value.settingGroup) void setFilters({ settingGroup: undefined })
  })

  const filter = computed((): OverviewFilter => {
    const { searchText, roomStatus, frontOfficeStatus, workStatus, settingGroup = '' } = filters.value
    return {
      search: searchText,
      roomStatus: roomStatus?.split(','),
      frontOfficeStatus: frontOfficeStatus?.split(','),
      workStatus: workStatus?.split(','),
      unitIDs: roomTypes.value.get(settingGroup)?.workUnits?.map(({ ID }) => ID),
    }
  })

  function field(key: string, label: string, choices: { value: string; label: string }[]): ChoiceField {
    return { kind: 'choice', key, label, options: [{ label: t('All', 'housekeeping') }, ...choices] }
  }

  function statusField(
    key: StatusCriterion,
    label: string,
    statuses: string[],
    textOf: (status: string) => string,
  ) {
    const values = new Set([...statuses, filters.value[key] ?? []].flat())
    const eachOf = (value: string) => value.split(',').map(textOf).filter(Boolean).join(', ')
    const labelOf = (value: string) => textOf(value) || seriesNameOf(value) || eachOf(value)
    const choices = [...values].map((value) => ({ value, label: labelOf(value) }))
    return field(key, label, choices)
  }

  const fields = computed(() => {
    // Cleanings and inspections share their statuses, so these are named without a kind of work.
    const workText = (workStatus: string) => translateWorkStatusToText({ workStatus, routineType: 'generic' })
    const listed = overviewType.value === 'activity' ? housekeepingActivities.value : works.value
    const workStatuses = listed.map(({ workStatus }) => workStatus).sort()
    const types = [...roomTypes.value].map(([value, { name }]) => ({ value, label: name }))
    return [
      statusField('workStatus', t('Work status', 'housekeeping'), workStatuses, workText),
      statusField(
        'roomStatus',
        t('Room status', 'housekeeping'),
        getAvailableHousekeepingStati(),
        translateWorkUnitStatus,
      ),
      statusField(
        'frontOfficeStatus',
        t('Front office status', 'housekeeping'),
        ['vacant', 'occupied'],
        translateWorkUnitStatus,
      ),
      types.length > 0 && field('settingGroup', t('Room type', 'housekeeping'), types),
    ]
  })

  function filterBySeries({ label }: StatusSeriesRecord, criteria: StatusCriteria | undefined) {
    if (!criteria) return
    noteSeriesName(label, criteria)
    const texts = Object.entries(criteria).map(([key, statuses]) => [key, statuses.join()] as const)
    const { searchText } = filters.value
    void setFilters({ ...clearing(KEYS), searchText, ...Object.fromEntries(texts) })
  }

  return {
    filters,
    fields,
    isActive: computed(() => Object.keys(filters.value).length > 0),
    setFilters,
    clear: () => setFilters(clearing(KEYS)),
    isShown: (item: Listed) => isShown(item, filter.value),
    onWorkChartClick: (series: StatusSeriesRecord) => filterBySeries(series, criteriaOfWorkSeries(series)),
    onWorkUnitChartClick: (series: StatusSeriesRecord) =>
      filterBySeries(series, criteriaOfUnitSeries(series)),
  }
}
