import type { WireCommentPool } from '@/common/comments/commentRecord'
import type { AttachmentRecord } from '@/common/attachments/attachmentRecord'
import type { BasicSettingsType } from '@/common/housekeeping/variant'
import type { FrontOfficeStatus, HousekeepingStatus, WorkStatus } from '@/common/housekeeping/status/statuses'
import type { WireNumber } from '@/lib/wire'
import type { WireChecklist, WireResponse } from '@/tasks/checklist/wire'

/** A room, a common area or an asset. */
export interface WorkUnitRecord {
  ID: number
  type: 'location' | 'asset'
  /** The ID of the location or of the asset. */
  objID: number
  /** May be empty: see `workUnitName`. */
  name?: string
  roomType?: 'room' | 'commonArea'
  asset?: { ID: number; locationID: number }
  housekeepingStatus?: HousekeepingStatus
  frontOfficeStatus?: FrontOfficeStatus
  /** Comma-separated flags: see `roomFlagsOf`. */
  roomStatus?: string
  /** 0 for none. */
  sectionID: number
  activationStatus?: string
}

export interface ReservationRecord {
  ID: number
  /** `text` holds the traces. */
  custom?: { text?: string; guestNotes?: string }
  notes?: unknown[]
}

export interface WorkLabelRecord {
  labelID: number
  checklist?: WireChecklist | null
  clResponses?: WireResponse[]
}

/** The part of a work that serves one condition, such as the departure. */
export interface WorkEntryRecord {
  ID: number
  zubID: number
  routineID: number
  /** The work setting that it comes from. */
  fromSetting: number
  /** The unit's ID. */
  initID: number
  condition: string
  checklist?: WireChecklist | null
  clResponses?: WireResponse[]
  /** The labels that the work setting offers. */
  workSettingLabels: { labelID: number; settingID: number }[]
  workLabels: WorkLabelRecord[]
  /** The reservation that it stems from. */
  fromUnitStatus?: ReservationRecord
}

export interface WorkStatusChangeRecord {
  newStatus: WorkStatus | 'abort'
  createTime: number
  /** Who made the change. */
  userID: number
  /** The reason given with a rework. */
  result?: string
  // The rest comes with the changes of a whole day only.
  /** The work, where the server names it; else 0. */
  itemID: number
  assignedUserID: number
  unitID: number
  unitName?: string
  routineType?: string
  flags?: string[]
}

export interface PpmTaskRecord {
  ID: number
  name: string
  /** "guestRooms", "commonAreas" or "assets". */
  taskFor?: string
  superSettingGroupID: number
  /** Groups have `meta`. */
  recipients: { ID: number; name: string; meta?: object }[]
}

/** The work of one routine on one unit on one day. A missing ID or time is 0. */
export interface WorkGroupRecord {
  ID: number
  /** Of preventive maintenance too. */
  itemType: 'qvWorkGroup'
  zubID: number
  /** What it belongs to. With the zub it says by which set-up it goes. */
  basicSettingsType: BasicSettingsType
  /** The assigned member. */
  userID: number
  routineID: number
  routineType: string
  workStatus: WorkStatus
  workStatusText?: string
  workTypeText?: string
  /** "DD.MM.YYYY". */
  date: string
  day: number
  flags?: string[]
  /** Seconds until it may be completed. */
  timeRemaining: number
  unitID: number
  workUnit: WorkUnitRecord
  conditions: string[]
  works: WorkEntryRecord[]
  reservations: ReservationRecord[]
  previousWorkID: number
  previousWork?: WorkGroupRecord
  followUpWork?: WorkGroupRecord
  /** The work that a pass-on moves, when it is another one. */
  reassignToID: number
  checklistMeta?: Partial<Record<'questCount' | 'skipped' | 'problem' | 'done', WireNumber>>
  credits: number
  /** Oldest first. */
  statusChanges: WorkStatusChangeRecord[]
  createTime: number
  timeFirstStart: number
  timeLastFinish: number
  commentCount: number
  commentPool?: WireCommentPool | null
  previousReadTime: number
  attachementPoolID: number
  /** Files, and hidden references to the entries that were created from the work. */
  attachements?: AttachmentRecord[]
  /** Preventive maintenance only. */
  tasks: PpmTaskRecord[]
  primaryTaskID: number
}
