import type { IntentInfos } from '@/shell/intents/quivoraIntent'
import { filled, toFlag, toNumber, type WireFlag, type WireNumber, type WireRecord } from '@/lib/wire'

/** A post by its ID; an item of the task family or an event by its pair. */
export type OriginalPostID = WireNumber | { taskID: WireNumber; dayID: WireNumber }

/** The times of a form count from now: by the rule in a template's options, or as usual if there is none. */
export interface ProposedBy {
  options?: TemplateOptions
  /** The template leaves alone when an appointment begins. */
  keepsStart?: boolean
  /** When the template's own appointment was to begin and end. */
  stored?: { startTime: number; endTime: number; isAllDay: boolean }
}

export interface TemplateOptions {
  /** The member whom the form shows as the creator. */
  createrID?: WireNumber
  /** The item that a draft edits. */
  originalPostID?: OriginalPostID
  originalTemplateID?: WireNumber
  originalCategoryID?: WireNumber
  isEdit?: WireFlag
  /** Of a draft that edits a series: "future" for this occurrence and the following ones. */
  editMode?: unknown
  isPeriodicSave?: WireFlag
  /** For `whenSaved`, if another screen has asked for the new item. */
  asked?: IntentInfos

  /** The schedule of a draft. */
  isDraft?: WireFlag
  deadlineOption?: string
  tmFields?: Record<string, unknown>
  /** For a draft in which nobody has chosen the times. */
  proposedBy?: ProposedBy
  /** Of a draft: its hidden item has come out at some time in any case. */
  publishTime?: unknown
  newCreateTime?: WireNumber | null

  /** What each kind's form adds, such as a template's relative deadline. */
  [kindOption: string]: unknown
}

/** The hidden item of a draft, as last saved. */
export interface DraftItem {
  ID: number
  zubID: number
  categoryID: number
  /** The item's headline, where the server tells it. */
  title: string
  /** When the edited item was last changed, in Unix seconds. */
  originalLastChange: number
}

/** A template or a draft. Its content lies in the hidden item `itemID`. */
export interface TemplateRecord {
  ID: number
  title: string
  description: string
  categoryID: number
  itemType: string
  itemID: number
  zubID: number
  createTime: number
  isDraft: boolean
  currentUserRights: { edit: boolean }
  /** Set when the template comes from a connected zub. */
  transfer?: { ID: number }
  options: TemplateOptions
  draft?: DraftItem
}

export interface WireDraftItem {
  ID?: WireNumber
  taskID?: WireNumber
  zubID?: WireNumber
  categoryID?: WireNumber | null
  title?: string | null
  headline?: string | null
  originalLastChange?: WireNumber | null
}

export interface WireTemplate {
  ID: WireNumber
  title?: string | null
  description?: string | null
  categoryID?: WireNumber | null
  itemType: string
  itemID: WireNumber
  zubID: WireNumber
  createTime?: WireNumber
  isDraft?: WireFlag
  currentUserRights?: { edit?: WireFlag } | null
  transfer?: WireRecord<{ ID: WireNumber }>
  options?: TemplateOptions | null
  draft?: WireRecord<WireDraftItem>
}

export function toDraftItem(wire: WireDraftItem): DraftItem {
  return {
    ID: toNumber(wire.taskID) || toNumber(wire.ID),
    zubID: toNumber(wire.zubID),
    categoryID: toNumber(wire.categoryID),
    title: wire.title ?? wire.headline ?? '',
    originalLastChange: toNumber(wire.originalLastChange),
  }
}

export function toTemplate(wire: WireTemplate): TemplateRecord {
  const [transfer, draft] = [filled(wire.transfer), filled(wire.draft)]
  return {
    ID: toNumber(wire.ID),
    title: wire.title ?? '',
    description: wire.description ?? '',
    categoryID: toNumber(wire.categoryID),
    itemType: wire.itemType,
    itemID: toNumber(wire.itemID),
    zubID: toNumber(wire.zubID),
    createTime: toNumber(wire.createTime),
    isDraft: toFlag(wire.isDraft),
    currentUserRights: { edit: toFlag(wire.currentUserRights?.edit) },
    transfer: transfer && { ID: toNumber(transfer.ID) },
    options: { ...wire.options },
    draft: draft && toDraftItem(draft),
  }
}
