/*
 * Decides who may see a task, what a member may do with it and who hears of it. rolesOn compares
 * the member with the task; maySee and rightsOn draw their answers from those roles. concernedBy
 * goes the other way and turns the task's sets into member IDs through membersOf. Nothing is
 * stored, so an answer holds only until the task or the member changes.
 */
import type { TaskRights } from '@/tasks/item/taskRecord'
import { findCalendar, maySubscribe } from '../calendar/calendars'
import { now } from '../clock'
import { memberOf, membersOfZub, zubIDsOf } from '../hotel/hotel'
import type { DemoMember } from '../hotel/members'
import type { Demo } from '../state'
import type { Audience, DemoTask } from './task'

function isIn({ ID, groupIDs }: DemoMember, set: Audience | undefined): boolean {
  // A missing set contains nobody. Otherwise being named, or being in one of the groups, is
  // enough.
  return Boolean(set && (set.all || set.user.includes(ID) || set.group.some((id) => groupIDs.includes(id))))
}

/** The active members that a set stands for. */
export function membersOf(demo: Demo, zubID: number, set: Audience): number[] {
  return membersOfZub(demo, zubID)
    .filter((member) => isIn(member, set))
    .map(({ ID }) => ID)
}

/** What a member is to an item. */
export function rolesOn(demo: Demo, task: DemoTask, userID: number) {
  const member = memberOf(demo, userID)
  const isInZub = zubIDsOf(member).includes(task.zubID)
  return {
    isInZub,
    isOutsider: member.role === 'outside',
    isAdmin: isInZub && Boolean(member.record.isAdmin),
    isCreater: task.createrID === userID,
    isRecipient: task.recipients.some((recipient) => recipient.userID === userID),
    isObserver: isIn(member, task.observers),
    isDispatcher: isIn(member, task.dispatcher),
  }
}

/** An appointment is for whoever may have its calendar. */
function hasCalendarOf(demo: Demo, { type, appointment }: DemoTask, userID: number): boolean {
  const calendar = type === 'CALENDAR' && findCalendar(demo, appointment?.calendarID ?? 0)
  // Other types leave calendar false and pass.
  return !calendar || maySubscribe(demo, calendar, userID)
}

/**
 * The order matters. The creater comes before the test for drafts and publication, so a task with
 * a createTime one hour ahead is visible to its creater alone until then. Recipients come before
 * the calendar test, so they see an appointment without having its calendar.
 */
export function maySee(demo: Demo, task: DemoTask, userID: number): boolean {
  const roles = rolesOn(demo, task, userID)
  if (!roles.isInZub) return false
  if (roles.isCreater) return true
  if (task.isDraft || task.createTime > now()) return false
  if (roles.isRecipient) return true
  if (!hasCalendarOf(demo, task, userID)) return false
  const isConcerned = roles.isAdmin || roles.isObserver || roles.isDispatcher
  return isConcerned || task.type.endsWith('_TEMPLATE') || (task.isPublic && !roles.isOutsider)
}

/**
 * Presumes that the member may see the task: comment is true whatever the roles are.
 */
export function rightsOn(demo: Demo, task: DemoTask, userID: number): TaskRights {
  const { isCreater, isAdmin, isRecipient, isObserver, isDispatcher } = rolesOn(demo, task, userID)
  const isOwner = isCreater || isAdmin
  return {
    edit: isOwner || isDispatcher || (isRecipient && task.options.recipientEdit),
    comment: true,
    extract: isOwner,
    ignore: isCreater || isRecipient || isObserver,
    delete: isOwner,
    close: isOwner,
  }
}

/** Who hears of what happens to the item. Its recipients hear nothing before it is dispatched. */
export function concernedBy(demo: Demo, task: DemoTask): number[] {
  const workers =
    task.isInDispatch && task.dispatcher
      ? membersOf(demo, task.zubID, task.dispatcher)
      : task.recipients.map(({ userID }) => userID)
  // The set keeps a member with several roles from hearing twice. With creater 5, recipients 5 and
  // 8, and 8 among the ignorers, the answer is [5].
  const all = new Set([task.createrID, ...workers, ...membersOf(demo, task.zubID, task.observers)])
  return [...all].filter((userID) => !task.ignorerIDs.includes(userID))
}
