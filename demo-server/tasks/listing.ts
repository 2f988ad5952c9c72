/*
 * Picks the items that a member gets in a listing or a search. Both start from `visibleTasks`,
 * which leaves out other kinds, hidden items and those that `maySee` denies, so the later steps
 * need not check access again. A listing then builds one rule per aspect of the query, keeps an
 * item only if all rules hold, and sorts what is left. A search matches words instead and has a
 * fixed order. Filtering makes a new array, so the sort doesn't disturb the store's own order.
 */
import { dayOfText, now } from '../clock'
import type { Fields } from '../fields'
import { membersOfGroup } from '../hotel/hotel'
import { referenceOf } from '../reference/seed'
import { isWithin } from '../reference/tree'
import { badRequest } from '../refusals'
import type { Demo } from '../state'
import { maySee, rolesOn } from './access'
import { categoryForest, categoryName, locationName, plainText } from './names'
import { isClosed, stateOf } from './states'
import { tasksOf } from './store'
import { isHidden, TASK_KINDS, type DemoTask } from './task'

type Rule = (task: DemoTask) => boolean
type Order = (a: DemoTask, b: DemoTask) => number

const PRIORITIES = ['max', 'high', 'normal', 'low']

export const visibleTasks = (demo: Demo, userID: number, kinds: string[]): DemoTask[] =>
  tasksOf(demo).filter((task) => kinds.includes(task.type) && !isHidden(task) && maySee(demo, task, userID))

/**
 * Without a group, the roles of `userID`, or else of the viewer, decide. With a group, an item is
 * by it if a member created it and for it if the group itself is a recipient, and `all` narrows to
 * those two cases.
 */
function ownerRule(demo: Demo, query: Fields, viewerID: number): Rule {
  const handle = query.text('filter', 'all')
  const subjectID = query.number('userID', viewerID)
  const groupID = query.number('groupID', 0)
  const groupMembers = groupID ? membersOfGroup(demo, groupID).map(({ ID }) => ID) : []
  return (task) => {
    const roles = rolesOn(demo, task, subjectID)
    const isBy = groupID ? groupMembers.includes(task.createrID) : roles.isCreater
    const isWorker = task.isInDispatch ? roles.isDispatcher : roles.isRecipient
    const isFor = groupID ? task.realRecipients.group.includes(groupID) : isWorker
    // An item with a later creation time shows under `unpublished` alone. This must come before
    // the lookup, where `unpublished` is false for everything that is already out.
    if (task.createTime > now()) return handle === 'unpublished'
    const verdicts: Partial<Record<string, boolean>> = {
      my: isBy || isFor,
      byMe: isBy,
      forMe: isFor,
      observed: roles.isObserver,
      unpublished: false,
      all: !groupID || isBy || isFor,
    }
    return verdicts[handle] ?? badRequest('unknown filter')
  }
}

function stateRule(query: Fields, viewerID: number): Rule {
  return (task) => {
    const state = stateOf(task, viewerID)
    // A state asked for by name overrides both flags below.
    if (query.has('state')) return state === query.text('state')
    // Tested before `isClosed`, so `showDone` alone doesn't bring up expired items.
    if (state === 'expired') return query.flag('showExpired')
    return !isClosed(state) || query.flag('showDone')
  }
}

function parkingRule(query: Fields): Rule {
  const wanted = query.text('parkingState', 'normal')
  // `normal` lets parked items through too. `parkingOnly` takes any parking state, `notParked`
  // takes items without one, and another value must equal the item's state.
  return ({ parking }) =>
    wanted === 'normal' ||
    (parking ? ['parkingOnly', parking.state].includes(wanted) : wanted === 'notParked')
}

/**
 * A task lies in the period of its deadline, and a to-do, which has none, in every period. All other kinds lie in the
 * period in which they were created.
 */
