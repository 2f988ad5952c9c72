/*
 * Describes an appointment as the app uses it and as the server sends it, and turns the second
 * into the first. `toEventEntry` reads what a row needs, and `toEvent` builds on it and adds the
 * detail. Server fields can be missing, null or an empty list in place of a record, and the
 * conversion settles these cases so that screens need not. Reading has an effect as well: every
 * converted appointment is noted in the shared registers of known entries and occurrences.
 */
import type { AttachmentRecord } from '@/common/attachments/attachmentRecord'
import type { WireCommentPool } from '@/common/comments/commentRecord'
import { knownEntries } from '@/common/sending/knownEntries'
import type { RoleEntries } from '@/common/ignoring/ignoreFeature'
import { toVisibility } from '@/core/reference/typeNode'
import { recordOf } from '@/lib/collections/recordOf'
import { fromUtcDay } from '@/lib/dates/stamps'
import {
  filled,
  readEach,
  toFlag,
  toList,
  toNumber,
  type WireFields,
  type WireFlag,
  type WireList,
  type WireNumber,
} from '@/lib/wire'
import { toRecipientSet, type RecipientSet, type WireRecipientSet } from '@/shell/recipients/recipientSet'
import { noteOccurrence } from '@/tasks/item/occurrences'
import type { TaskKey, TaskRepeat } from '@/tasks/item/taskRecord'
import { toRepeat } from '@/tasks/item/toTask'
import type { WireTask } from '@/tasks/item/wireTask'
import type { EventTimes } from './eventTimes'

export type ParticipationState = 'accepted' | 'maybe' | 'denied' | 'pending'

interface Participant {
  userID: number
  /** A `ParticipationState`, or another word of the server's that no screen shows. */
  state: string
  since: number
}

/** One occurrence of an appointment, as the month lists it. */
export interface EventEntry extends TaskKey, EventTimes {
  itemType: 'calendarEntry'
  /** Stays the same when it is moved to another day. */
  eventID: number
  zubID: number
  calendarID: number
  title: string
  locationID: number
  locExtra: string
}

/**
 * Serves as the type and as the list to read by, so a right added here is typed and converted at
 * once. One that the server leaves out counts as not given.
 */
const RIGHTS = ['comment', 'edit', 'delete'] as const

/** The same with all that its detail and its form show. */
export interface EventRecord extends EventEntry {
  type: string
  /** Markup. */
  text: string
  createTime: number
  createrID: number
  /** 1 for everybody, 0 for the recipients, -1 where nobody has chosen yet. */
  isPublic: number
  /** Missing for an appointment without recipients. */
  recipients?: Required<RecipientSet>
  /** What a template or draft has for recipients. */
  realRecipients?: Required<RecipientSet>
  /**
   * An empty list where the server sends none, so look members up by key and do not count on a
   * record.
   */
  roles: RoleEntries
  participants: Participant[]
  /** The answers that each member is offered, by member ID. */
  actions: Record<string, string[]>
  repeat?: TaskRepeat
  /**
   * The values are kept as text: 15 becomes '15', and a null becomes 'no'. A role that the server
   * does not name stays missing.
   */
  reminder: Partial<Record<'CREATER' | 'RECIPIENTS' | 'SUBSCRIBER', string>>
  options: {
    finishType: string
    notificationType: string
    hasParticipation: boolean
    recipientEdit: boolean
  }
  /**
   * Missing when the server names no flag at all, which is not the same as having all of them off.
   */
  notificationConfig?: Record<string, boolean>
  rights: Record<(typeof RIGHTS)[number], boolean>
  commentPool?: WireCommentPool | null
  previousReadTime: number
  tags: string[]
  attachements: AttachmentRecord[]
  attachementPoolID: number
  categoryID: number
  catExtra: string
  isTemplate: boolean
  isDraft: boolean
  templateID: number
}

/**
 * The fields that arrive as numbers or as text holding one. A name added here is only allowed on
 * the wire; to reach the app it must also be read in `toEventEntry`, `toEvent` or `timesOf`.
 */
type Numbers =
  | ('taskID' | 'dayID' | 'eventID' | 'zubID' | 'calendarID' | 'startTime' | 'endTime' | 'createTime')
  | ('createrID' | 'previousReadTime' | 'locationID' | 'attachementPoolID' | 'templateID' | 'categoryID')

/** The server writes an empty record as `[]`. */
type Empty = readonly never[]

/**
 * Nothing in here can be counted on to be present. Where `Empty` is allowed, the value has to go
 * through `filled` before its fields are read, since an empty list would otherwise pass for a
 * record.
 */
export interface WireEvent
  extends
    WireFields<Numbers, WireNumber>,
    WireFields<'type' | 'title' | 'text' | 'locExtra' | 'catExtra', string>,
    Partial<Record<'isAllDay' | 'isTemplate' | 'isDraft' | 'isPublic', WireFlag>> {
  recipients?: WireRecipientSet | Empty | null
  realRecipients?: WireRecipientSet | Empty | null
  roles?: RoleEntries | null
  userStates?: WireList<WireFields<'recipientID' | 'since', WireNumber> & WireFields<'stateString', string>>
  /**
   * Either level may be an empty list, the whole as well as its `elements`.
   */
  actions?: { elements?: Record<string, WireList<{ action: string }>> | Empty | null } | Empty | null
  repeat?: WireTask['repeat'] | Empty
  reminder?: WireFields<keyof EventRecord['reminder'], WireNumber> | Empty | null
  options?:
    | (WireFields<'finishType' | 'notificationType', string> &
        Partial<Record<'hasParticipation' | 'recipientEdit', WireFlag>>)
    | Empty
    | null
  /**
   * Comes in two forms: flags by name, or a bare list of the names that are on.
   */
  notificationConfig?: Record<string, WireFlag> | readonly string[] | null
  rights?: Partial<Record<(typeof RIGHTS)[number], WireFlag>> | Empty | null
  commentPool?: WireCommentPool | null
  tags?: WireList<string>
  attachements?: WireList<AttachmentRecord>
}

