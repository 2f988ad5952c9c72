/*
 * Connects tasks and checklists in both directions. Through extendTasks, a task's entry and detail
 * show its checklist and the responses; through the host "tm2", the checklist side finds the task
 * and learns who may answer and how. Answers come back through onAnswer, which moves the task on
 * with carryOut.
 */
import { registerChecklistHost, type HostItem } from '../checklists/hosts'
import { embedChecklist, referenceTo } from '../checklists/store'
import type { Demo } from '../state'
import { rightsOn, rolesOn } from './access'
import { carryOut } from './actionRoutes'
import { extendTasks } from './plugins'
import { isTooEarly, stateOf } from './states'
import { findTask } from './store'
import type { DemoTask } from './task'
import { actionsFor } from './workflow'

const MODES = { one: 'alone', all: 'each', coop: 'cooperative' } as const

/**
 * The first obstacle that applies is the one shown; undefined means that nothing stands in the
 * way.
 */
function obstacleOf(task: DemoTask): HostItem['obstacle'] {
  const state = stateOf(task)
  if (state === 'discarded') return { key: 'discarded', description: 'This task has been discarded.' }
  if (state === 'expired') return { key: 'expired' }
  return isTooEarly(task) ? { key: 'notCompletableYet' } : undefined
}

/** A recipient's first answer starts the work, and the last one offers to complete it. */
function onAnswer(demo: Demo, task: DemoTask, userID: number, isComplete: boolean) {
  // A function rather than a list, because each action carried out can change what is offered
  // next: process may become available only after accept.
  const offered = (name: string) =>
    actionsFor(demo, task, userID)[userID]?.filter(({ action }) => action === name) ?? []
  const changesBefore = task.history.length
  for (const action of ['accept', 'process'] as const)
    if (offered(action).length) carryOut(demo, task, { action, actorID: userID, userID })

  // Completing is only offered in the reply. The member still has to choose it.
  if (isComplete && offered('do').length)
    return { info: 'checklistCompleted', actions: { [userID]: offered('do') } }
  // A longer history shows that accept or process was carried out above.
  return task.history.length > changesBefore ? { info: 'taskStateChanged' } : {}
}

export function hostChecklists(demo: Demo): void {
  const embedded = (task: DemoTask) => embedChecklist(demo, task.checklistID, task, task.recipients.length)

  extendTasks(demo, {
    entry: (task) => ({ clMeta: embedded(task).clMeta }),
    detail(task) {
      const { checklist, clResponses } = embedded(task)
      // Without a checklist the detail gains no keys at all.
      if (!checklist) return {}
      return {
        attachements: [referenceTo(checklist)],
        clResponses,
        showResults: task.options.finishType === 'all',
      }
    },
  })

  registerChecklistHost(demo, 'tm2', (subject, { userID }) => {
    const task = findTask(demo, { taskID: subject.number('taskID'), dayID: subject.number('dayID') })
    if (!task) return undefined
    const { isCreater, isRecipient } = rolesOn(demo, task, userID)
    // Creaters and members with the edit right may answer even when they are not recipients.
    const mayOverride = isCreater || rightsOn(demo, task, userID).edit
    return {
      mode: MODES[task.options.finishType],
      checklistID: task.checklistID,
      mayAnswer: isRecipient || mayOverride,
      mayOverride,
      obstacle: obstacleOf(task),
      onAnswer: ({ isComplete }) => onAnswer(demo, task, userID, isComplete),
    }
  })
}
