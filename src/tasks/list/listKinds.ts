/*
 * Describes each list of the task family as a `ListKind`: tasks, repair orders, guest requests and
 * one list per tool. Plain values are fixed when a list's function is called, while its fields,
 * sorts, create choices and menu rows are functions that read rights and zubs anew at each call.
 * The filter trees of the first three lists are built once, on import, and shared by every call; a
 * tool's location tree is built inside `toolList`, since it depends on the tool's product. The
 * default sort and `sections` belong together, as priority headers appear under certain sorts
 * alone.
 */
import { CircleCheckBig, ClipboardCheck, ConciergeBell, Footprints, LayoutTemplate, Wrench } from 'lucide'
import { treeFilter } from '@/common/pickers/filters/pickerFilters'
import { treesWith, type TreeService } from '@/common/pickers/trees/treeKinds'
import { manageTemplates } from '@/common/templates/manageTemplates'
import { templates } from '@/common/templates/templates'
import { roomLocations } from '@/core/reference/roomLocations'
import { guestRequestTypes, repairType, taskCategories } from '@/core/reference/typeTrees'
import { user } from '@/core/session/user'
import type { TmToolRecord } from '@/core/zubs/tmTools'
import { zubs } from '@/core/zubs/zubs'
import { t, tKey } from '@/i18n/lang'
import { getTodayPlusDays } from '@/lib/dates/calendar'
import { path } from '@/lib/path'
import { toFlag, toNumber } from '@/lib/wire'
import { getIconChar } from '@/shell/items/iconChar'
import { mayCreate } from '@/shell/items/mayCreate'
import { periodText } from '@/shell/list/filters/period'
import { permissionsService } from '@/shell/list/permissionsService'
import { sortListService } from '@/shell/list/vocabulary/sortListService'
import { iconOfGlyph } from '@/ui/icons/glyphs'
import { guestEditor, repairEditor, toolEditor } from '../types/editorKinds'
import { manageActions } from '../types/manageActions'
import { tmToolType } from '../types/tmToolType'
import {
  categoryField,
  locationField,
  memberField,
  parkingField,
  periodField,
  stateField,
  ticketField,
  typeField,
} from './filterFields'
import type { ListKind } from './listKind'
import { deadlineSections, prioritySections } from './sections'

const zubsToCreateIn = (type: string) => user.getSortedZubs().filter(({ ID }) => mayCreate(type, ID))

/**
 * The first of the sorted zubs counts as the current one; a member without zubs has no product.
 */
const currentZubHas = (product: string) => user.getSortedZubs()[0]?.products.includes(product) ?? false

/**
 * One active zub with a dispatcher is enough, since a list can hold items of several zubs.
 */
const hasRepairDispatcher = () => user.getActiveZubs().some((zub) => toFlag(zub.hasRepairDispatcher))

const sortsOf = (category: string) =>
  sortListService.transformSortListForDropdown(sortListService.allSortsList, category)

/** The trees that a list's filters offer: those of the zubs that have such items. */
function filterTrees(products: readonly string[], types: TreeService) {
  return { locations: treesWith(products, roomLocations), types: treesWith(products, types) }
}

const taskTrees = filterTrees(['tasks2', 'walkthroughs', 'inspections'], taskCategories)
const repairTrees = filterTrees(['repairTool'], repairType)
const guestTrees = filterTrees(['guestRequest'], guestRequestTypes)

/** An outside member sees only what concerns them. */
const ownerDefault = (isOutsider: boolean) => (isOutsider ? 'my' : 'all')

