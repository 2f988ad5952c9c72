/*
 * Saves a task form in two ways: quietly as the hidden item of a draft, or as the real item that
 * then replaces the form on screen. `draftSaver` sends the fields unchecked and turns a failure
 * into `false`. `useTaskSave` gives `useFormSubmit` the steps of a real save: check, send, then
 * either tell the failure or announce the item and leave. A title that the server refuses comes
 * back as an error of the form.
 */
import { computed, shallowRef } from 'vue'
import { openSaved } from '@/common/form/openSaved'
import { useFormSubmit } from '@/common/form/useFormSubmit'
import type { DraftHost } from '@/common/templates/form/useDraftSaving'
import type { FormTemplates } from '@/common/templates/form/useFormTemplates'
import { t } from '@/i18n/lang'
import { toNumber } from '@/lib/wire'
import type { IntentRecord } from '@/shell/intents/quivoraIntent'
import { announceSave } from '@/shell/items/itemEvents'
import { kindWordOf } from '../../item/kinds'
import { keyOf } from '../../item/taskRecord'
import { fulfil } from '../intents/honourIntent'
import { validate, type FormErrors } from '../model/validate'
import type { FormAttachments } from '../state/formAttachments'
import type { FormState } from '../state/formState'
import type { PreparedForm } from './buildRequest'
import { isHeadlineTooLong, showSaveFailure } from './saveFailure'
import { store, type SaveAnswer } from './store'

/** Saves the form, unchecked, as the hidden item of its draft. */
export function draftSaver({ form }: FormState): DraftHost['submitForTemplate'] {
  return async ({ isPeriodicSave, hiddenItemID: taskID, ticket }) => {
    try {
      // With a hidden item already there, that one is changed; without one, `editMode` is `false`
      // and the answer brings the new item.
      const hiddenItem = { taskID, dayID: 0, editMode: taskID ? 'onlyMe' : false } as const
      const { event } = await store(
        { ...form, ...hiddenItem, ticket, isTemplate: true, isDraft: true },
        form.type,
      )
      return {
        item: event,
        options: { remindRecipients: form.remindRecipients, remindCreater: form.remindCreater },
      }
    } catch (failure) {
      // A failure ends as `false` instead of a rejection. The periodic save runs unasked, so it
      // does not interrupt the member.
      if (!isPeriodicSave) showSaveFailure(failure, form.type)
      return false
    }
  }
}

interface Surroundings {
  attachments: FormAttachments
  templates: FormTemplates
  intent?: IntentRecord
  /** Resolves once the form holds the asset and the origin that it was opened for. A quick save must not lose them. */
  whenLinked: () => Promise<unknown>
  dataTypeID: () => number | undefined
  /** Leads the member to what has to be mended. */
  onInvalid: (errors: FormErrors) => void
}

/** Checks and saves the item, and opens it in the form's place. */
export function useTaskSave(state: FormState, { attachments, templates, intent, ...host }: Surroundings) {
  const { form, kind, params, demands } = state
  // Until the first attempt to save, `validate` is not consulted, so an untouched form shows no
  // errors.
  const formchecked = shallowRef(false)
  // Holds the refused text itself, not a flag: the error goes as soon as the title differs, and
  // returns if the same text is typed again.
  const refusedHeadline = shallowRef<string>()

  const errors = computed((): FormErrors => ({
    ...(formchecked.value && validate(form, demands.value)),
    ...(refusedHeadline.value === form.headline && { headline: t('The title is too long.', 'tasks') }),
  }))

  function isValid(): boolean {
    formchecked.value = true
    // The old refusal must be cleared before `errors` is read, or the same title could never be
    // sent again.
    refusedHeadline.value = undefined
    const isComplete = attachments.checkChecklist() && !Object.keys(errors.value).length
    if (!isComplete) host.onInvalid(errors.value)
    return isComplete
  }

  /** The draft of an edit changes the item that it was made from, unless that has changed since. */
  function target(): Partial<PreparedForm> {
    // Without an original to go back to, the IDs of the form itself stand.
    const original = templates.originalPostID
    if (typeof original !== 'object') return {}
    if (templates.draftMergeConflict) return { editMode: false }
    return { taskID: toNumber(original.taskID), dayID: toNumber(original.dayID) }
  }

  async function send(): Promise<SaveAnswer> {
    // Taken before the first wait, so that a title changed while the save is running is not marked
    // for the refusal of the earlier one.
    const { headline } = form
    try {
      await host.whenLinked()
      // The request carries this ticket, so the files have to be ready before `store` is called.
      const ticket = await attachments.prepare(false)
      const extras = { ticket, templateID: templates.templateID.value, dataTypeID: host.dataTypeID() }
      // `target()` is spread last, because its IDs have to win over those of the form, which for a
      // continued draft may name the hidden item.
      return await store({ ...form, ...extras, ...target() }, form.type, kind.value.tool)
    } catch (failure) {
      if (isHeadlineTooLong(failure)) refusedHeadline.value = headline
      // Thrown on, so that the submit still counts as failed.
      throw failure
    }
  }

  function tellFailure(failure: unknown): void {
    showSaveFailure(failure, form.type, { marksHeadline: true })
    // By now `send` has noted the refused title, so `errors` already contains it.
    if (isHeadlineTooLong(failure)) host.onInvalid(errors.value)
  }

  function announce(answer: SaveAnswer): void {
    if (intent) fulfil(intent, answer)
    announceSave(answer.event, { isNew: !params.edit })
  }

  function leave({ event }: SaveAnswer): Promise<void> {
    const fromCreate = params.edit ? 'edit' : 'create'
    const item = { ...keyOf(event), itemType: kindWordOf(event), sort: params.sort, fromCreate } as const
    return openSaved(item, { isNew: !params.edit, intent })
  }

  const saving = useFormSubmit({
    isValid,
    uploads: attachments.uploadApi,
    templates,
    send,
    onFailure: tellFailure,
    onSaved: announce,
    leave,
  })
  return { errors, formchecked, ...saving }
}
