import { computed, shallowRef, toValue, watch, type MaybeRefOrGetter } from 'vue'
import { WordedFailure } from '@/core/errors/WordedFailure'
import { dequeueFiles } from '@/core/files/cameraQueue'
import { isFinalRefusal } from '@/core/http/refusals'
import { useLoadOnce } from '@/core/http/useLoad'
import { router } from '@/core/navigation/router'
import { zubs } from '@/core/zubs/zubs'
import type { IntentRecord } from '@/shell/intents/quivoraIntent'
import { useOpenForm } from '@/ui/fields/openForms'
import type { DraftFacts } from '../../templates/form/draftRecord'
import { useFormTemplates, type TemplateChoice } from '../../templates/form/useFormTemplates'
import type { TemplateKind } from '../../templates/kinds'
import type { TemplateRecord } from '../../templates/templateRecord'
import { whenSaved } from '../../unsent/whenSaved'
import { createOriginLink } from '../../uploads/origin'
import { useSharedFiles } from '../../uploads/sources/intentHandler'
import type { LeftItem } from '../kept/leftForms'
import { usePostWriteLock } from './postWriteLock'
import { toItemKey, toOriginal, type ItemKey } from './itemKey'
import { saveAsDraft, type DraftOptions } from './saveAsDraft'
import { createStoredItem, type StoredItemOptions } from './storedItem'

export interface ItemFormOptions<Answer, Detail> extends DraftOptions, StoredItemOptions<Detail> {
  /** The item that the address names; for the draft of an edit, its hidden item. Nothing for a new one. */
  edit: ItemKey | undefined
  /** The screen that has asked for the item. */
  intent?: IntentRecord
  /** What the new item comes from, if that is not what the intent names. */
  origin?: () => object | undefined
  /** Nothing for a kind without templates and drafts. */
  kind: MaybeRefOrGetter<TemplateKind | undefined>
  /** Where the kind's items are listed. */
  listPath: () => string
  /** False if the address names nothing that there is a form for. The member is then led to the list. */
  canStart?: boolean

  /** Reads what the form needs to be shown. A new item can otherwise be written at once. */
  prepare?: { load: () => Promise<unknown>; isReady?: () => boolean }
  /** What a draft's record keeps of the form, if that is not what its fields say. */
  draftModel?: () => object
  /** Presets a new item. */
  preset?: () => unknown
  /** Which template fills a new item. Asked once it is preset. */
  templateChoice?: () => TemplateChoice
  toDetail: (answer: Answer, source: TemplateRecord) => Detail
}

/** As `useItemSave` sends it. */
export type ItemForm = ReturnType<typeof useItemForm>

/**
 * The form of an item: filled from the address, a template, a draft or the item that is edited, guarded while the member
 * has something to lose, and locked against a second editor.
 */
