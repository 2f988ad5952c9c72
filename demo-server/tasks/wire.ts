/*
 * Turns stored tasks into the objects that the client receives, seen through the eyes of one
 * member. toEntry gives the short form for listings; toEvent starts from that and adds the detail:
 * rights, history, roles, links to other items and, for tool items, boxes. States are worked out
 * on each call from the clock and the viewer, so the same task can look different to two members.
 * Plugins may add to both forms, and their parts are spread in late so that they win over the
 * fields before them.
 */
import type { WireMention, WireTask } from '@/tasks/item/wireTask'
import { now } from '../clock'
import { Fields } from '../fields'
import { memberOf, zubIDsOf } from '../hotel/hotel'
import { housekeepingOf } from '../housekeeping/state'
import type { Demo } from '../state'
import { maySee, membersOf, rightsOn } from './access'
import { categoryName, dataTypeOf, locationName } from './names'
import { pluginsOf } from './plugins'
import { recipientState, stateOf } from './states'
import { findTask, seriesOf, tasksOf } from './store'
import { isToolItem, type DemoTask } from './task'
import { boxesOf } from './toolBoxes'
import { actionsFor } from './workflow'

/**
 * Later parts win over earlier ones, and an undefined part adds nothing.
 */
const merged = (parts: (WireTask | undefined)[]) =>
  parts.reduce<WireTask>((all, part) => ({ ...all, ...part }), {})

function recipientsOf(demo: Demo, task: DemoTask) {
  // A recipient who does not belong to the task's zub is reported as 'inactive', whatever state is
  // stored for them.
  return task.recipients.map((recipient) => ({
    recipientID: recipient.userID,
    stateString: zubIDsOf(memberOf(demo, recipient.userID)).includes(task.zubID)
      ? recipientState(task, recipient)
      : 'inactive',
    since: recipient.since,
  }))
}

function roomOf(demo: Demo, { type, locationID }: DemoTask): WireTask['housekeeping'] {
  if (type !== 'REPAIR') return undefined
  // Only rooms are matched, so a repair order for a lift or the gym finds no unit and carries no
  // housekeeping status.
  const unit = housekeepingOf(demo).units.find(
    ({ roomType, objID }) => roomType === 'room' && objID === locationID,
  )
  return unit && { housekeepingStatus: unit.housekeepingStatus, frontOfficeStatus: unit.frontOfficeStatus }
}

/** An item as listings send it to this member. */
export function toEntry(demo: Demo, task: DemoTask, viewerID: number): WireTask {
  const { taskID, dayID, eventID, zubID, type, title, createrID, createTime, deadline, repeat, priority } =
    task
  const { categoryID, catExtra, locationID, locExtra, ticket, options, realRecipients, additionalFields } =
    task
  const recipients = recipientsOf(demo, task)
  // Counts recipients by state: two pending and one done give { pending: 2, done: 1 }. The counts
  // add up to totalRecipients, 'inactive' included.
  const stateDistribution: Record<string, number> = {}
  for (const { stateString } of recipients)
    stateDistribution[stateString] = (stateDistribution[stateString] ?? 0) + 1
  return {
    taskID,
    dayID,
    eventID,
    zubID,
    type,
    title,
    createrID,
    createTime,
    deadline,
    repeat,
    priority,
    categoryID,
    catExtra,
    locationID,
    locExtra,
    ticket,
    options,
    realRecipients,
    additionalFields,
    recipients,
    stateDistribution,
    totalRecipients: recipients.length,
    taskGroupID: taskID,
    category: categoryName(demo, task),
    location: locationName(demo, task),
    housekeeping: roomOf(demo, task),
    isPublic: Number(task.isPublic),
    stateString: stateOf(task, viewerID),
    secondaryState: task.parking?.state ?? '',
    actions: { elements: actionsFor(demo, task, viewerID) },
    ...merged(pluginsOf(demo).map((plugin) => plugin.entry?.(task, viewerID))),
  }
}

function rolesOf(demo: Demo, task: DemoTask): WireTask['roles'] {
  const holders = Object.entries({
    creater: [task.createrID],
    recipient: task.recipients.map(({ userID }) => userID),
    subscriber: membersOf(demo, task.zubID, task.observers),
    ignorer: task.ignorerIDs,
  })
  // The empty array drops out in flatMap, so only roles that the member holds remain. A creator
  // who is also a recipient gets "creater,recipient".
  const rolesOfMember = (userID: number) =>
    holders.flatMap(([role, IDs]) => (IDs.includes(userID) ? role : []))
  // A member with several roles turns up several times here, but each time with the same full
  // list, so the repeated keys do no harm.
  return Object.fromEntries(
    holders
      .flatMap(([, IDs]) => IDs)
      .map((userID) => [userID, { userID, roles: rolesOfMember(userID).join() }]),
  )
}

