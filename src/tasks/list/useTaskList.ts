/*
 * Builds a task list from the ListKind passed in: that object supplies path, defaults, fixed
 * query, sections and create routes, and the code here joins them to the shared list, bar and
 * screen. The filters live in list.filters, which the bar, the subtitle and the PDF dialog all
 * read, so a changed filter reaches them through Vue's reactivity. The section and hotel filters
 * stay out of the request and are decided by the holds test instead.
 */
import { FileSpreadsheet, Printer } from 'lucide'
import { computed, proxyRefs, reactive, watch } from 'vue'
import { router } from '@/core/navigation/router'
import { t, tKey } from '@/i18n/lang'
import { toNumber } from '@/lib/wire'
import { getGroupName } from '@/shell/groups/groups'
import type { BarConfig } from '@/shell/list/bar/barConfig'
import { chosenOption } from '@/shell/list/bar/fields'
import { without } from '@/shell/list/filters/filters'
import { useList } from '@/shell/list/useList'
import { fromName } from '@/shell/members/memberLookup'
import { routeExists } from '@/shell/screen/routeExists'
import { useScreen } from '@/shell/screen/useScreen'
import { dialogs } from '@/ui/dialogs/dialogs'
import ExportSheet from '../export/ExportSheet.vue'
import type { TaskRecord } from '../item/taskRecord'
import { entriesOf, type ListingAnswer } from '../item/tasksApi'
import { openPdfDialog } from '../pdf/openPdfDialog'
import { ownerField, priorityField, sectionField, zubField } from './filterFields'
import type { ListKind } from './listKind'
import { ownerRule } from './ownerRule'
import { isAskedFor, isOfZub } from './sections'

/** The controller of all four lists of the task family. */
export function useTaskList(kind: ListKind) {
  const { isExternalUserInAllZubs } = useScreen()
  // The same reactive object goes to useList and is changed by the watcher below, so it must not
  // be replaced by a copy.
  const search = reactive({ type: kind.searchType, listingObj: true as const })

  const list = useList<TaskRecord, ListingAnswer>({
    path: kind.path,
    idKeys: ['taskID', 'dayID'],
    defaults: kind.defaults,
    adjust: (next, previous) => ownerRule(next, previous, !kind.isByDeadline),
    url: kind.url,
    // Besides section and hotel, a periodEnd equal to passedEnd is dropped, so that the request
    // names no end; a different end is sent. fixedQuery is spread last and therefore overrides a
    // filter of the same name.
    query: ({ passedEnd, ...params }) => ({
      ...without(params, ['section', 'zubID', ...(params.periodEnd === passedEnd ? ['periodEnd'] : [])]),
      ...kind.fixedQuery,
    }),
    entries: entriesOf,
    // A search looks past section and hotel: the entry's type alone decides. Without search text
    // the entry must sit in a section that is asked for and also belong to the chosen hotel.
    holds: (item, filters) =>
      filters.search
        ? kind.holds(item.type)
        : isAskedFor(kind.sections.of(item, filters), filters) && isOfZub(item, filters),
    itemOf: (item) => item,
    search,
    sections: kind.sections,
    open: ({ taskID, dayID }) => router.push(`${kind.path}/detail/${taskID}/${dayID}`),
    savedFilters: { module: kind.module, flags: ['showDone', 'showExpired'], withPeriod: true },
    listStyle: kind.listStyle,
  })

  // A server may know only repair orders under the shared search type.
  watch(
    () => list.filters.search && list.isLoaded && !list.items.length,
    (foundNothing) => {
      // The type is switched at most once. Afterwards it equals ownSearchType, so a second empty
      // answer returns here instead of reloading again and again.
      if (!foundNothing || !kind.ownSearchType || search.type === kind.ownSearchType) return
      search.type = kind.ownSearchType
      void list.pullDownAction()
    },
  )

  // May be undefined, in which case the subtitle falls back to the name of the group.
  const owner = computed(() => ownerField(list.filters, isExternalUserInAllZubs.value))

  const bar = computed((): BarConfig => ({
    filters: [
      owner.value,
      ...kind.fields(),
      priorityField(list.filters, list.items),
      sectionField(list.filters, kind.sections),
      zubField(list.filters),
    ],
    sorts: kind.sorts?.(),
    create: {
      kinds: kind
        .createKinds()
        .filter(({ type, zubs: [zub] }) => zub && routeExists(kind.createRoute(zub.ID, type))),
      createItem: (zubID, type) => router.push(kind.createRoute(zubID, type)),
    },
  }))

  // The order decides: search text comes before the group's name, and that before the chosen owner
  // option. An implied option shows the name of the member behind userID instead of its own label.
  function subTitle(): string | undefined {
    const { search: text, userID, groupID } = list.filters
    if (text) return `${t('Search', 'repairs')} "${text}"`
    if (!owner.value) return getGroupName(toNumber(groupID))
    const option = chosenOption(owner.value, list)
    // Among the member's own items these two stand below "Mine".
    if (!userID && (option?.value === 'byMe' || option?.value === 'forMe'))
      return tKey(`/mine/${option.value}`, 'header')
    return option?.isImplied ? fromName(toNumber(userID)) : option?.label
  }

  function openListPdfDialog() {
    // Sections folded away on the screen are left out of the print, as are those that the section
    // filter excludes.
    const sections = kind.sections.names.filter(
      (name) => isAskedFor(name, list.filters) && !list.sectionsHidden.includes(name),
    )
    // The server knows no filter by hotel, and prints them all.
    const scope = list.filters.zubID ? t('All properties', 'statistic') : undefined
    return openPdfDialog({ type: kind.type, filters: list.getQuery(), scope, sections })
  }

  useScreen(() => {
    // Without a subject the menu gets undefined in place of the export entry.
    const subject = kind.exportSubject?.()
    return {
      title: kind.title(),
      subTitle: subTitle(),
      menu: [
        { label: t('Print as PDF', 'pdf'), icon: Printer, run: openListPdfDialog },
        subject && {
          label: t('Export', 'tasks'),
          icon: FileSpreadsheet,
          run: () => dialogs.open(ExportSheet, { subject }),
        },
        ...kind.manage(),
      ],
    }
  })

  return proxyRefs({
    list,
    bar,
    /** The last day shown, while there may be entries after it. */
    laterThan: computed(() => {
      // Undefined for lists that do not go by deadline, during a search, with a section chosen,
      // and once periodEnd equals passedEnd, because no end is left to go past then.
      const { periodEnd, section, search: text } = list.filters
      return kind.isByDeadline && !text && !section && periodEnd !== list.passedEnd ? periodEnd : undefined
    }),
    showLater: () => list.goPast(list.filters.periodEnd),
  })
}
