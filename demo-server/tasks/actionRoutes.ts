/*
 * Runs the actions that members take on a task. Both routes find the task through requestedTask,
 * act and answer with the event as it is afterwards. carryOut is the common path for a step in the
 * workflow, also for checklists and edits: it performs the deed, lets the plugins react and
 * announces it last.
 */
import type { Api, Call } from '../api'
import { badRequest } from '../refusals'
import type { Demo } from '../state'
import { announce } from './announce'
import { pluginsOf } from './plugins'
import { fail, requestedTask } from './requested'
import { isToolItem, type DemoTask } from './task'
import { boxActions } from './toolBoxes'
import { toEvent } from './wire'
import { ACTIONS, actionsFor, isActionName, perform, type Deed } from './workflow'

/** Moves the item on and tells everybody who has to know. */
export function carryOut(demo: Demo, task: DemoTask, deed: Deed, ticket = ''): void {
  const { action, actorID, userID = 0 } = deed
  perform(task, deed)
  for (const plugin of pluginsOf(demo)) plugin.onAction?.(task, deed, ticket)
  const happening = { actorID, actionType: action, text: ACTIONS[action].told }
  // A reminder goes only to the member it names. With undefined, announce turns to everybody
  // concerned.
  announce(demo, task, happening, action === 'remind' ? [userID] : undefined)
}

function doStatusAction(demo: Demo, task: DemoTask, { body, userID: actorID }: Call): void {
  const action = body.text('action')
  const list = body.text('userID', 'global')
  // Looked up among what is offered at this moment, so an action from an outdated screen ends in a
  // 409.
  const offered = actionsFor(demo, task, actorID)[list]?.find((entry) => entry.action === action)
  if (!offered || !isActionName(action)) fail(409, 'INVALID_ACTION')
  // A ticket, which can bring files, counts as a result too.
  if (offered.needsResult && !body.has('result') && !body.has('ticket'))
    badRequest('the action needs a result')
  // The list is named after a member's ID or "global": "12" becomes 12, while "global" becomes NaN
  // and then undefined.
  const deed = { action, actorID, userID: Number(list) || undefined, result: body.text('result', '') }
  carryOut(demo, task, deed, body.text('ticket', ''))
}

function isBoxAction(task: DemoTask, name: string): boolean {
  return isToolItem(task) && Object.values(boxActions(task)).some(({ action }) => action === name)
}

export function actionRoutes(api: Api): void {
  const { demo } = api

  api.post('tasks2/doAction', (call) => {
    const { body, userID } = call
    const task = requestedTask(demo, body, userID)
    if (isBoxAction(task, body.text('action'))) {
      // Called for its check of the edit right; the task is already at hand.
      requestedTask(demo, body, userID, 'edit')
      for (const field of body.records('additionalFields'))
        task.additionalFields[field.text('name')] = field.raw.value
    } else {
      doStatusAction(demo, task, call)
    }
    return { success: true, event: toEvent(demo, task, userID, body) }
  })

  api.post('tasks2/remindAll', ({ body, userID }) => {
    const task = requestedTask(demo, body, userID)
    // The lists are collected before the first reminder goes out, so carrying one out cannot
    // change whom the loop reaches.
    const late = Object.entries(actionsFor(demo, task, userID)).filter(([, list]) =>
      list.some(({ action }) => action === 'remind'),
    )
    if (!late.length) fail(409, 'INVALID_ACTION')
    for (const [key] of late) carryOut(demo, task, { action: 'remind', actorID: userID, userID: Number(key) })
    return { success: true, event: toEvent(demo, task, userID, body) }
  })
}
