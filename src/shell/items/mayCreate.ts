/*
 * Decides whether the member may create an item of a type in a zub: it finds the area and the
 * actions that the type calls for and asks `rights` about them. A type for which no area is found
 * needs no right and is allowed.
 */
import { rights } from '@/core/rights/rights'
import { zubs } from '@/core/zubs/zubs'

const CREATE = ['createSelf', 'createOther']

const RIGHTS = new Map([
  ['TASK', { area: 'tasks', actions: CREATE }],
  ['REPAIR', { area: 'repair', actions: CREATE }],
  ['GUEST', { area: 'guest', actions: CREATE }],
  ['APPOINTMENT', { area: 'calendar', actions: CREATE }],
  ['WALK', { area: 'walkthrough', actions: ['write'] }],
  ['INSPECTION', { area: 'inspection', actions: ['write'] }],
])

function rightsFor(type: string, zubID: number) {
  const tool = Object.values(zubs.getTmTools(zubID)).find(({ v2_tasks_type }) => v2_tasks_type === type)
  return (
    RIGHTS.get(type) ?? (tool?.accessedType ? { area: tool.accessedType, actions: ['write'] } : undefined)
  )
}

/** Whether the member may create an item of this type there. Reactive. */
export function mayCreate(type: string, zubID: number): boolean {
  const needed = rightsFor(type, zubID)
  // One granted action is enough, so `createSelf` alone allows a task.
  return !needed || needed.actions.some((action) => rights.hasAccess(zubID, needed.area, action))
}
