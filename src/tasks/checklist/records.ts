import type { AttachmentRecord } from '@/common/attachments/attachmentRecord'
import type { UploadApi } from '@/common/uploads/uploads'
import type { WireFlag, WireNumber } from '@/lib/wire'

export type QuestType = 'quest' | 'checkpoint' | 'status' | 'measurement' | 'headline'
export type ResponseKind = 'none' | 'required' | 'optional' | 'number' | 'select'
export type ResponseState = 'unset' | 'process' | 'done' | 'problem' | 'skipped' | 'partial'
export type ChecklistMode = 'alone' | 'each' | 'cooperative'
export type StatusOption = 'y/n' | 'y/n/a' | 'o/n' | 'o/n/a'
export type EntryKind = 'repair' | 'guest' | 'task' | 'handover'
export type ChecklistRole = 'recipient' | 'creater' | 'admin'
export type ChecklistRecipients = Record<number, { roles: readonly ChecklistRole[] }>

/** A node of a tree ("category") or a free text ("tag"), as a picker holds it. */
export interface PickerValue {
  ID?: number
  type: 'category' | 'tag'
  name: string
  shortName?: string
}

/** Stored as a node's ID; a list of picker values once `extendChecklistInfos` has run. */
export type StoredChoice = WireNumber | PickerValue[] | null

export interface QuestMeta {
  statusOption?: StatusOption
  numberStep?: string
  numberMin?: string
  numberMax?: string
  selectOptions?: string[]
  nfcRequired?: boolean
  nfcID?: string
  tagRequired?: boolean
  smartTagID?: string
  location?: StoredChoice
  locationOption?: 'none' | 'custom' | 'task' | 'checkpoint'
  type?: StoredChoice
  typeOption?: 'none' | 'custom'
  /** What a negative answer to a status quest creates. */
  createEntry?: EntryKind | null
  /** Older forms of `createEntry` and of a free-text `location`. */
  createRepair?: boolean
  locExtra?: string
  assetID?: WireNumber | null
}

export interface QuestRecord {
  /** Absent until the quest is saved. Every save gives it a new one. */
  ID?: number
  checklistID?: number
  formerQuestID?: number
  /** Markup. */
  quest: string
  questType: QuestType
  response: ResponseKind
  meta: QuestMeta

  /** Tells the quests of a list apart, saved or not. Like the fields below it never leaves the device. */
  key: number
  /** Keys of the category "checklist", or finished texts. */
  errors: string[]
  /** The member's latest answer, while it is taken back for a failure that another try may get past. */
  unsaved?: ChecklistResponseRecord
  /** The one that was taken back because the item is no longer theirs, as which it may leave the screen. */
  refused?: ChecklistResponseRecord
  warningMessage?: string
  uploadApi?: UploadApi
  /** "empty", "double", or "double_" and the option that stands twice. */
  selectOptionAddErr?: string | false
  minMaxErr?: string | false
}

export interface ChecklistRecord {
  ID?: number
  formerChecklistID?: number
  title?: string
  mode?: ChecklistMode
  fixedOrder?: boolean
  flags?: string[]
  quests: QuestRecord[]
  /** The answers given so far carry over to the version that is saved. */
  transferResponses?: boolean
  copyList?: boolean
}

/** The entry that was created from a negative answer. */
export interface LinkedEntry {
  itemType?: string
  itemID?: WireNumber
  dayID?: WireNumber
}

export interface ChecklistResponseRecord {
  state: ResponseState
  questID?: number
  /** Whose answer it is. */
  userID?: number
  /** Who gave it: a creator or admin may change another member's answer. */
  activeUserID?: number
  response?: string
  comment?: string
  /** Sent, empty, with the scan of a checkpoint. */
  text?: string
  createTime?: number
  formerResponse?: ChecklistResponseRecord
  attachements?: AttachmentRecord[]
  attachementPoolID?: WireNumber | null
  instanceID?: WireNumber | null
  meta?: LinkedEntry
}

/** What the checklist belongs to. It goes to the server with every request, with whatever else its host names. */
export interface ChecklistSubject {
  [field: string]: unknown
  zubID?: number
  type?: string
  title?: string
  taskID?: number
  dayID?: number
  taskGroupID?: number | null
  displayQuestDiagram?: WireFlag
}

export function chosenOf(choice: StoredChoice | undefined): PickerValue[] {
  return Array.isArray(choice) ? choice : []
}
