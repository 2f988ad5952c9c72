/*
 * Translates checklists, quests and responses between the loose form of the server and the records
 * the app works with, and posts answers and saved lists. The readers turn numbers, flags and lists
 * that may be missing or null into settled types; readChecklist passes each quest through
 * readQuest, which builds on readQuestIds and readMeta. In the post functions a refusal rejects,
 * except that postResponse lets one through when it names stored changes. The only state shared
 * between calls is the counter behind the quest keys.
 */
import type { AttachmentRecord } from '@/common/attachments/attachmentRecord'
import { ajax } from '@/core/http/ajax'
import { ensureNotRefused, isRefusal, RefusedError } from '@/core/http/answers'
import { path } from '@/lib/path'
import { toFlag, toList, toNumber, type WireFlag, type WireList, type WireNumber } from '@/lib/wire'
import type {
  ChecklistMode,
  ChecklistRecord,
  ChecklistResponseRecord,
  ChecklistSubject,
  LinkedEntry,
  QuestMeta,
  QuestRecord,
  QuestType,
  ResponseKind,
  ResponseState,
} from './records'

type MetaFlag = 'nfcRequired' | 'tagRequired' | 'createRepair'
/**
 * The three flags are taken out of QuestMeta and put back as optional wire flags, so readMeta has
 * to convert them before the rest can pass as QuestMeta.
 */
type WireMeta = Omit<QuestMeta, MetaFlag> & Partial<Record<MetaFlag, WireFlag>>

export interface WireQuest {
  ID?: WireNumber
  checklistID?: WireNumber
  formerQuestID?: WireNumber | null
  /** Its place in the list, from 1. */
  pos?: WireNumber
  quest?: string | null
  questType?: QuestType | null
  response?: ResponseKind | null
  meta?: WireMeta | never[] | null
}

export interface WireChecklist {
  ID?: WireNumber | null
  formerChecklistID?: WireNumber | null
  title?: string | null
  mode?: ChecklistMode | null
  fixedOrder?: WireFlag
  flags?: string[] | null
  quests?: WireQuest[] | null
  copyList?: boolean
}

export interface WireResponse {
  state?: ResponseState
  questID?: WireNumber
  userID?: WireNumber | null
  activeUserID?: WireNumber | null
  response?: WireNumber | null
  comment?: string | null
  createTime?: WireNumber | null
  attachements?: AttachmentRecord[] | null
  attachementPoolID?: WireNumber | null
  instanceID?: WireNumber | null
  meta?: LinkedEntry | never[] | null
}

export interface RespondError {
  key: string
  description?: string
  data?: { questID?: WireNumber; existingResponse?: WireResponse | null } | null
}

export interface RespondReply {
  success?: boolean
  changes?: { new?: WireList<WireResponse> } | null
  warningMessage?: string | null
  errors?: RespondError[] | null
  info?: 'taskStateChanged' | 'checklistCompleted' | null
  /** The status actions that would complete the item, by member ID or "global". */
  actions?: Record<string, WireList<object>> | null
}

export interface RespondPayload extends ChecklistResponseRecord {
  checklistID?: number
  item: ChecklistSubject
  /** Only for a queued answer: when it was first tried. */
  responseTime?: number
  latestResponseCreateTime: number | 'unset'
  curQuestResponseTime: number | 'unset'
  ticket?: string
}

/**
 * The intersection rules out the null and undefined that WireChecklist allows for the ID: after a
 * save there is one.
 */
export interface SaveReply {
  checklist: WireChecklist & { ID: WireNumber }
}

/**
 * A flag is sent only when it is true. keepList goes out under another name, as copyList: false.
 */
export interface SaveFlags {
  keepList: boolean
  allowEmptyQuests: boolean
  isDraft: boolean
}

/**
 * Zero counts as no number: 0 and NaN both become undefined, so an ID read through this is either
 * a non-zero number or missing.
 */
const optionalNumber = (value: unknown) => toNumber(value) || undefined

/**
 * A list in place of the object reads as no meta. The entries of location and type are copied one
 * by one, so that changing them in the record leaves the wire object as it was. A condition that
 * fails spreads false, which adds no key: nfcRequired and tagRequired can be present as false,
 * while createRepair is either true or absent.
 */
function readMeta(wire: WireQuest['meta']): QuestMeta {
  if (!wire || Array.isArray(wire)) return {}
  const { nfcRequired, tagRequired, createRepair, ...meta } = wire
  const { location, type, selectOptions } = meta
  return {
    ...meta,
    ...(Array.isArray(location) && { location: location.map((value) => ({ ...value })) }),
    ...(Array.isArray(type) && { type: type.map((value) => ({ ...value })) }),
    ...(selectOptions && { selectOptions: toList(selectOptions) }),
    ...(nfcRequired !== undefined && { nfcRequired: toFlag(nfcRequired) }),
    ...(tagRequired !== undefined && { tagRequired: toFlag(tagRequired) }),
    ...(toFlag(createRepair) && { createRepair: true }),
  }
}