export function useItemForm<Answer, Detail>(options: ItemFormOptions<Answer, Detail>) {
  const { record, check, edit, intent, prepare, listPath, storedFiles } = options
  const { form, input, uploadApi, left } = record
  const canStart = options.canStart ?? (edit !== undefined || form.zubID in zubs.get())
  const isFilled = shallowRef(false)
  input.awaits(new Promise((resolve) => watch(isFilled, resolve, { once: true })))
  const attachOrigin = createOriginLink(options.origin ?? (() => intent?.infos.subject), uploadApi)
  const item = createStoredItem(options, attachOrigin)
  const { edited, facts, isClosed, contentOf, catchUp } = item

  const templates = useFormTemplates<Answer>({
    kind: () => (edit && !edited.value ? undefined : toValue(options.kind)),
    input,
    uploads: uploadApi,
    loader: async (answer, source, isChosen) =>
      (await contentOf(options.toDetail(answer, source), source, isChosen)).put,
    prepareFiles: () => record.prepareFiles(true),
    submitForTemplate: (request) => saveAsDraft(options, request),
    draftFacts: (): DraftFacts => ({
      tmObject: options.draftModel?.() ?? form,
      proposedBy: form.proposedBy,
      editedItem: original && toOriginal(original),
      editedItemTemplateID: templates.templateID.value ?? facts.value?.templateID,
      asked: templates.asked ?? whenSaved.factsIn(intent?.infos),
    }),
    left,
    hasEntries: () => !isClosed() && input.hasEntries(),
    isBusy: () => !isFilled.value || isClosed(),
  })
  const { lastSavedDraft, isEditingDraft, isDraftEdit } = templates
  // The draft of an edit changes the item that it was made from, unless that has changed since.
  const original = templates.originalPostID ? toItemKey(templates.originalPostID) : edit
  const target = templates.draftMergeConflict ? undefined : original

  useOpenForm({
    keep: (): LeftItem => ({
      draft: lastSavedDraft.value,
      draftMergeConflict: templates.draftMergeConflict,
      template: templates.template.value,
      awaited: templates.awaited.value,
      isFilled: isFilled.value,
      eventID: item.eventID(),
    }),
  })

  /**
   * Reads the item, and gives what fills the form with it. That returns the stored fields, which others may
   * have changed since the form was left.
   */
  async function readStored(key: ItemKey): Promise<() => object> {
    const reading = (isDraftEdit ? options.read(key) : item.readItem(key)).catch((failure: unknown) => {
      if (!filling && (failure instanceof WordedFailure || isFinalRefusal(failure))) record.refuse('gone')
      throw failure
    })
    // The draft of an edit fills the form, but it is the edited item that the save changes.
    const replacing = isDraftEdit ? item.readOriginal(target) : undefined
    const [detail, replaced] = await Promise.all([reading, replacing, prepare?.load()])
    const { fields, put } = await contentOf(detail, isDraftEdit ? lastSavedDraft.value : undefined)
    return () => {
      if (!left?.live) input.fill(put)
      if (!left?.live && replaced) input.compareWith(replaced)
      edited.value = detail
      return replaced ?? fields
    }
  }

  /** The same for a new item. */
  async function readNew(): Promise<() => Promise<object>> {
    await Promise.all([templates.readDraft(), prepare?.load()])
    return async () => {
      if (!isEditingDraft && left?.isFilled) return {}
      await options.preset?.()
      if (isEditingDraft || !left?.awaited)
        await templates.initTemplates(form.zubID, options.templateChoice?.())
      return {}
    }
  }

  async function fill(put: () => object | Promise<object>): Promise<void> {
    const saved = await put()
    if (isClosed()) record.refuse()
    else record.resume(saved)
    if (left?.awaited) await templates.switchTemplate(left.awaited, false)
    void attachOrigin()
    isFilled.value = true
  }

  let filling: Promise<void> | undefined
  /**
   * On a slow line the member may have asked again. The first answer fills the form, and no later one changes
   * it.
   */
  async function readAndFill(): Promise<void> {
    const put = await (edit ? readStored(edit) : readNew())
    filling ??= fill(put).catch((failure: unknown) => {
      filling = undefined
      throw failure
    })
    return filling
  }

  // The newest first. Whatever fills the form takes them over.
  if (canStart && !edit) for (const photo of dequeueFiles().reverse()) uploadApi.attach(photo)
  const start = useLoadOnce(async () => {
    if (canStart) return readAndFill()
    await router.replace(listPath())
    isFilled.value = true
  })
  useSharedFiles(() => (isFilled.value ? uploadApi : undefined))
  usePostWriteLock(() => !isClosed() && facts.value)

  const frame = {
    start,
    /** False while there is nothing to write in yet. */
    isShown: computed(() => {
      const waits = edit ?? (isEditingDraft || prepare?.isReady?.() === false)
      return canStart && (isFilled.value || !waits)
    }),
    templates,
    /** For a new item whose kind has templates. */
    templateKind: computed(() => (edit ? undefined : toValue(options.kind))),
    zubID: computed(() => form.zubID),
  }
  return {
    record,
    check,
    original,
    target,
    edited,
    isClosed,
    intent,
    listPath,
    storedFiles,
    frame,
    attachOrigin,
    catchUp,
  }
}
