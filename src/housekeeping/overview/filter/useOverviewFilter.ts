/*
 * Turns the address parameters of the overview into a filter for its items and into the fields of
 * the filter bar. Parameters come in through `params`, are cut down to those that apply in the
 * present view, and end up in the object that `isShown` tests each item against. Changes go the
 * other way: they are written to the address, and the computed values follow from there. The room
 * types are loaded for the chosen zub and translate a chosen room type into unit IDs.
 */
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
import { countsUnits, figureIn, figureLabel, figureText, isCounted } from '../../statistic/figure'
import type { StatusSeriesRecord } from '../../statistic/statusSeries'
import type { WorkGroupRecord } from '../../works/workRecords'
import type { WorkDayState } from '../day/useWorkDay'
import { showsUnits, type OverviewType } from '../overviewTypes'
import { isShown, type Listed, type OverviewFilter } from './overviewFilter'

/**
 * `clear` and `showFigure` reset exactly these parameters, so one that is missing here would
 * survive both and would not count for `isActive` either.
 */
const KEYS = ['searchText', 'roomStatus', 'frontOfficeStatus', 'workStatus', 'settingGroup', 'figure']

/**
 * The search and the filters. They stand in the address, so that Back finds them again and a statistic can link to what it
 * counted.
 */
export function useOverviewFilter(
  { selectedZub, owner, params }: HousekeepingScreen,
  { works, housekeepingActivities }: WorkDayState,
  overviewType: Readonly<Ref<OverviewType>>,
) {
  /** The figure that was tapped. In a view that lists something else than it counts it rests. */
  const figure = computed(() => {
    const named = figureIn(params.value.figure)
    // Both sides must agree: a figure that counts units applies in "compact" and "sections", one
    // that counts works in the other views, and neither in "activity".
    const isListed =
      overviewType.value !== 'activity' && named && countsUnits(named) === showsUnits(overviewType.value)
    return isListed ? named : undefined
  })
  /** Rooms have no work status, so that rests while they are listed. */
  const hasWorkStatus = computed(() => !showsUnits(overviewType.value))
  const filters = computed(() => {
    // A resting key is only left out of the result. Its parameter stays in the address, so it
    // applies again once the view is one that can use it.
    const rests = (key: string) =>
      (key === 'figure' && !figure.value) || (key === 'workStatus' && !hasWorkStatus.value)
    return applyPatch(
      {},
      Object.fromEntries(KEYS.map((key) => [key, rests(key) ? undefined : params.value[key]])),
    )
  })
  // An emptied field becomes undefined, so `{ searchText: '' }` is passed on as `{ searchText:
  // undefined }`.
  const setFilters = (patch: FilterPatch) =>
    patchAddress(Object.fromEntries(Object.entries(patch).map(([key, value]) => [key, value || undefined])))

  // Without a chosen zub there is nothing to ask for, and the room types stay empty.
  const handle = useLoadOnce(
    async () => (selectedZub.value ? settingGroups.getForZub(selectedZub.value) : undefined),
    selectedZub,
  )
  // Keyed by text, because the chosen room type comes from the address as text. Groups without
  // work units are left out, as choosing one could never list anything.
  const roomTypes = computed(() => {
    const groups = handle.data.value?.settingGroups.filter(({ workUnits }) => workUnits?.length) ?? []
    return new Map(groups.map((group) => [String(group.superSettingGroupID), group]))
  })
  // Each zub has its own room types, and counts by its own set-up.
  watch(selectedZub, (_, before) => {
    // `before` is empty when the first zub is set, so the filters a link brought along survive the
    // opening of the screen. Only a change from one zub to another clears them.
    const ofZub = ['settingGroup', 'figure']
    if (before && ofZub.some((key) => params.value[key])) void setFilters(clearing(ofZub))
  })

  // `figure` is still the address text within `statuses`, so the parsed figure has to come after
  // the spread to replace it.
  const filter = computed((): OverviewFilter => {
    const { searchText: search, settingGroup = '', ...statuses } = filters.value
    // While the room types are loading, or when the chosen one is unknown, this is undefined.
    // `isShown` takes that as no restriction, whereas an empty list would hide every unit.
    const unitIDs = roomTypes.value.get(settingGroup)?.workUnits?.map(({ ID }) => ID)
    return { ...statuses, search, unitIDs, figure: figure.value }
  })

  function field(key: string, label: string, choices: { value: string; label: string }[]): ChoiceField {
    return { kind: 'choice', key, label, options: [{ label: t('All', 'housekeeping') }, ...choices] }
  }

  function statusField(key: string, label: string, statuses: string[], textOf: (status: string) => string) {
    // The chosen status is offered even when no item has it at the moment, or the field could not
    // show what it is set to. With "open", "open" and "done" in the list and "paused" chosen, the
    // set holds "open", "done" and "paused".
    const values = new Set([...statuses, filters.value[key] ?? []].flat())
    return field(
      key,
      label,
      [...values].map((value) => ({ value, label: textOf(value) })),
    )
  }

  const fields = computed(() => {
    // Cleanings and inspections share their statuses, so these are named without a kind of work.
    const unitText = (status: string) => translateWorkUnitStatus(status, owner.value)
    const workText = (workStatus: string) =>
      translateWorkStatusToText({ workStatus, routineType: 'generic' }, owner.value)
    // The choices follow what the view lists, since an activity has the status of a past change
    // and a work has its present one.
    const listed = overviewType.value === 'activity' ? housekeepingActivities.value : works.value
    const workStatuses = listed.map(({ workStatus }) => workStatus).sort()
    const types = [...roomTypes.value].map(([value, { name }]) => ({ value, label: name }))
    // The figure field offers just the present figure beside "All", so here it can be dropped but
    // not exchanged for another.
    const { figure: value = '' } = filters.value
    return [
      figure.value !== undefined &&
        field('figure', t('Progress', 'housekeeping'), [
          { value, label: figureLabel(figure.value, owner.value) },
        ]),
      hasWorkStatus.value &&
        statusField('workStatus', t('Work status', 'housekeeping'), workStatuses, workText),
      statusField(
        'roomStatus',
        t('Room status', 'housekeeping'),
        getAvailableHousekeepingStati(owner.value),
        unitText,
      ),
      statusField(
        'frontOfficeStatus',
        t('Front office status', 'housekeeping'),
        ['vacant', 'occupied'],
        unitText,
      ),
      types.length > 0 && field('settingGroup', t('Room type', 'housekeeping'), types),
    ]
  })

  return {
    filters,
    fields,
    figure,
    isActive: computed(() => Object.keys(filters.value).length > 0),
    setFilters,
    clear: () => setFilters(clearing(KEYS)),
    // Looks at the figure alone and ignores search and statuses. The room view uses it to thin out
    // the works within a room before the room itself is filtered.
    isInFigure: (work: WorkGroupRecord) => !figure.value || isCounted(work, figure.value, owner.value),
    isShown: (item: Listed) => isShown(item, filter.value, owner.value),
    /** Lists all that a series counts, whatever was searched and filtered before. */
    showFigure: (of: string, { counters }: StatusSeriesRecord) =>
      setFilters({ ...clearing(KEYS), figure: figureText(of, counters) }),
  }
}
