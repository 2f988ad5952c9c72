/*
 * Checks the values of a task form and collects a text for each field at fault. What category and
 * location must hold depends on the item's type, the zub's settings and the tool, while the
 * recipients may be left open if somebody else chooses them. One test for a missing value serves
 * both the check of the whole form and that of a single additional field, so the two agree on what
 * counts as missing.
 */
import { isAfterDay } from '@/core/dates/hotelClock'
import type { ZubRecord } from '@/core/zubs/records'
import type { TmToolRecord } from '@/core/zubs/tmTools'
import { t } from '@/i18n/lang'
import { toFlag } from '@/lib/wire'
import type { GenericFieldRecord } from '../../fields/fieldRecord'
import { hasValue } from '../../fields/fieldValues'
import type { Entry } from './entries'
import { VISIBILITY, type TaskFormRecord } from './formRecord'
import { isTaskKind } from './kindTable'
import { hasMoreThanOneRecipient } from './typeDefaults'

export interface Demands {
  tool?: TmToolRecord
  formSettings?: ZubRecord['taskForm']
  /** Somebody else will choose the recipients. */
  isDispatchedByOthers?: boolean
}

/** What is missing or wrong, in words for the member. */
export type FormErrors = Partial<
  Record<
    | 'headline'
    | 'category'
    | 'location'
    | 'recipientList'
    | 'public'
    | 'taskType'
    | 'deadline'
    | 'repeatEnd'
    | 'publishTime'
    | 'fields'
    | 'newCreater',
    string
  >
>

/** A node of the tree, a node or a typed text, or nothing at all. */
export type EntryNeed = 'node' | 'any' | 'none'

export function entryNeeds(
  type: string,
  { tool, formSettings }: Demands,
): Record<'category' | 'location', EntryNeed> {
  // One flag that is on suffices for "node", which outranks "any". The settings may hold '1' as
  // well as 1, hence `toFlag`.
  const need = (node: unknown[], any: boolean) => (node.some(toFlag) ? 'node' : any ? 'any' : 'none')
  return {
    category: need([formSettings?.categoryRequired, tool?.predefinedCategoryRequired], !isTaskKind(type)),
    location: need(
      [formSettings?.locationRequired, tool?.predefinedLocationRequired],
      toFlag(tool?.locationRequired),
    ),
  }
}

const requiredText = (): string => t('This field is required!', 'tasks')

function entryError([first]: readonly Entry[], need: EntryNeed): string | false {
  if (!first) return need !== 'none' && requiredText()
  // Only the first entry is looked at. A typed text has no ID, so it satisfies "any" but not
  // "node".
  return need === 'node' && !first.ID && t('Please choose an entry from the list.', 'tasks')
}

/** Nobody has been chosen to take over from the creator, who has left. */
export const newCreatorError = (form: TaskFormRecord): string | false =>
  form.selectCreater && form.newCreaterMode === 'select' && !form.newCreater.length && requiredText()

/**
 * A value of false or 0 counts as given, an empty string does not. Hidden fields are exempt, as
 * the member could not fill them in.
 */
const isMissing = (field: GenericFieldRecord) =>
  field.type !== 'hidden' && !field.optional && !hasValue(field)

/**
 * Gives a copy, and clears an earlier error once the field has a value. The presence of the key
 * `linkID` picks the wording, whatever its value is.
 */
export function withFieldError<Field extends GenericFieldRecord>(field: Field): Field {
  if (!isMissing(field)) return { ...field, error: undefined }
  const customText = t('%name is required', 'asset', { '%name': field.label })
  return { ...field, error: 'linkID' in field ? customText : requiredText() }
}

export function validate(form: TaskFormRecord, demands: Demands): FormErrors {
  const needs = entryNeeds(form.type, demands)
  const hasRecipients = form.recipientList.length > 0 || form.public === VISIBILITY.everyone
  const hasDeadline = form.deadlineOption !== 'none'
  const { deadline, useRepeats, repeatEnd, zubID } = form
  // Compares days and not moments: with an end on 30 June, a deadline at 23:30 that day passes and
  // one on 1 July does not. Without an end or a deadline there is nothing to compare.
  const endsEarly =
    hasDeadline && useRepeats && repeatEnd && deadline && isAfterDay(zubID, deadline, repeatEnd)
  // A missing time counts as 0 and so as past, which makes "datetime" without a time an error. The
  // form holds seconds, the clock milliseconds.
  const isPastPublication = form.publishTime === 'datetime' && (form.newCreateTime ?? 0) * 1000 < Date.now()

  // Each check yields its text or something falsy. `satisfies` makes the compiler ask for one
  // entry per key of `FormErrors`.
  const findings = {
    headline: !form.headline.trim() && requiredText(),
    category: entryError(form.category, needs.category),
    location: entryError(form.location, needs.location),
    recipientList:
      !hasRecipients && !demands.isDispatchedByOthers && t('Please choose at least one recipient.', 'tasks'),
    public: form.public === VISIBILITY.unset && t('Please choose who may see this.', 'tasks'),
    taskType:
      form.taskType === 'none' &&
      hasMoreThanOneRecipient(form) &&
      t('Please choose who has to complete this.', 'tasks'),
    deadline: hasDeadline && !form.deadline && requiredText(),
    repeatEnd: endsEarly && t('The repetition must not end before the deadline.', 'tasks'),
    publishTime: isPastPublication && t('Please choose a time in the future.', 'tasks'),
    fields: [...form.additionalFields, ...form.customFields].some(isMissing) && requiredText(),
    newCreater: newCreatorError(form),
  } satisfies Record<keyof FormErrors, unknown>
  // Drops the falsy results, so a form without errors gives an empty object.
  return Object.fromEntries(Object.entries(findings).filter(([, text]) => text))
}
