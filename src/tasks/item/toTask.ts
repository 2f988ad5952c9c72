/*
 * Settles what the server sends into the records that the rest of the task code works with:
 * numbers, flags and texts get one form, and lists become arrays. `toTask` does this for a whole
 * item and hands its nested parts to the smaller converters, some of which also serve details that
 * are loaded later. Converting an item also has a side effect, as it notes the item's ID and
 * occurrence.
 */
import { knownEntries } from '@/common/sending/knownEntries'
import { toVisibility } from '@/core/reference/typeNode'
import { recordOf } from '@/lib/collections/recordOf'
import { parseId, toFlag, toList, toNumber, toText } from '@/lib/wire'
import { toRecipientSet } from '@/shell/recipients/recipientSet'
import { noteOccurrence } from './occurrences'
import { FLAG_FIELDS, NUMBER_FIELDS, TEXT_FIELDS } from './taskFields'
import type {
  TaskActionRecord,
  TaskActions,
  TaskRecipient,
  TaskRecord,
  TaskRepeat,
  TaskRights,
} from './taskRecord'
import type { WireAction, WireActions, WireMention, WireRecipient, WireRights, WireTask } from './wireTask'

const SWITCHES = [
  ...['needsAcception', 'needsEvaluation', 'needsResult'],
  ...['recipientEdit', 'recipientDiscard', 'privateResult'],
] as const

/**
 * `userID` names the list that the action comes from, which `isOffered` uses to find it again.
 */
export function toAction(wire: WireAction, userID?: TaskActionRecord['userID']): TaskActionRecord {
  return {
    action: wire.action,
    text: wire.text ?? '',
    needsResult: toFlag(wire.needsResult),
    additionalFields: toList(wire.additionalFields),
    userID,
  }
}

/**
 * The lists keep their keys, so a lookup by member ID or "global" still works. A key that yields
 * no ID marks its actions as "global".
 */
export function toActions({ elements }: WireActions): TaskActions {
  const lists = Object.entries(elements ?? {}).map(
    ([key, list]) => [key, toList(list).map((action) => toAction(action, parseId(key) ?? 'global'))] as const,
  )
  return { elements: Object.fromEntries(lists) }
}

/**
 * Missing actions stay undefined, not an empty list: `loadExtraItemDetailByType` fetches them only
 * while they are undefined.
 */
export function toRecipient(wire: WireRecipient): TaskRecipient {
  const recipientID = toNumber(wire.recipientID)
  return {
    recipientID,
    stateString: wire.stateString ?? '',
    since: toNumber(wire.since),
    result: wire.result ?? '',
    actions: wire.actions ? toList(wire.actions).map((action) => toAction(action, recipientID)) : undefined,
  }
}

export function toRights(wire: WireRights): TaskRights {
  return recordOf(['edit', 'comment', 'extract', 'ignore', 'delete', 'close'], (name) => toFlag(wire[name]))
}

function toMention(wire: WireMention) {
  return {
    ...recordOf(['taskID', 'dayID', 'deadline'], (name) => toNumber(wire[name])),
    ...recordOf(['type', 'title', 'stateString'], (name) => wire[name] ?? ''),
  }
}

const toSet = (wire: WireTask['realRecipients']) => (wire ? toRecipientSet(wire) : undefined)

export function toRepeat(repeat: NonNullable<WireTask['repeat']>): TaskRepeat {
  return {
    type: repeat.type ?? 'noRepeat',
    rate: toNumber(repeat.rate) || 1,
    end: toNumber(repeat.end),
    isAllDay: toFlag(repeat.isAllDay),
    dayOfWeek: toList(repeat.dayOfWeek).map(toNumber),
  }
}

export function toTask(wire: WireTask): TaskRecord {
  const { repeat, clMeta, stateDistribution } = wire
  const options = wire.options ?? {}
  // Settled before the return because `noteOccurrence` needs real numbers: `isSameOccurrence`
  // compares the stored `eventID` strictly, so a "7" would never match 7.
  const numbers = recordOf(NUMBER_FIELDS, (name) => toNumber(wire[name]))
  knownEntries.note('task', numbers.taskID)
  noteOccurrence(numbers)
  // The order matters: the wire's fields come first, so that those passed on as they are survive,
  // and the settled ones after them replace their raw values. Optional parts such as `rights`,
  // `actions` and `history` stay undefined when left out, which tells "not loaded" from "none".
  // `recipients` becomes an empty list instead, and so its length decides whether it is loaded.
  return {
    ...wire,
    ...numbers,
    ...recordOf(FLAG_FIELDS, (name) => toFlag(wire[name])),
    ...recordOf(TEXT_FIELDS, (name) => toText(wire[name])),
    isPublic: toVisibility(wire.isPublic),
    options: {
      ...recordOf(SWITCHES, (name) => toFlag(options[name])),
      finishType: options.finishType ?? 'one',
      allowReopen: options.allowReopen ?? '',
      notificationType: options.notificationType,
    },
    attachements: toList(wire.attachements),
    roles: wire.roles ?? {},
    repeat: repeat ? toRepeat(repeat) : undefined,
    repeats: toList(wire.repeats).map(toMention),
    tags: toList(wire.tags),
    clMeta: clMeta
      ? recordOf(['questCount', 'done', 'problem', 'skipped', 'recipients'], (name) => toNumber(clMeta[name]))
      : undefined,
    rights: wire.rights ? toRights(wire.rights) : undefined,
    actions: wire.actions ? toActions(wire.actions) : undefined,
    recipients: toList(wire.recipients).map(toRecipient),
    realRecipients: toSet(wire.realRecipients),
    observers: toSet(wire.observers),
    dispatcher: toSet(wire.dispatcher),
    stateDistribution: stateDistribution
      ? recordOf(Object.keys(stateDistribution), (state) => toNumber(stateDistribution[state]))
      : undefined,
    history: wire.history
      ? toList(wire.history).map((change) => ({
          ...recordOf(['userID', 'createrID', 'createTime'], (name) => toNumber(change[name])),
          ...recordOf(['stateString', 'result'], (name) => change[name] ?? ''),
        }))
      : undefined,
    links: recordOf(['origin', 'followUp'], (nature) => toList(wire.links?.[nature]).map(toMention)),
  }
}
