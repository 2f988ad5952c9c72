/*
 * Presents tasks as items to the notifications and tells members what happens to them. announce
 * hands its work to onceOut, and only when that runs it are the readers chosen and the item built
 * for notify. toDemoItem also serves callers that need the item alone.
 */
import type { DemoItem } from '../items/registry'
import type { Happening } from '../notifications/notice'
import { notify } from '../notifications/notify'
import { onceOut } from '../notifications/onceOut'
import type { Demo } from '../state'
import { concernedBy, maySee } from './access'
import { plainText } from './names'
import { findTask } from './store'
import { isHidden, type DemoTask } from './task'

const TYPES: Partial<Record<string, Pick<DemoItem, 'itemType' | 'noticeType'>>> = {
  WALK: { itemType: 'walk', noticeType: 'taskEvent' },
  INSPECTION: { itemType: 'inspection', noticeType: 'taskEvent' },
  REPAIR: { itemType: 'repair', noticeType: 'repairEvent' },
  GUEST: { itemType: 'guestRequest', noticeType: 'guestEvent' },
  CALENDAR: { itemType: 'calendarEntry', noticeType: 'calendarEvent' },
  TOOL1: { itemType: 'TOOL1', noticeType: 'tmTool1Event' },
}

/**
 * Types without an entry go by their day: with a dayID they are a task, without one a to-do.
 */
function typesOf({ type, dayID }: DemoTask) {
  return TYPES[type] ?? { itemType: dayID ? 'task' : 'todo', noticeType: dayID ? 'taskEvent' : 'todoEvent' }
}

/** The item as notifications, the watch list and the search know it. */
export function toDemoItem(demo: Demo, task: DemoTask): DemoItem {
  const { taskID, dayID, zubID, title, createTime, deadline } = task
  return {
    ...typesOf(task),
    itemID: task.eventID,
    zubID,
    title,
    createTime,
    text: plainText(task.text),
    authorID: task.createrID,
    info: { taskID, dayID, deadline },
    // Asked anew at each call, while the fields above are copies from the moment the item was
    // built.
    isVisibleTo: (userID) => maySee(demo, task, userID),
  }
}

/** Tells the members concerned, or those named, what happened to the item. */
export function announce(demo: Demo, task: DemoTask, happening: Happening, userIDs?: number[]): void {
  if (isHidden(task)) return
  onceOut(demo, task, () => {
    // The task may have gone in the meantime. Editing a series replaces its occurrences by new
    // objects, and word about a replaced one is dropped.
    if (findTask(demo, task) !== task) return
    // Members named by the caller must pass maySee as well.
    const readers = (userIDs ?? concernedBy(demo, task)).filter((userID) => maySee(demo, task, userID))
    notify(demo, readers, toDemoItem(demo, task), happening)
  })
}
