/*
 * Joins the day's data, the filter and the sort order into the one object that the overview works
 * with. The address decides the view, the filters and the order, and `arrange` applies the last
 * two to any list of units or works. From the same day the code derives shelves of works, groups
 * of units and room entries, each computed when it is read. Changes by the user go back to the
 * address and return from there.
 */
import { computed, proxyRefs } from 'vue'
import type { BasicSettingsType } from '@/common/housekeeping/variant'
import { router } from '@/core/navigation/router'
import { t } from '@/i18n/lang'
import { groupBy } from '@/lib/collections/groupBy'
import { inAddress } from '@/lib/dates/chosenDay'
import type { BarHost } from '@/shell/list/bar/barConfig'
import { patchAddress } from '../binding/useDayAndZub'
import { useHousekeepingScreen } from '../binding/useHousekeepingScreen'
import { useLabelsAction } from '../labels/useLabelsAction'
import { byMember, byRecipients, byTask, type Shelf } from './day/bundles'
import type { RoomEntry } from './day/rooms'
import { useWorkDay } from './day/useWorkDay'
import type { Listed } from './filter/overviewFilter'
import { useOverviewFilter } from './filter/useOverviewFilter'
import { DEFAULT_SORT, useOverviewSort } from './filter/useOverviewSort'
import { overviewTypeIn, type OverviewType } from './overviewTypes'
import { useOpenWork } from './useOpenWork'

export type HousekeepingCtrl = ReturnType<typeof useHousekeepingCtrl>

/** A closed room without work goes by its own status. */
const standInOf = ({ works, workUnit }: RoomEntry): Listed =>
  works[0] ?? { workUnit, workStatus: workUnit.housekeepingStatus ?? workUnit.frontOfficeStatus }

/** All work of one day in one zub, in housekeeping or in preventive maintenance. */
export function useHousekeepingCtrl(type: BasicSettingsType) {
  const screen = useHousekeepingScreen(type)
  const workDay = useWorkDay(screen)
  // Has to exist before the filter, which lets some parameters rest depending on the view.
  const overviewType = computed(() => overviewTypeIn(screen.params.value, type))
  const filter = useOverviewFilter(screen, workDay, overviewType)
  const sort = useOverviewSort(screen)

  const host: BarHost = {
    searchKey: 'searchText',
    defaults: { sort: DEFAULT_SORT },
    // A getter, so that each reading gives the present filters and order. A plain property would
    // keep those of the moment the host was made.
    get filters() {
      return { ...filter.filters.value, sort: sort.sortKey.value }
    },
    // Filters and order go out as one patch, so the address changes once. A patch without a sort
    // key leaves order and direction alone, and one with the present key turns the direction
    // round.
    setFilters: ({ sort: key, ...patch }) =>
      filter.setFilters({ ...patch, ...(key && sort.orderedBy(String(key))) }),
  }

  // `filter` makes a new array, so sorting in place does not disturb the list that was passed in.
  // Further fields of an item, such as `entry` for the rooms, are kept.
  const arrange = <Item extends Listed>(items: readonly Item[]) =>
    items.filter(filter.isShown).sort(sort.compare)

  // All works of the day go in here; search and filters are not applied at this point.
  const shelves = computed((): Shelf[] => {
    const works = workDay.works.value
    if (overviewType.value !== 'user') return byTask(works)
    if (type === 'ppm') return byRecipients(works)
    return [
      {
        key: 'members',
        // A figure may count what is not listed otherwise.
        bundles: byMember(
          works,
          (screen.basicSettings.value.showUnassignedInOverview ?? false) || filter.figure.value !== undefined,
        ),
      },
    ]
  })

  /** With those of their works that a tapped figure counts. */
  const roomEntries = computed(() =>
    arrange(
      [...workDay.rooms.value.values()]
        .map((entry) => ({ ...entry, works: entry.works.filter(filter.isInFigure) }))
        .map((entry) => ({ ...standInOf(entry), entry })),
    ).map(({ entry }) => entry),
  )

  const unitGroups = computed(() => {
    // Filter and order expect a `Listed`, so each unit is wrapped for `arrange` and unwrapped
    // afterwards.
    const units = arrange(workDay.units.value.map((workUnit) => ({ workUnit }))).map(
      ({ workUnit }) => workUnit,
    )
    const sections = workDay.workSections.value
    // A unit without a room type counts as a room, as only "commonArea" is singled out.
    if (overviewType.value === 'compact') {
      return [
        {
          title: t('Rooms', 'housekeeping'),
          units: units.filter(({ roomType }) => roomType !== 'commonArea'),
        },
        {
          title: t('Common areas', 'housekeeping'),
          units: units.filter(({ roomType }) => roomType === 'commonArea'),
        },
      ]
    }
    // The key is the section object itself, not its ID, so the lookup below must go through the
    // same `sections`. A unit whose section is not found lands under undefined, which becomes the
    // last group, "Without section".
    const bySection = groupBy(units, ({ sectionID }) => sections.find(({ ID }) => ID === sectionID))
    return [...sections, undefined].map((section) => ({
      title: section?.name ?? t('Without section', 'housekeeping'),
      units: bySection.get(section) ?? [],
    }))
  })

  // The refs are unwrapped, so users read `ctrl.overviewType` without `.value`. Taking such a
  // value out into a variable would cut it off from later changes.
  return proxyRefs({
    screen: proxyRefs(screen),
    workDay: proxyRefs(workDay),
    filter: proxyRefs(filter),
    host,
    sorts: sort.sorts,
    overviewType,
    /** Those of the items that the search and the filters let through, in the chosen order. */
    arrange,
    shelves,
    unitGroups: computed(() => unitGroups.value.filter(({ units }) => units.length)),
    roomEntries,
    /** Newest first, whatever the order of the other views. */
    activities: computed(() => workDay.housekeepingActivities.value.filter(filter.isShown)),
    openWork: useOpenWork(screen, workDay),
    labelsAction: useLabelsAction(screen, workDay.refresh),
    // `taskAmountOverviewID` would win over the new view in `overviewTypeIn` if it stayed.
    switchOverviewType: (overviewType: OverviewType) =>
      patchAddress({ overviewType, taskAmountOverviewID: undefined, group: undefined }),
    // The query is built anew from these three values, so filters and order of the overview are
    // not carried along.
    goToAppListing: (orderBy: string) =>
      router.push({
        path: screen.urlBase,
        query: { day: inAddress(screen.day.value), selectedZub: screen.selectedZub.value, orderBy },
      }),
  })
}
