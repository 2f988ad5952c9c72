import type { IntentInfos } from '@/shell/intents/quivoraIntent'
import { isTaskFamily, type TemplateKind } from '../kinds'
import type { OriginalPostID, ProposedBy, TemplateOptions, TemplateRecord } from '../templateRecord'

/** What a form tells about itself when its draft is saved. */
export interface DraftFacts {
  /** The item that the form edits, and the template that it was made from, if any. */
  editedItem?: OriginalPostID | null
  editedItemTemplateID?: number | null
  /** The model of a task or event form, whose schedule fields the draft keeps. */
  tmObject?: object
  /** For times that nobody has chosen: they are proposed anew when the draft is continued. */
  proposedBy?: ProposedBy
  /** For `whenSaved`, if another screen has asked for the new item. */
  asked?: IntentInfos
}

const REPEAT_FIELDS = [
  'useRepeats',
  'repeatEnd',
  'repeatType',
  'repeatRate',
  'repeatdays',
  'monthType',
  'dayInMonth',
  'repeatNumber',
  'dayInWeekMonth',
]
const TASK_FIELDS = ['deadline', ...REPEAT_FIELDS, 'includeInAnalytics']
const EVENT_FIELDS = [
  'startTime',
  'endTime',
  'allDay',
  ...REPEAT_FIELDS,
  'calendarID',
  'participation',
  'recipientEdit',
  'remindRecipients',
  'remindCreater',
  'remindSubscriber',
]

function scheduleOf(kind: TemplateKind, tmObject?: object): TemplateOptions {
  if (!tmObject || !(isTaskFamily(kind) || kind === 'calendar')) return {}
  const model: Record<string, unknown> = { ...tmObject }
  const pick = (names: string[]) =>
    Object.fromEntries(
      names
        .filter((name) => Boolean(model[name]) || model[name] === false)
        .map((name) => [name, model[name]]),
    )

  if (kind === 'calendar') return { isDraft: true, tmFields: pick(EVENT_FIELDS) }
  const { deadlineOption } = model
  if (typeof deadlineOption === 'string' && deadlineOption) {
    return { isDraft: true, deadlineOption, tmFields: pick(TASK_FIELDS) }
  }
  return { isDraft: true }
}

/** Ties a draft to where it came from, and adds the schedule that its hidden item cannot hold. */
export function describeDraft(
  kind: TemplateKind,
  { editedItem, editedItemTemplateID, tmObject, proposedBy, asked }: DraftFacts,
  template: TemplateRecord | null,
): { categoryID: number; options: TemplateOptions } {
  const schedule = scheduleOf(kind, tmObject)
  if (editedItem) {
    const originalTemplateID = editedItemTemplateID ? editedItemTemplateID : undefined
    const editMode = tmObject && 'editMode' in tmObject ? tmObject.editMode : undefined
    const options = { ...schedule, originalPostID: editedItem, originalTemplateID, isEdit: true, editMode }
    return { categoryID: 0, options }
  }
  const options = { ...schedule, ...(proposedBy && { proposedBy }), ...(asked && { asked }) }
  if (!template) return { categoryID: 0, options }
  return {
    categoryID: template.transfer ? 0 : template.categoryID,
    options: { ...options, originalTemplateID: template.ID, originalCategoryID: template.categoryID },
  }
}
