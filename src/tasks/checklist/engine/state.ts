import { reactive } from 'vue'
import type { UploadApi } from '@/common/uploads/uploads'
import { zubs } from '@/core/zubs/zubs'
import { toNumber } from '@/lib/wire'
import type { ChecklistRecipients, ChecklistRecord, ChecklistSubject } from '../records'
import type { WireChecklist, WireResponse } from '../wire'
import { getButtonConfig, mergeButtons, type AddButton, type AddButtonId } from './addButtons'
import { clone } from './clone'
import type { ChecklistError } from './validation'

/** Locks an answer once the zub's time limit has passed. */
export const TIME_LIMIT_FLAG = 'haccpTimeLimit'
const DEFAULT_TIME_LIMIT = 300

export interface ChecklistOptions {
  /** A new checklist of a "WALK" starts with a fixed order. */
  type?: string
  /** The checklist is copied into a new item. */
  cleanCopy?: boolean
  /** Merged into the default add buttons by `id`. */
  buttons?: AddButton[]
  cannotRemoveChecklist?: boolean
  hideKeepResponses?: boolean
}

export interface ChecklistSource {
  apiBase: string
  subject: ChecklistSubject
  checklist?: WireChecklist | null
  responses: readonly WireResponse[]
  recipients: ChecklistRecipients
  options: ChecklistOptions
}

/** The fields of a `ChecklistApi`. Hosts and views read them, and set those that are not read-only. */
export interface ChecklistState {
  readonly apiBase: string
  readonly subject: ChecklistSubject
  readonly options: ChecklistOptions & { buttons: AddButton[] }
  checklist: ChecklistRecord
  recipients: ChecklistRecipients
  readonly readOnlyMode: 'changes' | false
  /** Seconds. */
  readonly responseTimeLimit: number
  responseErrors: string[]
  /** The last scan did not match the next checkpoint. Set by the host that scans. */
  nfcErr: boolean
  /** The place of the owning item, for entries that are created from an answer. */
  defaultLocation: { ID?: number; name?: string } | null
  /** The asset that it is about, for the same. */
  assetID?: number

  /** A saved checklist is being edited. */
  editMode: boolean
  showTitle: boolean
  showChecklistMode: boolean
  hideFixedOrderOption: boolean
  /** The item has no checklist at the moment. */
  noChecklist: boolean
  isWalkSetup: boolean
  hideErrors: boolean
  checklistErrors: ChecklistError[]
  checklistRevalidation: boolean
  /** The uploads of the host's form, for pictures in quest texts. */
  uploadApi?: UploadApi
}

export function createState({ apiBase, subject, checklist: given, recipients, options }: ChecklistSource) {
  const checklist: ChecklistRecord = given
    ? clone(given, options)
    : { quests: [], ...(options.type === 'WALK' && { fixedOrder: true }) }
  const editMode = checklist.ID !== undefined
  if (editMode) checklist.transferResponses = true

  const zub = zubs.get()[subject.zubID ?? 0]
  const offered: AddButtonId[] = ['addHeadline', 'addSubTask']
  if (zub?.products.includes('inspections')) offered.push('addInspection')
  const buttons = mergeButtons(offered.map(getButtonConfig), options.buttons ?? [])

  const state: ChecklistState = {
    apiBase,
    subject,
    options: { cannotRemoveChecklist: false, ...options, buttons },
    checklist,
    recipients,
    readOnlyMode: checklist.flags?.includes(TIME_LIMIT_FLAG) ? 'changes' : false,
    responseTimeLimit: toNumber(zub?.checklistTimeLimit) || DEFAULT_TIME_LIMIT,
    responseErrors: [],
    nfcErr: false,
    defaultLocation: null,
    editMode,
    showTitle: true,
    showChecklistMode: true,
    hideFixedOrderOption: false,
    noChecklist: false,
    isWalkSetup: false,
    hideErrors: false,
    checklistErrors: [],
    checklistRevalidation: false,
  }
  const live: ChecklistState = reactive(state)
  return live
}