/** An all-day appointment's times stand for days in UTC, which a phone in any zone shows as its own days. */
function timesOf({ startTime, endTime, isAllDay }: WireEvent): EventTimes {
  const start = toNumber(startTime)
  // An end before the start is raised to the start, so a span is never negative: start 1000 with
  // end 400 gives 1000 for both. This is done before the conversion to days, so it holds for
  // all-day appointments too.
  const end = Math.max(start, toNumber(endTime))
  return toFlag(isAllDay)
    ? { startTime: fromUtcDay(start) ?? 0, endTime: fromUtcDay(end) ?? 0, isAllDay: true }
    : { startTime: start, endTime: end, isAllDay: false }
}

export function toEventEntry(wire: WireEvent): EventEntry {
  const numbers = recordOf(['taskID', 'dayID', 'eventID', 'zubID', 'calendarID', 'locationID'], (name) =>
    toNumber(wire[name]),
  )
  // Noted on each conversion, for a row of the month as well as for a detail, as both come through
  // here.
  knownEntries.note('task', numbers.taskID)
  noteOccurrence(numbers)
  return {
    ...numbers,
    itemType: 'calendarEntry',
    ...timesOf(wire),
    title: wire.title ?? '',
    locExtra: wire.locExtra ?? '',
  }
}

function offeredActions(actions: WireEvent['actions']): EventRecord['actions'] {
  // Unwrapped twice because each level can be empty on its own; without any elements the result is
  // an empty record. An entry 7 with the list [{ action: 'accept' }] becomes 7 with ['accept'].
  const elements = filled(filled(actions)?.elements) ?? {}
  return Object.fromEntries(
    Object.entries(elements).map(([userID, list]) => [userID, readEach(list, ({ action }) => action)]),
  )
}

/** A list names the flags that are on. */
function toNotificationFlags(config: WireEvent['notificationConfig']): EventRecord['notificationConfig'] {
  // For a list the keys are its positions and the names are the values, so ['mail', 'push'] gives
  // mail and push as true. For a record the keys are the names, and each value is read as a flag.
  const entries = Object.entries<string | WireFlag>(config ?? {})
  // Empty and missing settings both end up as undefined, so callers have one case to check.
  if (!entries.length) return undefined
  return Object.fromEntries(
    entries.map(([key, value]) => (Array.isArray(config) ? [String(value), true] : [key, toFlag(value)])),
  )
}

export function toEvent(wire: WireEvent): EventRecord {
  // An empty set of recipients becomes undefined here and stays so below, instead of turning into
  // a set with nobody in it. The detail's check for involvement relies on this: no recipients
  // means that everybody is concerned.
  const [recipients, realRecipients] = [filled(wire.recipients), filled(wire.realRecipients)]
  // Empty lists are taken out first, so that the optional look-ups below fall through to their
  // defaults: `finishType` to 'all', `notificationType` to 'RECIPIENTS'.
  const [options, reminder, rights, repeat] = [
    filled(wire.options),
    filled(wire.reminder),
    filled(wire.rights),
    filled(wire.repeat),
  ]
  // Starts from the same entry that a row is made of, so list and detail agree on times, title and
  // place. The fields below only add to it.
  return {
    ...toEventEntry(wire),
    ...recordOf(
      ['createTime', 'createrID', 'previousReadTime', 'attachementPoolID', 'templateID', 'categoryID'],
      (name) => toNumber(wire[name]),
    ),
    isPublic: toVisibility(wire.isPublic),
    type: wire.type ?? '',
    text: wire.text ?? '',
    catExtra: wire.catExtra ?? '',
    recipients: recipients && toRecipientSet(recipients),
    realRecipients: realRecipients && toRecipientSet(realRecipients),
    roles: wire.roles ?? [],
    participants: readEach(wire.userStates, ({ recipientID, stateString, since }) => ({
      userID: toNumber(recipientID),
      state: stateString ?? '',
      since: toNumber(since),
    })),
    actions: offeredActions(wire.actions),
    repeat: repeat && toRepeat(repeat),
    reminder: Object.fromEntries(
      Object.entries(reminder ?? {}).map(([role, value]) => [role, String(value ?? 'no')]),
    ),
    options: {
      finishType: options?.finishType ?? 'all',
      notificationType: options?.notificationType ?? 'RECIPIENTS',
      hasParticipation: toFlag(options?.hasParticipation),
      recipientEdit: toFlag(options?.recipientEdit),
    },
    notificationConfig: toNotificationFlags(wire.notificationConfig),
    rights: recordOf(RIGHTS, (name) => toFlag(rights?.[name])),
    commentPool: wire.commentPool,
    tags: toList(wire.tags),
    attachements: toList(wire.attachements),
    isTemplate: toFlag(wire.isTemplate),
    isDraft: toFlag(wire.isDraft),
  }
}
