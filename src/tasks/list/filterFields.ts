/*
 * Builds the filter fields that the task lists show, some from the current filters, others from
 * what the member's zubs have. A builder with no choice to offer returns false instead of a field,
 * and the lists put that false among their fields as it is. An option's `also` sets further
 * filters along with the chosen value. Labels are looked up at each call, so a field is built anew
 * when it is needed, not kept.
 */
import { recipientFilter, treeFilter } from '@/common/pickers/filters/pickerFilters'
import type { TreeSource } from '@/common/pickers/trees/treeKinds'
import { user } from '@/core/session/user'
import { zubs } from '@/core/zubs/zubs'
import { t, tKey } from '@/i18n/lang'
import { toFlag, toNumber } from '@/lib/wire'
import type { ChoiceField, FilterField, FilterOption } from '@/shell/list/bar/barConfig'
import type { Filters } from '@/shell/list/filters/filters'
import { filtersListService } from '@/shell/list/vocabulary/filtersListService'
import { statesService } from '@/shell/list/vocabulary/statesService'
import { fromName } from '@/shell/members/memberLookup'
import { statusStyle } from '@/shell/status/statusStyle'
import type { TaskRecord } from '../item/taskRecord'
import { PRIORITY_NAMES, type TaskSections } from './sections'
import TicketFilter from './TicketFilter.vue'

/** Whose items are shown. A group leaves no choice. */
export function ownerField({ userID, groupID }: Filters, withoutAll: boolean): ChoiceField | false {
  const options = userID
    ? filtersListService.getUserFiltersList(fromName(toNumber(userID)))
    : filtersListService.getFiltersList(withoutAll)
  return !groupID && { kind: 'choice', key: 'filter', label: t('Show', 'tasks'), options }
}

/** Only the figures of a chart ask for one. Which it is, the entries tell: a rank has no name. */
export function priorityField(
  { priorityMin: value }: Filters,
  [first]: readonly TaskRecord[],
): ChoiceField | false {
  const label = t('Priority', 'tasks')
  // The first entry speaks for the whole list. An empty list, or a priority outside the map,
  // leaves the plain word 'Priority' as the label.
  const name = PRIORITY_NAMES.get(first?.priority ?? '')
  // Both bounds move together: the second option sets `priorityMin` and `priorityMax` to the same
  // value, and 'All' clears the two.
  const options = [
    { label: t('All', 'tasks'), also: { priorityMax: undefined } },
    { label: name ? tKey(name, 'tasks') : label, value, also: { priorityMax: value } },
  ]
  return value !== undefined && { kind: 'choice', key: 'priorityMin', label, options }
}

/** Only the dashboard asks for one. */
export function sectionField({ section: value }: Filters, { label }: TaskSections): ChoiceField | false {
  // Returns before the options are built, because `label` needs a section name.
  if (value === undefined) return false
  const options = [{ label: t('All', 'tasks') }, { label: label(value), value }]
  return { kind: 'choice', key: 'section', label: t('Deadline', 'tasks'), options }
}

/** Only the figures of a hotel ask for it. */
export function zubField({ zubID: value }: Filters): ChoiceField | false {
  const options = [{ label: t('All', 'tasks') }, { label: zubs.getName(toNumber(value)), value }]
  return value !== undefined && { kind: 'choice', key: 'zubID', label: t('Network', 'user'), options }
}

function stateOptions(listType: string, withDispatch: boolean): FilterOption[] {
  // 'inDispatch' is taken out whatever the list type holds, then put in front if asked for, so it
  // stands there once at most and comes first.
  const states = statesService.getStateListByType(listType).filter(({ value }) => value !== 'inDispatch')
  return [...(withDispatch ? [statesService.states.inDispatch] : []), ...states].map(({ name, value }) => ({
    value,
    label: tKey(name, 'tasks'),
    tone: statusStyle(value).tone,
  }))
}

/** The notification of tasks that nobody has done leads to these. */
const expiredOption = (): FilterOption => ({
  value: 'expired',
  label: tKey('expiredTaskState', 'tasks'),
  tone: statusStyle('expired').tone,
  isUnlisted: true,
})

/**
 * The first two options carry no value and differ in `showDone` alone: one leaves finished items
 * out, the other takes them in.
 */
export const stateField = (listType: string, withDispatch = false): ChoiceField => ({
  kind: 'choice',
  key: 'state',
  label: t('State', 'tasks'),
  options: [
    { label: t('Not finished', 'tasks'), also: { showDone: '0' } },
    { label: t('All states', 'tasks'), also: { showDone: '1' } },
    ...stateOptions(listType, withDispatch),
    expiredOption(),
  ],
})

/** The kinds of task that the member's hotels have, after the choice of all. */
export const taskTypeOptions = (): FilterOption[] =>
  [
    { label: t('All', 'tasks') },
    { value: 'TASK', label: t('Tasks', 'tasks') },
    user.hasProduct('walkthroughs') && { value: 'WALK', label: t('Walks', 'tasks') },
    user.hasProduct('inspections') && { value: 'INSPECTION', label: t('Inspections', 'tasks') },
  ].filter((option) => option !== false)

export function typeField(): ChoiceField | false {
  const options = taskTypeOptions()
  // 'All' and 'Tasks' are always there, so it takes walks or inspections as a third option to make
  // the field worth showing.
  return options.length > 2 && { kind: 'choice', key: 'type', label: t('Type', 'tasks'), options }
}

/** The list holds the repair orders of all the member's zubs, and so it offers what any of them parks. */
export function parkingField(): ChoiceField | false {
  // A zub without parking states adds nothing. A state disabled in one zub is still offered if
  // another has it enabled, as each zub's entry is judged by itself.
  const states = user
    .getSortedZubs()
    .flatMap(({ repairParkingStates = {} }) => Object.entries(repairParkingStates))
    .filter(([, { disabled }]) => !toFlag(disabled))
    .map(([key, { type: value = key, label }]) => [value, { value, label }] as const)
  // The map keeps one entry per value, at the place of its first zub and with the label of its
  // last: if zubs 2 and 3 both park 'parts', it stands where zub 2 put it and reads as in zub 3.
  const own = [...new Map(states).values()]
  const options = [
    { value: 'notParked', label: t('Not parked', 'repairs') },
    { value: 'parkingOnly', label: t('All parking states', 'repairs') },
    { value: 'normal', label: t('Parked & not parked', 'repairs') },
    ...own,
  ]
  // The three fixed options don't count: without a state from the zubs there is no field.
  return own.length > 0 && { kind: 'choice', key: 'parkingState', label: t('Parked', 'repairs'), options }
}

export const ticketField = (): FilterField => ({
  kind: 'custom',
  keys: ['ticket'],
  label: t('Ticket number', 'repairs'),
  component: TicketFilter,
  describe: ({ ticket }) => ticket && `#${ticket}`,
})

export const periodField = (): FilterField => ({ kind: 'period', label: t('Period', 'tasks') })

export const locationField = (tree: TreeSource): FilterField =>
  treeFilter(t('Location', 'tasks'), 'locationID', tree)

export const categoryField = (tree: TreeSource): FilterField =>
  treeFilter(t('Category', 'tasks'), 'categoryID', tree)

export const memberField = (): FilterField =>
  recipientFilter(t('Member or group', 'tasks'), { userKey: 'userID', groupKey: 'groupID' })
