import { computed, onScopeDispose, shallowRef } from 'vue'
import type { DraftHost } from '@/common/templates/form/useDraftSaving'
import type { FormTemplates } from '@/common/templates/form/useFormTemplates'
import { appHistory } from '@/core/navigation/appHistory'
import { router } from '@/core/navigation/router'
import { t } from '@/i18n/lang'
import { rootBus } from '@/lib/rootBus'
import { toNumber } from '@/lib/wire'
import type { IntentRecord } from '@/shell/intents/quivoraIntent'
import { openActivity } from '@/shell/items/openActivity'
import { kindWordOf } from '../../item/kinds'
import { keyOf, type TaskRecord } from '../../item/taskRecord'
import { fulfil } from '../intents/honourIntent'
import { validate, type FormErrors } from '../model/validate'
import type { FormAttachments } from '../state/formAttachments'
import type { FormState } from '../state/formState'
import type { PreparedForm } from './buildRequest'
import { isHeadlineTooLong, showSaveFailure } from './saveFailure'
import { store, type SaveAnswer } from './store'

declare module '@/lib/rootBus' {
  interface AppEvents {
    itemCreated: [item: TaskRecord]
    updateListing: [item: TaskRecord]
  }
}

/** Saves the form, unchecked, as the hidden item of its draft. */
export function draftSaver(
  { form }: FormState,
  attachments: FormAttachments,
): DraftHost['submitForTemplate'] {
  let lastTicket: string | null | undefined

  return async ({ isPeriodicSave, hiddenItemID }) => {
    try {
      const ticket = await attachments.prepare(true)
      // Another ticket brings the member's files anew, and the hidden item so far would hold them twice.
      const taskID = lastTicket && lastTicket !== ticket ? undefined : hiddenItemID
      const hiddenItem = { taskID, dayID: 0, editMode: taskID ? 'onlyMe' : false } as const
      const { event } = await store(
        { ...form, ...hiddenItem, ticket, isTemplate: true, isDraft: true },
        form.type,
      )
      lastTicket = ticket
      return {
        item: event,
        options: { remindRecipients: form.remindRecipients, remindCreater: form.remindCreater },
      }
    } catch (failure) {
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

/** Checks and saves the item. History, leave guard and draft are given up only once the server has it. */
export function useTaskSave(state: FormState, { attachments, templates, intent, ...host }: Surroundings) {
  const { form, kind, params, demands } = state
  const formchecked = shallowRef(false)
  const isSaving = shallowRef(false)
  const refusedHeadline = shallowRef<string>()
  let saved: TaskRecord | undefined
  let isGone = false
  onScopeDispose(() => (isGone = true))

  const errors = computed((): FormErrors => ({
    ...(formchecked.value && validate(form, demands.value)),
    ...(refusedHeadline.value === form.headline && { headline: t('The title is too long.', 'tasks') }),
  }))

  function isValid(): boolean {
    formchecked.value = true
    refusedHeadline.value = undefined
    return attachments.checkChecklist() && !Object.keys(errors.value).length
  }

  /** The draft of an edit changes the item that it was made from, unless that has changed since. */
  function target(): Partial<PreparedForm> {
    const original = templates.originalPostID
    if (typeof original !== 'object') return {}
    if (templates.draftMergeConflict) return { editMode: false }
    return { taskID: toNumber(original.taskID), dayID: toNumber(original.dayID) }
  }

  const open = (item: TaskRecord, replace = false) =>
    openActivity(
      {
        ...keyOf(item),
        itemType: kindWordOf(item),
        sort: params.sort,
        fromCreate: params.edit ? 'edit' : 'create',
      },
      { keepListPosition: true, replace },
    )

  async function conclude(answer: SaveAnswer): Promise<void> {
    const item = (saved = answer.event)
    void templates.finish()
    if (intent) fulfil(intent, answer)
    if (params.edit) {
      rootBus.emit('itemUpdated', item)
      rootBus.emit('updateListing', item)
      rootBus.emit('draftChange')
    } else rootBus.emit('itemCreated', item)
    if (isGone) return

    // Back from the saved item skips the form, and after an edit the item as it was.
    appHistory.forgetCurrentPage()
    if (params.edit) appHistory.forgetCurrentPage()
    await (intent?.infos.preventOpening ? router.replace(appHistory.get(-1) ?? '/home') : open(item, true))
  }

  async function send(): Promise<SaveAnswer | undefined> {
    const { headline } = form
    try {
      await templates.whenDraftSaved()
      await host.whenLinked()
      const ticket = await attachments.prepare(false)
      const extras = { ticket, templateID: templates.templateID.value, dataTypeID: host.dataTypeID() }
      return await store({ ...form, ...extras, ...target() }, form.type, kind.value.tool)
    } catch (failure) {
      showSaveFailure(failure, form.type, { marksHeadline: true })
      if (!isHeadlineTooLong(failure)) return undefined
      refusedHeadline.value = headline
      host.onInvalid(errors.value)
      return undefined
    }
  }

  async function submit(): Promise<void> {
    const uploadApi = attachments.uploadApi.value
    if (isSaving.value) return
    if (saved) {
      await router.push('/home')
      await open(saved)
    } else if (!isValid()) host.onInvalid(errors.value)
    else if (!uploadApi.isComplete()) await uploadApi.notReadyAlert(submit)
    else {
      isSaving.value = true
      try {
        const answer = await send()
        if (answer) await conclude(answer)
      } finally {
        isSaving.value = false
      }
    }
  }

  return { errors, formchecked, isSaving, submit }
}
