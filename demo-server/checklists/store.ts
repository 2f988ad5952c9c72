/*
 * Holds checklists and the answers to them in two separate collections. An answer points to its
 * quest by ID and to the item it was given for by a text from instanceOf, and answersOf joins the
 * two. Storing a checklist numbers its quests anew, so answers to the former quests remain stored
 * but no longer match. embedChecklist gathers checklist, answers and counts for an item's reply.
 */
import type { QuestType, ResponseKind, ResponseState } from '@/tasks/checklist/records'
import { defineState, type Demo } from '../state'
import { embedAttachments, type Attachment } from '../uploads/pools'

/**
 * Only "each" gives every member answers of their own; in the other two modes `respond` works on
 * one shared set.
 */
export type Mode = 'alone' | 'each' | 'cooperative'

export interface NewQuest {
  quest: string
  questType: QuestType
  response: ResponseKind
  meta: Record<string, unknown>
  /** The quest that it succeeds. */
  ID?: number
  asset?: { ID: number; name: string }
}

export interface Quest extends NewQuest {
  ID: number
  checklistID: number
  /**
   * Null for a quest that succeeds none.
   */
  formerQuestID: number | null
  pos: number
}

export interface NewChecklist {
  title: string
  mode: Mode
  fixedOrder: boolean
  flags: string[]
  quests: NewQuest[]
}

export interface Checklist extends NewChecklist {
  ID: number
  quests: Quest[]
}

/** What a checklist is answered for: one repeat of a task, a work with or without a label, or a handover. */
export type Owner =
  { taskID: number; dayID: number } | { workID: number; labelID?: number | null } | { handoverID: number }

export interface Answer {
  instance: string
  questID: number
  userID: number
  /**
   * Who sent the answer, which may differ from `userID`, the member it counts for.
   */
  activeUserID: number
  state: ResponseState
  response: string
  comment: string
  createTime: number
  meta: Record<string, unknown>
  poolID?: number
}

export const checklistsOf = defineState(() => ({
  lists: new Map<number, Checklist>(),
  answers: new Array<Answer>(),
  lastQuestID: 0,
}))

/**
 * Task 7 on day 1700 gives "task 7/1700", and work 7 without a label gives "work 7/0". The leading
 * word keeps equal IDs of different kinds apart.
 */
export function instanceOf(owner: Owner): string {
  if ('handoverID' in owner) return `handover ${owner.handoverID}`
  return 'taskID' in owner
    ? `task ${owner.taskID}/${owner.dayID}`
    : `work ${owner.workID}/${owner.labelID ?? 0}`
}

export function checklistOf(demo: Demo, ID: number | null | undefined): Checklist | undefined {
  // A missing ID looks up 0, which the numbering from 1 does not assign, so the result is
  // undefined.
  return checklistsOf(demo).lists.get(ID ?? 0)
}

/** Stores a checklist, under `ID` when it replaces one. Every quest gets a new ID. */
export function storeChecklist(demo: Demo, fields: NewChecklist, ID?: number): Checklist {
  const store = checklistsOf(demo)
  // Relies on checklists staying in the map: after a removal, size + 1 could be an ID still in
  // use. Replacing one leaves the size as it is.
  const checklistID = ID ?? store.lists.size + 1
  // One counter serves the quests of all checklists, so a quest ID alone identifies its checklist.
  // With the counter at 8, an incoming quest 4 becomes 9 with formerQuestID 4.
  const quests = fields.quests.map((quest, index) => ({
    ...quest,
    ID: ++store.lastQuestID,
    checklistID,
    formerQuestID: quest.ID ?? null,
    pos: index + 1,
  }))
  const checklist = { ...fields, ID: checklistID, quests }
  store.lists.set(checklistID, checklist)
  return checklist
}

/** Far above the IDs of uploaded files. */
export const FIRST_REFERENCE_ID = 900_000

/** How an item's attachments name its checklist. */
export function referenceTo(checklist: Checklist): Attachment {
  // Checklist 12 is referred to as 900012.
  const ID = FIRST_REFERENCE_ID + checklist.ID
  const file = { fileName: '', file_name: '', hash: '', mimeType: 'link/internal' }
  return { ...file, ID, index: ID, role: 'checklist', title: '', hidden: 1, item: { ...checklist } }
}

export function answersOf(demo: Demo, checklist: Checklist, owner: Owner): Answer[] {
  const instance = instanceOf(owner)
  // The instance alone is not enough, since the same item may also have answers to an earlier
  // checklist.
  return checklistsOf(demo).answers.filter(
    (answer) => answer.instance === instance && checklist.quests.some(({ ID }) => ID === answer.questID),
  )
}

/** An occurrence takes its answers along to another day. */
export function moveAnswers(demo: Demo, from: Owner, to: Owner): void {
  for (const answer of checklistsOf(demo).answers)
    if (answer.instance === instanceOf(from)) answer.instance = instanceOf(to)
}

/**
 * The instance stays internal, and the pool ID is replaced by the attachments it leads to.
 */
export function toWireAnswer(demo: Demo, { instance, poolID, ...answer }: Answer) {
  const { attachements, attachementPoolID } = embedAttachments(demo, poolID)
  return { ...answer, attachements, attachementPoolID }
}

export const answerable = ({ quests }: Checklist) =>
  quests.filter(({ questType }) => questType !== 'headline')

/**
 * "unset" and "process" leave a quest open.
 */
export const isSettled = ({ state }: Answer) => ['done', 'problem', 'skipped'].includes(state)

/** What an item's answer tells of its checklist. A task's `clMeta` is a work's `checklistMeta`. */
export function embedChecklist(
  demo: Demo,
  checklistID: number | null | undefined,
  owner: Owner,
  recipients = 1,
) {
  const checklist = checklistOf(demo, checklistID)
  // Keeps the same three keys, so callers need no special case for an item without a checklist.
  if (!checklist) return { checklist: null, clResponses: [], clMeta: null }
  const answers = answersOf(demo, checklist, owner)
  // Counts the answers of all members together: in mode "each", two members who finish three
  // quests give 6 done against a questCount of 3.
  const count = (wanted: string) => answers.filter(({ state }) => state === wanted).length
  return {
    checklist,
    clResponses: answers.map((answer) => toWireAnswer(demo, answer)),
    clMeta: {
      questCount: answerable(checklist).length,
      recipients,
      done: count('done'),
      problem: count('problem'),
      skipped: count('skipped'),
    },
  }
}