export const taskList = (): ListKind => ({
  path: '/tasks',
  url: 'tasks2/v3Listing.json',
  // The period is worked out at each call, so it moves with the day: on 9 March 2026 it runs from
  // 23 February to 12 March.
  defaults: () => ({
    showDone: '0',
    showExpired: '0',
    filter: 'my',
    periodStart: periodText(getTodayPlusDays(-14)),
    periodEnd: periodText(getTodayPlusDays(3)),
  }),
  searchType: 9,
  // Takes an item of any type, where the other lists check for their own.
  holds: () => true,
  type: 'TASK',
  sections: deadlineSections,
  module: 'tasks',
  listStyle: { module: 'taskList', fallback: 'normal' },
  isByDeadline: true,
  icon: CircleCheckBig,
  title: () => t('Tasks', 'tasks'),
  emptyTitle: () => t('No open tasks', 'tasks'),
  fields: () => [
    stateField('tasks'),
    { kind: 'flag', key: 'showExpired', label: t('Show expired', 'tasks') },
    typeField(),
    locationField(taskTrees.locations),
    categoryField(taskTrees.types),
    memberField(),
    periodField(),
  ],
  createKinds: () => [
    {
      label: t('Create task', 'tasks'),
      icon: CircleCheckBig,
      zubs: zubsToCreateIn('TASK'),
    },
    {
      type: 'WALK',
      label: t('Create walk', 'tasks'),
      icon: Footprints,
      zubs: zubsToCreateIn('WALK'),
    },
    {
      type: 'INSPECTION',
      label: t('Create inspection', 'tasks'),
      icon: ClipboardCheck,
      zubs: zubsToCreateIn('INSPECTION'),
    },
  ],
  // Without a type the route is that of a plain task. Walks and inspections share one route and
  // differ in the query: zub 5 with 'INSPECTION' gives /walk/create/5?type=INSPECTION.
  createRoute: (zubID, type) =>
    type ? path`/walk/create/${zubID}?type=${type}` : path`/tasks/create/${zubID}`,
  exportSubject: () => currentZubHas('taskExport') && { type: 'TASK' },
  manage: () => [
    templates.canManageTemplates('tm') && {
      label: t('Manage templates', 'templates'),
      icon: LayoutTemplate,
      run: () => manageTemplates('tm'),
    },
  ],
})

export const repairList = (isOutsider: boolean): ListKind => ({
  path: '/repair',
  url: 'tasks2/v3RepairsListing.json',
  // 'priority' is among the sorts that `sections` names, so the list opens under priority headers.
  // 'notParked' is the first option of `parkingField`, and it applies even if no zub has parking
  // states and the field is left out.
  defaults: () => ({
    showDone: '0',
    filter: ownerDefault(isOutsider),
    sort: 'priority',
    parkingState: 'notParked',
  }),
  searchType: 10,
  holds: (type) => type === 'REPAIR',
  type: 'REPAIR',
  sections: prioritySections(['priority', 'priority_old']),
  module: 'repairs',
  listStyle: { module: 'repairList', fallback: 'split' },
  icon: Wrench,
  title: () => t('Repairs', 'repairs'),
  emptyTitle: () => t('No open repair orders', 'repairs'),
  fields: () => [
    stateField('repair', hasRepairDispatcher()),
    parkingField(),
    locationField(repairTrees.locations),
    categoryField(repairTrees.types),
    memberField(),
    periodField(),
    permissionsService.permissions.repairs.showTickets && ticketField(),
  ],
  sorts: () => sortsOf('repairs'),
  createKinds: () => [
    {
      label: t('Create repair order', 'repairs'),
      icon: Wrench,
      zubs: permissionsService.permissions.repairs.allowCreateZubs,
    },
  ],
  createRoute: (zubID) => path`/repair/create/${zubID}/REPAIR`,
  manage: () => manageActions(repairEditor(), 'repair'),
})

