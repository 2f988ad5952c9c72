/*
 * Describes the two boxes of a complaint, compensation and corrective action, with their current
 * values and the buttons that change them. boxesOf takes the action definitions from boxActions
 * and shows buttons only to those who may edit.
 */
import type { WireBox } from '@/tasks/item/taskRecord'
import type { WireTask } from '@/tasks/item/wireTask'
import type { DemoTask } from './task'

/** The actions that a complaint's boxes bring with them. Each stores its fields on the item. */
export function boxActions({ zubID }: DemoTask) {
  // The action's name is also the name of its field, so the two linking actions store their
  // results apart.
  const linking = (action: string, type: string) => ({
    action,
    additionalFields: [{ name: action, type: 'post', label: 'Corrective action', meta: { type, zubID } }],
  })
  const compensate = {
    action: 'compensate',
    additionalFields: [
      { name: 'compensation', type: 'number', label: 'Compensation in €', meta: { min: 0 } },
    ],
  }
  return {
    compensate,
    task: linking('correctiveTask', 'task'),
    repair: linking('correctiveRepair', 'repair'),
  }
}

export function boxesOf(task: DemoTask, followUps: WireTask[], mayEdit: boolean): WireBox[] {
  const { compensate, ...corrective } = boxActions(task)
  const options = [
    { text: 'Task', action: corrective.task },
    { text: 'Repair order', action: corrective.repair },
  ]
  // An amount that is missing, zero or not a number is sent as null.
  return [
    {
      title: 'Compensation',
      values: [
        { label: 'Amount in €', type: 'number', value: Number(task.additionalFields.compensation) || null },
      ],
      buttons: mayEdit ? [{ text: 'Record compensation', action: compensate }] : [],
    },
    {
      title: 'Corrective action',
      values: followUps.map((value) => ({ type: 'tmEvent', value })),
      buttons: mayEdit ? [{ text: 'Add corrective action', options }] : [],
    },
  ]
}