function periodRule(query: Fields): Rule {
  const start = query.has('periodStart') ? dayOfText(query.text('periodStart')) : 0
  // The end is exclusive. A missing bound becomes 0 or Infinity, so the comparison needs no
  // special case.
  const end = query.has('periodEnd') ? dayOfText(query.text('periodEnd'), 1) : Infinity
  return (task) => {
    const time = TASK_KINDS.includes(task.type) ? task.deadline : task.createTime
    return task.type === 'TODO' || (time >= start && time < end)
  }
}

function fieldRule(demo: Demo, query: Fields): Rule {
  // A tool's list names its category by the tree's key.
  const categoryID = query.number('categoryID', query.number('complaintTypesID', 0))
  const locationID = query.number('locationID', 0)
  const type = query.text('type', '').toUpperCase()
  // Turns the list's index round: `max` ranks 4 and `low` 1, so a `priorityMin` of 3 keeps `high`
  // and `max`.
  const rankOf = ({ priority }: DemoTask) => PRIORITIES.length - PRIORITIES.indexOf(priority)
  // A zero ID or an empty type switches its condition off. A to-do answers to the type `TASK`, so
  // asking for `TASK` finds both.
  return (task) =>
    (!categoryID || isWithin(categoryForest(demo, task), task.categoryID, categoryID)) &&
    (!locationID || isWithin(referenceOf(demo).locations, task.locationID, locationID)) &&
    (!type || type === (task.type === 'TODO' ? 'TASK' : task.type)) &&
    rankOf(task) >= query.number('priorityMin', 0) &&
    rankOf(task) <= query.number('priorityMax', Infinity) &&
    (!query.has('ticket') || String(task.ticket) === query.text('ticket'))
}

function orderOf(demo: Demo, sort: string): Order {
  const oldest: Order = (a, b) => a.createTime - b.createTime
  // Items in dispatch get -1 and so come before `max`, which has index 0.
  const urgency = (task: DemoTask) => (task.isInDispatch ? -1 : PRIORITIES.indexOf(task.priority))
  const lastChange = (task: DemoTask) => task.history.at(-1)?.createTime ?? task.createTime
  const orders: Partial<Record<string, Order>> = {
    // Swapping the arguments of `oldest` puts the newest first among equal deadlines.
    deadline: (a, b) => a.deadline - b.deadline || oldest(b, a),
    createTime: oldest,
    createTimeDesc: (a, b) => oldest(b, a),
    priority: (a, b) => urgency(a) - urgency(b) || oldest(b, a),
    priority_old: (a, b) => urgency(a) - urgency(b) || oldest(a, b),
    location: (a, b) => locationName(demo, a).localeCompare(locationName(demo, b)),
    newestState: (a, b) => lastChange(b) - lastChange(a),
  }
  // The order is looked up before sorting starts, so an unknown name is refused even when the list
  // is empty.
  return orders[sort] ?? badRequest('unknown sort')
}

/** The items of these kinds that a listing's filters ask for, in its order. */
export function listTasks(demo: Demo, userID: number, kinds: string[], query: Fields): DemoTask[] {
  const rules = [
    stateRule(query, userID),
    periodRule(query),
    parkingRule(query),
    ownerRule(demo, query, userID),
    fieldRule(demo, query),
  ]
  return visibleTasks(demo, userID, kinds)
    .filter((task) => rules.every((rule) => rule(task)))
    .sort(orderOf(demo, query.text('sort', 'deadline')))
}

/** The items that hold every word of the text. */
export function searchTasks(demo: Demo, userID: number, kinds: string[], text: string): DemoTask[] {
  // Words match as parts of the joined text, in any order and across fields: "Extra TOW" finds
  // "Two extra towels". Blank text yields only empty words, which every item contains.
  const words = text.toLowerCase().split(/\s+/)
  return visibleTasks(demo, userID, kinds)
    .filter((task) => {
      const names = [
        task.ticket,
        task.title,
        categoryName(demo, task),
        locationName(demo, task),
        ...task.tags,
      ]
      const content = [...names, plainText(task.text)].join(' ').toLowerCase()
      return words.every((word) => content.includes(word))
    })
    .sort(orderOf(demo, 'deadline'))
}