/** Private results are for whoever wrote them and whoever may edit the item. */
function historyOf(task: DemoTask, viewerID: number, mayEdit: boolean) {
  const isPrivate = task.options.privateResult && !mayEdit
  // A change to be masked is copied first, so the stored history keeps its result.
  return task.history.map((change) =>
    isPrivate && change.createrID !== viewerID ? { ...change, result: '' } : change,
  )
}

/** When those of its escalations go out that are still to come. */
function escalationTimesOf({ passed, deadline, createTime }: DemoTask): Record<string, number> {
  const times = (passed.escalationSettings ?? []).map(({ escalationType, escalationMinutes }) => {
    // Escalations of type 'deadline' count from the deadline, others from escalationTime or,
    // without one, from the creation. Times are in seconds, hence the factor 60: 30 minutes add
    // 1800.
    const start = escalationType === 'deadline' ? deadline : Number(passed.escalationTime ?? createTime)
    return start + 60 * Number(escalationMinutes)
  })
  // Keys are positions after filtering: if the first of three times has passed, the other two are
  // sent as 0 and 1.
  return Object.fromEntries(times.filter((time) => time > now()).entries())
}

/** The whole item: the `event` of the detail, and of the answers to a save or an action. */
export function toEvent(demo: Demo, task: DemoTask, viewerID: number, request = new Fields({})): WireTask {
  const { text, tags, observers, dispatcher, isDraft, includeInAnalytics, eventID } = task
  const { completeEarly: early, completeSubsequently: late } = task
  const rights = rightsOn(demo, task, viewerID)
  // Kept in a variable because the parts are needed twice: merged into the event, and once more
  // for their attachments.
  const parts = pluginsOf(demo).map((plugin) => plugin.detail?.(task, viewerID))

  // Drops what was not found, the task itself and whatever the viewer may not see. The task is
  // recognised by identity, which works because the store gives out the same object each time.
  const visible = (others: (DemoTask | undefined)[]) =>
    others.flatMap((other) => (other && other !== task && maySee(demo, other, viewerID) ? other : []))
  const mention = (other: DemoTask): WireMention => {
    const { taskID, dayID, type, title, deadline } = other
    return { taskID, dayID, type, title, deadline, stateString: stateOf(other, viewerID) }
  }
  // An origin names one occurrence by taskID and dayID, so a follow-up shows only on that day of a
  // series and not on its siblings.
  const followUps = visible(tasksOf(demo).filter(({ origin }) => origin && findTask(demo, origin) === task))

  // The order of the spreads matters. Actions are blanked only if the request says loadActions:
  // false, and task.passed comes after the entry so that a draft's isPublic of -1 replaces the
  // number from toEntry. Attachments come last and are gathered from all parts, since merging
  // alone would keep only those of the last plugin that has some.
  return {
    ...toEntry(demo, task, viewerID),
    ...(request.raw.loadActions === false && { actions: undefined }),
    dataTypeID: dataTypeOf(demo, task),
    ...task.passed,
    escalationTimes: escalationTimesOf(task),
    text,
    tags,
    observers,
    dispatcher,
    isDraft,
    includeInAnalytics,
    rights,
    poolID: task.attachementPoolID,
    customFieldPoolID: eventID,
    ...(early && { completeEarly: true, completeEarlyStep: early.step, completeEarlyType: early.type }),
    ...(late && {
      completeSubsequently: true,
      completeSubsequentlyStep: late.step,
      completeSubsequentlyType: late.type,
    }),
    isTemplate: task.type.endsWith('_TEMPLATE'),
    shouldbe: { type: task.type, taskID: task.taskID, dayID: task.dayID, title: task.title },
    detailMeta: { parkingReason: task.parking?.reason },
    previousReadTime: task.readTimes[viewerID],
    history: historyOf(task, viewerID, rights.edit),
    roles: rolesOf(demo, task),
    repeats: visible(seriesOf(demo, task)).map(mention),
    links: {
      origin: visible([task.origin && findTask(demo, task.origin)]).map(mention),
      followUp: followUps.map(mention),
    },
    ...(isToolItem(task) && {
      boxes: boxesOf(
        task,
        followUps.map((other) => toEntry(demo, other, viewerID)),
        rights.edit,
      ),
    }),
    ...merged(parts),
    attachements: parts.flatMap((part) => Object.values(part?.attachements ?? {})),
  }
}
