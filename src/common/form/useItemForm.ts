import { computed, shallowRef, toValue, watch, type MaybeRefOrGetter } from 'vue'
import { dequeueFiles } from '@/core/files/cameraQueue'
import { useLoadOnce } from '@/core/http/useLoad'
import { WordedFailure } from '@/core/errors/WordedFailure'
import { isFinalRefusal } from '@/core/http/refusals'
import { router } from '@/core/navigation/router'
import { zubs } from '@/core/zubs/zubs'
import { usePostWriteLock, type LockTarget } from '@/shell/form/postWriteLock'
import { useScreen } from '@/shell/screen/useScreen'
import { useOpenForm } from '@/ui/fields/openForms'
import type { DraftContent } from '../templates/form/useDraftSaving'
import { useFormTemplates, type TemplateChoice } from '../templates/form/useFormTemplates'
import type { TemplateKind } from '../templates/kinds'
import type { TemplateRecord } from '../templates/templateRecord'
import { draftsInTime } from '../templates/templatesApi'
import { whenSaved } from '../unsent/whenSaved'
import { createOriginLink } from '../uploads/origin'
import { useSharedFiles } from '../uploads/sources/intentHandler'
import { toOriginal, type ItemKey } from './itemKey'
import { readAgain } from '../item/readAgain'
import type { LeftItem } from './leftForms'
import { readOccurrence, type Occurrence, type OccurrenceReader } from './readOccurrence'
import { useItemSave, type ItemSaveOptions } from './useItemSave'

export interface ItemFormOptions<Answer, Detail>
  extends Omit<ItemSaveOptions, 'templates' | 'attachOrigin' | 'catchUp'>, OccurrenceReader<Detail> {
  /** What the new item comes from, if that is not what the intent names. */
  origin?: () => object | undefined
  /** Nothing for a kind without templates and drafts. */
  kind: MaybeRefOrGetter<TemplateKind | undefined>
  title: () => string
  /** Of the button that saves. By default that of the header. */
  saveText?: () => string | undefined
  /** False if the address names nothing that there is a form for. The member is then led to the list. */
  canStart?: boolean

  /** Reads what the form needs to be shown. A new item can otherwise be written at once. */
  prepare?: { load: () => Promise<unknown>; isReady?: () => boolean }
  /** Presets a new item. */
  preset?: () => unknown
  /** Which template fills a new item. Asked once it is preset. */
  templateChoice?: () => TemplateChoice
  toDetail: (answer: Answer, source: TemplateRecord) => Detail
  /**
   * What a stored item says, by the form's fields. `source` is the template or the draft whose hidden item it is, and `isChosen`
   * says that the member has just chosen that.
   */
  fieldsOf: (detail: Detail, source?: TemplateRecord, isChosen?: boolean) => object | Promise<object>
  /** Takes over what it has beside them, such as files. */
  adopt: (detail: Detail, source?: TemplateRecord) => void
  /** Takes over what others have made of that since. */
  catchUpBeside?: (detail: Detail) => unknown
  /** What the edit lock needs, which occurrence it is, and the template that the item was made from. */
  about: (detail: Detail) => LockTarget & Occurrence & { templateID?: number | null }
  /** The item may be read, but not be changed now. */
  isClosed?: (detail: Detail) => boolean
}

/** What `FormScreen` shows around the fields. */
export type FormFrame = ReturnType<typeof useItemForm>['frame']

/**
 * The form of an item: filled from the address, a template, a draft or the item that is edited, guarded while the member
 * has something to lose, locked against a second editor, saved, and followed by the saved item.
 */
