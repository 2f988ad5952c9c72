/*
 * Turns routines, units and works into the shapes that the client receives. A work is built in
 * layers: the list form holds the unit and one block per entry, a second layer adds what can be
 * read from its status changes, and the detail form adds attachments and the works before and
 * after. The same work can also become the item that notifications deal with. Nothing here changes
 * the state.
 */
import type { WireRoutine } from '@/common/housekeeping/setup/setupState'
import type { WorkStatus } from '@/common/housekeeping/status/statuses'
import type { WireWorkEntry, WireWorkGroup, WireWorkUnit } from '@/housekeeping/works/workWire'
import { HOUR } from '../clock'
import { countComments } from '../comments/store'
import type { DemoItem } from '../items/registry'
import type { Demo } from '../state'
import { embedAttachments } from '../uploads/pools'
import { checklistMetaOf, checklistOfEntry, checklistOfLabel } from './checklists'
import { textOfDay } from './days'
import type { DemoEntry, DemoRoutine, DemoUnit, DemoWork } from './model'
import { housekeepingOf, mayRead } from './state'
import { followUpOf, isFinished } from './stateMachine'

const STATUS_TEXTS: Partial<Record<WorkStatus, string>> = {
  open: 'Open',
  in_progress: 'In progress',
  paused: 'Paused',
  inspection_pending: 'Inspection pending',
  rework: 'Rework needed',
  delay: 'Do not disturb',
  waiting: 'Waiting',
  done: 'Done',
}

/**
 * The client gets the IDs as text and `enabled` as '1' or '0', not as a boolean.
 */
export function routineToWire({ ID, name, type, group, enabled, followUpID }: DemoRoutine): WireRoutine {
  return { ID: String(ID), name, type, group, enabled: enabled ? '1' : '0', followUpID: String(followUpID) }
}

/**
 * Fields are picked one by one, so what else a unit holds, such as its tagCodes, stays on the
 * server until it is named here.
 */
export function unitToWire(unit: DemoUnit): WireWorkUnit {
  const { type, name, roomType, asset, housekeepingStatus, frontOfficeStatus, roomStatus, activationStatus } =
    unit
  const IDs = { ID: String(unit.ID), objID: String(unit.objID), sectionID: String(unit.sectionID) }
  return {
    ...IDs,
    type,
    name,
    roomType,
    asset,
    housekeepingStatus,
    frontOfficeStatus,
    roomStatus,
    activationStatus,
  }
}

/** Whoever inspects a room learns from the cleaning that it is waited for. */
export function labelIDsOf(demo: Demo, { previous }: DemoWork, { condition, labelIDs }: DemoEntry): number[] {
  // Only these two roles pass from the cleaning to the inspection. An ID without a label has no
  // role and is dropped.
  const isWaitedFor = (ID: number) => {
    const role = housekeepingOf(demo).labels.find((label) => label.ID === ID)?.role
    return role === 'rush' || role === 'earlyCheckin'
  }
  // Entries of the two works belong together by condition, so a label on the cleaning's 'stay'
  // entry never shows up under another condition of the inspection. Without a previous work only
  // the entry's own labels remain.
  const cleaned = previous?.entries.find((entry) => entry.condition === condition)
  return [...labelIDs, ...(cleaned?.labelIDs.filter(isWaitedFor) ?? [])]
}

function entryToWire(demo: Demo, work: DemoWork, entry: DemoEntry): WireWorkEntry {
  const { routine, unit } = work
  const { checklist, clResponses } = checklistOfEntry(demo, work, entry)
  // Joins both IDs into one number: group 3 with routine 4 gives 304. Different pairs stay apart
  // as long as routine IDs are below 100.
  const settingID = unit.superSettingGroupID * 100 + routine.ID
  // What could be switched on for this routine and condition, as opposed to `workLabels` below,
  // which are on now. A label without activeRoutines is not offered.
  const offered = housekeepingOf(demo).labels.filter(
    (label) => label.activeRoutines?.[routine.ID]?.[entry.condition],
  )
  return {
    ID: entry.ID,
    zubID: routine.zubID,
    routineID: routine.ID,
    fromSetting: settingID,
    initID: unit.ID,
    condition: entry.condition,
    workSettingLabels: offered.map(({ ID }) => ({ labelID: ID, settingID })),
    workLabels: labelIDsOf(demo, work, entry).map((labelID) => ({
      labelID: String(labelID),
      ...checklistOfLabel(demo, work, entry, labelID),
    })),
    fromUnitStatus: entry.reservation,
    checklist,
    clResponses,
  }
}