export function readQuestIds({ ID, checklistID, formerQuestID }: WireQuest) {
  return {
    ID: optionalNumber(ID),
    checklistID: optionalNumber(checklistID),
    formerQuestID: optionalNumber(formerQuestID),
  }
}

/**
 * Counts on across all checklists, so reading the same quest twice gives two different keys, and a
 * quest that has no ID yet can still be told apart.
 */
let lastKey = 0

/** A quest that shares nothing with its source. */
export function readQuest(wire: WireQuest): QuestRecord {
  return {
    ...readQuestIds(wire),
    quest: wire.quest ?? '',
    questType: wire.questType ?? 'quest',
    response: wire.response ?? 'none',
    meta: readMeta(wire.meta),
    key: ++lastKey,
    errors: [],
  }
}

/**
 * Keeps "not given" apart from "no": a null or missing fixedOrder becomes undefined, a given one
 * true or false. postChecklist leaves out undefined fields, so a setting that was not given is not
 * sent back as a value.
 */
export function readChecklist(wire: WireChecklist): ChecklistRecord {
  return {
    ID: optionalNumber(wire.ID),
    formerChecklistID: optionalNumber(wire.formerChecklistID),
    title: wire.title ?? undefined,
    mode: wire.mode ?? undefined,
    fixedOrder: wire.fixedOrder == null ? undefined : toFlag(wire.fixedOrder),
    flags: wire.flags ? toList(wire.flags) : undefined,
    copyList: wire.copyList,
    quests: toList(wire.quests).map(readQuest),
  }
}

/**
 * The spread has to come first, so that the converted fields replace the raw ones. What is not
 * named after it, such as instanceID, goes over as it came. A response of 0 becomes '0'; only null
 * or a missing one becomes the empty string.
 */
export function readResponse(wire: WireResponse): ChecklistResponseRecord {
  return {
    ...wire,
    state: wire.state ?? 'unset',
    questID: optionalNumber(wire.questID),
    userID: optionalNumber(wire.userID),
    activeUserID: optionalNumber(wire.activeUserID),
    response: String(wire.response ?? ''),
    comment: wire.comment ?? '',
    createTime: optionalNumber(wire.createTime),
    // Only what is on its way to the server still has something to replace.
    formerResponse: undefined,
    attachements: toList(wire.attachements),
    meta: wire.meta && !Array.isArray(wire.meta) ? wire.meta : undefined,
  }
}

/** Whether the reply names what the server has stored. Without anything to name, the map may still be there. */
export const namesChanges = ({ changes }: RespondReply): boolean => toList(changes?.new).length > 0

/**
 * A refusal with an entry in changes.new is returned, the same refusal with an empty list throws
 * RefusedError. A caller therefore has to look at the errors of a returned reply too.
 */
export async function postResponse(base: string, payload: RespondPayload): Promise<RespondReply> {
  const reply = await ajax<RespondReply>(`${base}/respond`).post(payload)
  // With changes the server has stored something, whatever else it has to complain of.
  if (isRefusal(reply) && !namesChanges(reply)) throw new RefusedError(reply)
  return reply
}

/**
 * Any refusal rejects here, without the exception that postResponse makes for stored changes.
 */
export function postIncomplete(base: string, checklistID: number | undefined, item: ChecklistSubject) {
  return ajax<RespondReply>(`${base}/setIncomplete`).post({ checklistID, item }).then(ensureNotRefused)
}

/**
 * Later fields of the body win over earlier ones. Undefined fields are dropped so that they cannot
 * blank a field of the same name from the subject, and keepList overrides the record's own
 * copyList because it comes after it. Of a quest only five fields are sent; its key and errors
 * stay in the app.
 */
export function postChecklist(
  base: string,
  subject: ChecklistSubject,
  { quests, transferResponses, ...fields }: ChecklistRecord,
  { keepList, allowEmptyQuests, isDraft }: SaveFlags,
): Promise<SaveReply> {
  // A list with the ID 12 is posted to /save/12, one without an ID to /save.
  return ajax<SaveReply>(`${base}/save${fields.ID ? path`/${fields.ID}` : ''}`)
    .post({
      ...subject,
      ...Object.fromEntries(Object.entries<unknown>(fields).filter(([, value]) => value !== undefined)),
      quests: quests.map(({ ID, quest, questType, response, meta }) => ({
        ID,
        quest,
        questType,
        response,
        meta,
      })),
      transferResponses: transferResponses === true || 0,
      ...(keepList && { copyList: false }),
      ...(allowEmptyQuests && { allowEmptyQuests }),
      ...(isDraft && { isDraft }),
    })
    .then(ensureNotRefused)
}