export function useItemForm<Answer, Detail>(options: ItemFormOptions<Answer, Detail>) {
  const { record, edit, intent, prepare } = options
  const { form, input, uploadApi } = record
  const canStart = options.canStart ?? (edit !== undefined || form.zubID in zubs.get())
  const edited = shallowRef<Detail>()
  const attachOrigin = createOriginLink(options.origin ?? (() => intent?.infos.subject), uploadApi)
  const facts = computed(() => edited.value && options.about(edited.value))
  const isClosed = () => edited.value !== undefined && (options.isClosed?.(edited.value) ?? false)

  const templates = useFormTemplates<Answer>({
    kind: () => (edit && !edited.value ? undefined : toValue(options.kind)),
    input,
    loader: async (answer, source, isChosen) =>
      (await readContent(options.toDetail(answer, source), source, isChosen)).put,
    prepareFiles: () => record.prepareFiles(true),
    submitForTemplate: (request): Promise<DraftContent | false> => saving.saveDraft(request),
    draftFacts: () => ({
      tmObject: form,
      editedItem: edit && toOriginal(edit),
      editedItemTemplateID: facts.value?.templateID,
      asked: whenSaved.factsIn(intent?.infos),
    }),
    triedItemID: record.left?.triedItemID,
    uploads: uploadApi,
    hasEntries: () => !isClosed() && input.hasEntries(),
    isBusy: (): boolean => !isFilled.value || isClosed() || saving.isSaving.value,
  })

  /** What a stored item says, and what puts that into the form. */
  async function readContent(detail: Detail, source?: TemplateRecord, isChosen?: boolean) {
    const fields = await options.fieldsOf(detail, source, isChosen)
    function put(): void {
      Object.assign(form, fields)
      options.adopt(detail, source)
      void attachOrigin()
    }
    return { fields, put }
  }

  const { template, lastSavedDraft, isEditingDraft, isDraftEdit } = templates
  const open = useOpenForm()
  const { keep } = open
  open.keep = (): LeftItem => ({
    ...keep?.(),
    draft: lastSavedDraft.value,
    triedItemID: templates.triedItem(),
    template: template.value,
    awaited: templates.awaited.value,
    isFilled: isFilled.value,
    eventID: facts.value?.eventID,
  })
  const { left } = record
  template.value ??= left?.template ?? null
  lastSavedDraft.value ??= left?.draft

  /** Whether another phone has gone on with the draft that was left here. It may have been opened from an old list. */
  async function isDraftOfOthers(): Promise<boolean> {
    const [mine, opened] = [left?.draft, lastSavedDraft.value]
    if (!isEditingDraft || !mine) return false
    const present = (await draftsInTime())?.find(({ ID }) => ID === mine.ID) ?? opened
    return (present?.createTime ?? 0) > mine.createTime
  }

  /** Gives what others may have changed since the form was left. What was left of a draft is whole. */
  async function fillFrom(key: ItemKey): Promise<object> {
    const reading = readOccurrence(options, key, left?.eventID).catch((failure: unknown) => {
      if (failure instanceof WordedFailure || isFinalRefusal(failure)) record.refuse(true)
      throw failure
    })
    const [detail] = await Promise.all([reading, prepare?.load()])
    // The address may leave the day to the server, or be older than the item's present one.
    key.dayID = options.about(detail).dayID
    const draft = isDraftEdit ? lastSavedDraft.value : undefined
    const { fields, put } = await readContent(detail, draft)
    if (!left?.live) input.fill(put)
    edited.value = detail
    return draft ? {} : fields
  }

  async function fillAnew(): Promise<void> {
    await prepare?.load()
    if (!isEditingDraft && left?.isFilled) return
    await options.preset?.()
    if (isEditingDraft || !left?.awaited)
      await templates.initTemplates(form.zubID, options.templateChoice?.())
  }

  async function fill(): Promise<void> {
    const [saved, isOutdated] = await Promise.all([edit ? fillFrom(edit) : fillAnew(), isDraftOfOthers()])
    if (isOutdated || isClosed()) record.refuse()
    else record.resume(saved ?? {})
    if (left?.awaited) await templates.switchTemplate(left.awaited, false)
    void attachOrigin()
  }

  // The newest first. Whatever fills the form takes them over.
  if (canStart && !edit) for (const photo of dequeueFiles().reverse()) uploadApi.attach(photo)
  const start = useLoadOnce(async () => {
    if (!canStart) await router.replace(options.listPath())
    else await fill()
    return true
  })
  const isFilled = computed(() => start.data.value === true)
  input.awaits(new Promise((resolve) => watch(isFilled, resolve, { once: true })))
  useSharedFiles(() => (isFilled.value ? uploadApi : undefined))

  /** Nobody's changes are undone by a form that has been open for long. */
  async function catchUp(item: ItemKey): Promise<void> {
    const { itemID, eventID } = facts.value ?? {}
    const detail = await readAgain(readOccurrence(options, item, itemID === item.ID ? eventID : undefined))
    item.dayID = options.about(detail).dayID
    // What lies behind the draft of an edit is not what fills the form.
    if (!isDraftEdit) input.catchUp(await options.fieldsOf(detail))
    await options.catchUpBeside?.(detail)
  }

  const saving = useItemSave({ ...options, catchUp, templates, attachOrigin })

  usePostWriteLock(() => !isClosed() && facts.value)

  const isShown = computed(() => {
    const waits = edit ?? (isEditingDraft || prepare?.isReady?.() === false)
    return canStart && (isFilled.value || !waits)
  })

  useScreen(() => ({
    title: options.title(),
    subTitle: zubs.getArray().length > 1 ? zubs.getName(form.zubID) : undefined,
    back: true,
    action: isClosed()
      ? undefined
      : {
          title: options.saveText?.(),
          run: saving.submit,
          busy: saving.isSaving.value,
          disabled: !isShown.value,
        },
  }))

  const frame = {
    start,
    /** False while there is nothing to write in yet. */
    isShown,
    templates,
    /** For a new item whose kind has templates. */
    templateKind: computed(() => (edit ? undefined : toValue(options.kind))),
    zubID: computed(() => form.zubID),
  }
  return { frame, edited, submit: saving.submit }
}