/** A work as the lists send it. */
export function workToWire(demo: Demo, work: DemoWork): WireWorkGroup {
  const { routine, unit, entries, task } = work
  // `works` is keyed by condition, so a work should have one entry for each: of two with the same
  // condition only the later would be sent. Without a task, the routine's name serves as the type
  // text and the task fields stay undefined.
  return {
    ID: String(work.ID),
    zubID: String(routine.zubID),
    userID: String(work.userID),
    routineID: String(routine.ID),
    routineType: routine.type,
    workStatus: work.workStatus,
    workStatusText: STATUS_TEXTS[work.workStatus],
    workTypeText: task?.name ?? routine.name,
    date: textOfDay(work.day),
    day: work.day,
    flags: work.flags,
    unitID: String(unit.ID),
    workUnit: unitToWire(unit),
    conditions: entries.map(({ condition }) => condition),
    works: Object.fromEntries(entries.map((entry) => [entry.condition, entryToWire(demo, work, entry)])),
    previousWorkID: work.previous?.ID,
    credits: work.credits,
    commentCount: countComments(demo, `work:${work.ID}`),
    tasks: task && { [task.ID]: task },
    primaryTaskID: task?.ID,
  }
}

function withHistory(demo: Demo, work: DemoWork): WireWorkGroup {
  const { changes, entries } = work
  // An entry without a reservation adds an empty list, which flatMap drops.
  const reservations = entries.flatMap(({ reservation }) => reservation ?? [])
  // The creation time is five hours into the work's day, or the first change if that came earlier:
  // a change three hours into the day gives that moment, one after eight hours still gives five.
  // Infinity lets the fixed hour win when nothing has changed yet. After a rework, the start is
  // still the first one, while the finish is the latest.
  return {
    ...workToWire(demo, work),
    statusChanges: changes,
    checklistMeta: checklistMetaOf(demo, work),
    createTime: Math.min(work.day + 5 * HOUR, changes[0]?.createTime ?? Infinity),
    timeFirstStart: changes.find(({ newStatus }) => newStatus === 'in_progress')?.createTime,
    timeLastFinish: changes.findLast(({ newStatus }) => isFinished(newStatus))?.createTime,
    reservations: Object.fromEntries(reservations.map((reservation) => [reservation.ID, reservation])),
  }
}

/** A work as its detail screen gets it. */
export function detailsToWire(demo: Demo, work: DemoWork): WireWorkGroup {
  // The neighbours get their history but not their own details. With those, a work and its
  // follow-up would embed each other without end.
  const followUp = followUpOf(housekeepingOf(demo), work)
  return {
    ...withHistory(demo, work),
    ...embedAttachments(demo, work.poolID),
    previousWork: work.previous && withHistory(demo, work.previous),
    followUpWork: followUp && withHistory(demo, followUp),
  }
}

export function toDemoItem(demo: Demo, work: DemoWork): DemoItem {
  return {
    itemType: work.routine.variant === 'ppm' ? 'ppmWorkGroup' : 'qvWorkGroup',
    itemID: work.ID,
    zubID: work.routine.zubID,
    title: `${work.unit.name}: ${work.task?.name ?? work.routine.name}`,
    // What was done there says what the work was.
    headline: work.task ? undefined : work.unit.name,
    authorID: work.userID,
    createTime: work.day,
    // Asked anew at each call, so the answer follows the work as it is then and not as it was when
    // the item was made.
    isVisibleTo: (userID) => mayRead(demo, userID, work),
  }
}