export const guestList = (isOutsider: boolean): ListKind => ({
  path: '/guest',
  url: 'guestRequest/v3Listing.json',
  defaults: () => ({ showDone: '0', filter: ownerDefault(isOutsider), sort: 'priority' }),
  searchType: 12,
  holds: (type) => type === 'GUEST',
  type: 'GUEST',
  sections: prioritySections(['priority', 'priority_old']),
  module: 'guestRequests',
  listStyle: { module: 'guestRequestList', fallback: 'split' },
  icon: ConciergeBell,
  title: () => t('Guest requests', 'guestRequests'),
  emptyTitle: () => t('No open guest requests', 'guestRequests'),
  fields: () => [
    stateField('guestRequest', hasRepairDispatcher()),
    locationField(guestTrees.locations),
    categoryField(guestTrees.types),
    memberField(),
    periodField(),
    permissionsService.permissions.guestRequests.showTickets && ticketField(),
  ],
  // Guest requests use the sorts listed for repairs, as do the tools.
  sorts: () => sortsOf('repairs'),
  createKinds: () => [
    {
      label: t('Create guest request', 'guestRequests'),
      icon: ConciergeBell,
      zubs: permissionsService.permissions.guestRequests.allowCreateZubs,
    },
  ],
  createRoute: (zubID) => path`/guest/create/${zubID}/GUEST`,
  manage: () => manageActions(guestEditor(), 'guest'),
})

export function toolList(tool: TmToolRecord, isOutsider: boolean): ListKind {
  // Read at each call, not kept, so that `holds`, the fields and the create choices follow the
  // zubs' records as they are then.
  const perZub = () => zubs.getTmToolPerZub(tool.key)
  const records = () => Object.values(perZub())
  const icon = iconOfGlyph(getIconChar(tool.icon ?? tool.key))
  const locations = treesWith([tool.productName], roomLocations)
  return {
    path: path`/tmTool/${tool.key}`,
    url: `${tool.baseCtrl}.json`,
    fixedQuery: { toolName: tool.key },
    // Opens by creation time, which isn't among the sorts of `sections`, so there are no headers
    // until the member sorts by priority.
    defaults: () => ({ showDone: '0', filter: ownerDefault(isOutsider), sort: 'createTime' }),
    searchType: 10,
    ownSearchType: tool.v2_tasks_type === 'TOOL1' ? 14 : toNumber(tool.searchType),
    // A tool's item type can differ from zub to zub, so the type in any zub's record counts, not
    // just that of `tool`.
    holds: (type) => records().some((record) => record.v2_tasks_type === type),
    type: tool.v2_tasks_type,
    sections: prioritySections(['priority']),
    module: tool.key,
    listStyle: { module: tool.key, fallback: 'normal' },
    icon,
    title: () => tKey(tool.titleListing, 'tmTool'),
    emptyTitle: () => t('No open entries', 'tmTool'),
    // Each type tree gives a filter of its own, keyed by the tree: 'A' filters by 'AID'. A tree
    // without a label is headed 'Category'. The dispatch state is offered once any zub's record
    // has `hasDispatcher` at all, whatever its value.
    fields: () => [
      stateField(
        'complaints',
        records().some((record) => record.hasDispatcher !== undefined),
      ),
      ...(tool.trees ?? []).map(({ key, label }) =>
        treeFilter(
          label ? tKey(label, 'tmTool') : t('Category', 'tasks'),
          `${key}ID`,
          tmToolType.forKey(key),
        ),
      ),
      locationField(locations),
      memberField(),
      periodField(),
    ],
    sorts: () => sortsOf('repairs'),
    createKinds: () => [
      {
        label: tKey(tool.titleCreate ?? tool.titleDetail, 'tmTool'),
        icon,
        zubs: user.getSortedZubs().filter(({ ID }) => {
          // The right is asked for the type that this zub gives the tool; a zub without the tool
          // has no record and drops out.
          const own = perZub()[ID]
          return own && mayCreate(own.v2_tasks_type, ID)
        }),
      },
    ],
    // A zub without a record of its own falls back to the type of `tool`, so the query has a type
    // in either case.
    createRoute: (zubID) =>
      path`/tmTool/${tool.key}/create/${zubID}?type=${(perZub()[zubID] ?? tool).v2_tasks_type}`,
    exportSubject: () => currentZubHas('glitchExport') && { type: tool.v2_tasks_type, toolInfo: tool },
    // Each tree has its own editor, so the rows of all trees are joined into one list; a tool
    // without trees gets none.
    manage: () => (tool.trees ?? []).flatMap((tree) => manageActions(toolEditor(tool.key, tree))),
  }
}
