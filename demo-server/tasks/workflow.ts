/*
 * Decides which actions a member may take on a task, and carries them out. actionsFor combines the
 * viewer's roles with the states of the recipients and of the whole task, collects action names
 * and turns them into labelled wire actions. perform applies one action to the recipients' states
 * and adds it to the history. It does not consult actionsFor, so a caller has to check there
 * first.
 */
import type { WireAction } from '@/tasks/item/wireTask'
import { now } from '../clock'
import type { Demo } from '../state'
import { rolesOn } from './access'
import { isClosed, isOpen, isTooEarly, recipientState, stateOf } from './states'
import type { DemoTask, TaskState, WorkState } from './task'

/** Each action's label, the state that it leads to, and how a notification tells of it. */
export const ACTIONS = {
  accept: { text: 'Accept', to: 'inProgress', told: 'accepted this' },
  process: { text: 'Start', to: 'inProcess', told: 'started on this' },
  cancel: { text: 'Pause', to: 'inProgress', told: 'paused this' },
  do: { text: 'Complete', to: 'done', told: 'completed this' },
  finish: { text: 'Approve', to: 'done', told: 'approved this' },
  regress: { text: 'Send back', to: 'inProgress', told: 'sent this back' },
  reopen: { text: 'Reopen', to: 'inProgress', told: 'reopened this' },
  discard: { text: 'Discard', to: 'discarded', told: 'discarded this' },
  dispatch: { text: 'Distribute', to: null, told: 'distributed this' },
  dispatchWithChanges: { text: 'Distribute with changes', to: null, told: 'distributed this' },
  remind: { text: 'Remind', to: null, told: 'reminds you of this' },
} satisfies Record<string, { text: string; to: WorkState | null; told: string }>

export type ActionName = keyof typeof ACTIONS

/**
 * Object.hasOwn keeps inherited names such as "toString" from passing as actions.
 */
export const isActionName = (name: string): name is ActionName => Object.hasOwn(ACTIONS, name)

const only = (condition: boolean, ...names: ActionName[]) => (condition ? names : [])

/**
 * Starting is optional: a recipient can complete straight from inProgress, unless it is too early.
 * Reopening needs the setting 'CR' here, while asOwner is less strict.
 */
function asRecipient(task: DemoTask, state: TaskState): ActionName[] {
  return [
    ...only(state === 'pending', 'accept'),
    ...only(state === 'inProgress', 'process'),
    ...only((state === 'inProgress' || state === 'inProcess') && !isTooEarly(task), 'do'),
    ...only(state === 'inProcess', 'cancel'),
    ...only(isOpen(state) && task.options.recipientDiscard, 'discard'),
    ...only(state === 'done' && task.options.allowReopen === 'CR', 'reopen'),
  ]
}

function asOwner(task: DemoTask, state: TaskState): ActionName[] {
  return [
    ...only(state === 'inEvaluation', 'finish', 'regress'),
    ...only(isClosed(state) && task.options.allowReopen !== '', 'reopen'),
  ]
}

/** What a member may do now: for each recipient by their ID, and under "global" for all of them. */
export function actionsFor(demo: Demo, task: DemoTask, viewerID: number): Record<string, WireAction[]> {
  const { isCreater, isAdmin, isDispatcher } = rolesOn(demo, task, viewerID)
  const isOwner = isCreater || isAdmin
  const overall = stateOf(task)

  const lists = task.recipients.map((recipient): [string, ActionName[]] => {
    const state = recipientState(task, recipient)
    // Viewers get the working actions under their own ID only. Under another recipient's ID an
    // owner can send a reminder while that state is open.
    const names =
      recipient.userID === viewerID ? asRecipient(task, state) : only(isOwner && isOpen(state), 'remind')
    // Recipients are judged one by one only if each has to finish; otherwise the global list
    // covers them together.
    const judged = isOwner && task.options.finishType === 'all' ? asOwner(task, state) : []
    // An owner who is also a recipient can be offered 'reopen' by both lists, so duplicates are
    // dropped.
    return [String(recipient.userID), [...new Set([...names, ...judged])]]
  })
  const global = [
    ...only(task.isInDispatch && (isDispatcher || isAdmin), 'dispatch', 'dispatchWithChanges'),
    ...(isOwner ? asOwner(task, overall) : []),
    ...only(isOwner && !isClosed(overall), 'discard'),
  ]
  lists.push(['global', global])

  const toWire = (action: ActionName) => ({
    action,
    text: ACTIONS[action].text,
    needsResult: action === 'do' && task.options.needsResult,
  })
  // A key without actions is left out, so readers must expect it to be absent.
  return Object.fromEntries(
    lists.filter(([, names]) => names.length).map(([key, names]) => [key, names.map(toWire)]),
  )
}

export interface Deed {
  action: ActionName
  actorID: number
  /** The recipient whose state changes. Without it, the state of all recipients does. */
  userID?: number
  result?: string
  time?: number
}

/** Moves the item on, without asking whether the member may. */
export function perform(task: DemoTask, { action, actorID, userID, result = '', time = now() }: Deed): void {
  // A reminder changes no state, leaves the dispatch flag alone and is not entered in the history.
  if (action === 'remind') return
  const to = action === 'do' && task.options.needsEvaluation ? 'inEvaluation' : ACTIONS[action].to
  // Unless the finishType is 'all', one recipient acts for everybody: with two recipients, a
  // single 'do' completes both. With 'all' it completes only the one named by userID.
  const isForAll = !userID || task.options.finishType !== 'all'
  task.isInDispatch = false
  for (const recipient of task.recipients) {
    if (to && (isForAll || recipient.userID === userID)) recipient.state = to
    // Of those who share an item, the one who acted is the one whose state is the newest.
    if (recipient.userID === userID) recipient.since = time
  }
  // This has to follow the loop, because the overall state depends on the states just set.
  if (isClosed(stateOf(task))) delete task.parking
  // Dispatching leads to no state of its own, so the history records the overall state once the
  // dispatch flag is cleared.
  const stateString = to ?? stateOf(task)
  // A userID of 0 in the history means that the action was not aimed at a single recipient.
  task.history.push({ userID: userID ?? 0, createrID: actorID, createTime: time, stateString, result })
}
