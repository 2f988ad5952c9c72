/*
 * Sets up the whole task area: it seeds the data, registers the items with the registry and then
 * adds the routes. The routes defined here read one item in detail or make small changes to it.
 * They find it through `requestedTask` or `openedTask`, which refuse by throwing, so the code
 * after such a call can rely on an item that the member may see. Changes are made directly on the
 * stored object, with no separate step to save it.
 */
import type { TaskRights } from '@/tasks/item/taskRecord'
import type { Api, Call } from '../api'
import { now } from '../clock'
import type { Fields } from '../fields'
import { GROUP, ZUB } from '../hotel/ids'
import { zubOf } from '../hotel/hotel'
import { registerItems } from '../items/registry'
import { markRead } from '../notifications/notify'
import { badRequest } from '../refusals'
import { rightsOn } from './access'
import { actionRoutes } from './actionRoutes'
import { announce, toDemoItem } from './announce'
import { hostChecklists } from './checklists'
import { editRoutes } from './edit/routes'
import { listingRoutes } from './listingRoutes'
import { pluginsOf } from './plugins'
import { printRoutes } from './printRoutes'
import { openedTask, requestedTask } from './requested'
import { seedTasks } from './seed/seedTasks'
import { findTask, removeTask, seriesOf, tasksOf } from './store'
import { isHidden, type DemoTask } from './task'
import { toEntry, toEvent } from './wire'

function readRoutes(api: Api): void {
  const { demo } = api

  function detail(body: Fields, userID: number) {
    // Unlike the other routes here, this one accepts day 0 and settles on an occurrence of the
    // series.
    const task = openedTask(demo, body, userID)
    const event = toEvent(demo, task, userID, body)
    const answer = { success: true, event, updateHistory: task.updateHistory }
    // Plug-ins run in the order in which they were added, and a later one overwrites fields of the
    // same name. One without `answer` yields undefined, which Object.assign skips.
    for (const plugin of pluginsOf(demo)) Object.assign(answer, plugin.answer?.(task, userID))
    // A background request fetches the item without counting as reading it, so its notifications
    // stay unread.
    if (!body.flag('background')) {
      task.readTimes[userID] = now()
      markRead(demo, userID, toDemoItem(demo, task))
    }
    return answer
  }
  api.post('tasks2/detail', ({ body, userID }) => detail(body, userID))
  // The hidden items of templates and drafts are read this way.
  api.get('tasks2/detail', ({ query, userID }) => detail(query, userID))

  api.post('tasks2/addListingDetails.json', ({ body, userID }) => {
    const task = requestedTask(demo, body, userID)
    const { actions, recipients, realRecipients } = toEntry(demo, task, userID)
    // All parts are built, and the one that `detailType` names is sent. Two names lead to the same
    // actions.
    const parts: Partial<Record<string, object>> = {
      actions: { actions },
      recipientActions: { actions },
      recipients: { recipients, realRecipients },
      rights: { rights: rightsOn(demo, task, userID) },
    }
    return { success: true, ...(parts[body.text('detailType')] ?? badRequest('unknown detailType')) }
  })

  api.post('tasks2/alwaysAllowedToRead', ({ body }) => {
    const admins = body.number('zubID') === ZUB.city ? GROUP.admin : GROUP.resortAdmin
    return { success: true, notPublicRead: { user: [], groups: [admins] } }
  })
}

function changeRoutes(api: Api): void {
  const { demo } = api

  // Checks come first: if the item can't be found, seen or changed with the given right,
  // `requestedTask` throws and `apply` doesn't run.
  function change(action: string, apply: (task: DemoTask, call: Call) => void, right?: keyof TaskRights) {
    api.post(`tasks2/${action}`, (call) => {
      apply(requestedTask(demo, call.body, call.userID, right), call)
      return { success: true }
    })
  }

  const unignore = (task: DemoTask, { userID }: Call) => {
    // Removes every entry of this member, however many times `ignore` has pushed one.
    task.ignorerIDs = task.ignorerIDs.filter((ID) => ID !== userID)
  }
  change('unignore', unignore)
  change('ignore', (task, { userID }) => void task.ignorerIDs.push(userID), 'ignore')
  change('observe', (task, call) => {
    // Observing ends ignoring, so a member isn't left in both lists. The Set keeps a repeated call
    // from adding them twice.
    unignore(task, call)
    task.observers.user = [...new Set([...task.observers.user, call.userID])]
  })

  change(
    'includeInAnalytics',
    (task, { body }) => {
      // The flag belongs to the series, so all its occurrences change together.
      for (const other of seriesOf(demo, task)) other.includeInAnalytics = body.flag('includeInAnalytics')
    },
    'edit',
  )

  change('setSecondaryState', (task, { body, userID }) => {
    const state = body.text('state')
    const known = zubOf(demo, task.zubID).repairParkingStates?.[state]
    // An empty state is allowed and means that the item is no longer parked. Only a name that the
    // zub doesn't know is refused.
    if (state && !known) badRequest('unknown parking state')
    // Without a known state this assigns undefined, which clears the parking.
    task.parking = known && { state, reason: body.text('reason', '') }
    const text = known ? `parked this: ${known.label}` : 'took this up again'
    announce(demo, task, { actorID: userID, actionType: 'setSecondaryState', text })
  })

  api.post('tasks2/delete', ({ body, userID }) => {
    const options = body.record('editOptions')
    const task = requestedTask(demo, options, userID, 'delete')
    // Includes the item itself. The list is complete before the first removal, so the loop doesn't
    // walk over a series that is shrinking.
    const following = seriesOf(demo, task).filter(({ dayID }) => dayID >= task.dayID)
    for (const gone of options.text('editMode') === 'future' ? following : [task]) removeTask(demo, gone)
    return { success: true }
  })

  api.post('tasks2/addTaskLink', ({ body, userID }) => {
    const link = body.record('data')
    const { taskID, dayID } = requestedTask(demo, link, userID)
    const linked = findTask(demo, { taskID: link.number('linkedTaskID'), dayID: link.number('linkedDayID') })
    if (!linked) badRequest('the linked item does not exist')
    // The link is stored on the linked item and points back to the first one. A further link to
    // the same item replaces it.
    linked.origin = { taskID, dayID }
    return { success: true }
  })
}

export function taskRoutes(api: Api): void {
  const { demo } = api
  seedTasks(demo)
  hostChecklists(demo)
  // The items are gathered anew at each call of this function, so later additions and removals
  // show up. The empty array makes flatMap drop hidden ones.
  registerItems(demo, () => tasksOf(demo).flatMap((task) => (isHidden(task) ? [] : toDemoItem(demo, task))))
  readRoutes(api)
  changeRoutes(api)
  editRoutes(api)
  actionRoutes(api)
  listingRoutes(api)
  printRoutes(api)
}
