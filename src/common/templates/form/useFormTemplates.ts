import { computed, onScopeDispose, shallowRef, toValue, type MaybeRefOrGetter } from 'vue'
import { errorHandler } from '@/core/errors/errorHandler'
import { isFinalRefusal } from '@/core/http/refusals'
import type { UserRecord } from '@/core/members/records'
import { userService } from '@/core/members/userService'
import { routeParams } from '@/core/navigation/routeParams'
import { t } from '@/i18n/lang'
import { toFlag, toNumber } from '@/lib/wire'
import { useLossPreventer } from '@/shell/form/lossPreventer'
import { useIntent } from '@/shell/intents/useIntent'
import { getItemURL } from '@/shell/items/itemUrl'
import { toast } from '@/ui/toast/toast'
import type { FormInput } from '../../form/formInput'
import type { UploadApi } from '../../uploads/uploads'
import { defaultTemplateID, type TemplateKind } from '../kinds'
import type { OriginalPostID, TemplateRecord } from '../templateRecord'
import { templates } from '../templates'
import { fetchHiddenItem, getTemplateByID } from '../templatesApi'
import { useDraftSaving, type DraftHost } from './useDraftSaving'

export interface FormTemplatesOptions<Detail> extends DraftHost {
  /** Nothing for a kind without templates and drafts: its form gets only the leave guard. */
  kind: MaybeRefOrGetter<TemplateKind | undefined>
  /**
   * Reads the hidden item of `record`, a template or (`isDraft`) the continued draft, and gives what puts it into the form.
   * `isChosen` marks a template that the member has just chosen.
   */
  loader: (answer: Detail, record: TemplateRecord, isChosen: boolean) => Promise<() => void>
  input: Pick<FormInput, 'awaits' | 'forget' | 'mark' | 'putIn' | 'takeOut'>
  /** The member is asked before a draft leaves out a file that is still on its way, or has failed. */
  uploads?: UploadApi
  /** Whether the member would lose anything that they have entered. */
  hasEntries: () => boolean
}

/** Which template fills a new form: that one, or by default the zub's own. */
export interface TemplateChoice {
  templateID?: number | null
}

function addressOf(kind: TemplateKind, original: OriginalPostID): string {
  if (typeof original !== 'object') return getItemURL({ itemType: kind, itemID: original })
  return getItemURL({ itemType: kind === 'calendar' ? 'calendarEntry' : 'task', ...original })
}

function tellFailure(failure: unknown): void {
  const text = isFinalRefusal(failure) ? t('This template no longer exists.', 'templates') : undefined
  errorHandler.errorMessage(failure, { text })
}

/**
 * Templates, drafts and the leave guard of a create or edit form. The form calls `initTemplates` once it has set
 * itself up as a new item, awaits `whenDraftSaved` before a real save and calls `finish` after it has succeeded.
 */
export function useFormTemplates<Detail>(options: FormTemplatesOptions<Detail>) {
  const { input } = options
  const kind = () => toValue(options.kind)
  const continued = useIntent(routeParams.get('draftIntentID'))?.infos.draft
  let blank = continued && input.mark()
  const isDraftEdit = toFlag(continued?.options.isEdit)
  const originalPostID = continued?.options.originalPostID

  const template = shallowRef(options.left?.template ?? null)
  /** The chosen template, while it loads. */
  const awaited = shallowRef<TemplateRecord | number>()
  const creater = shallowRef<UserRecord[]>([])
  const isLoading = shallowRef(false)
  /** The continued draft is not in the form yet, and a save would overwrite it with an empty one. */
  let isDraftPending = continued !== undefined && !isDraftEdit
  let latest = 0
  onScopeDispose(() => latest++)

  const drafts = useDraftSaving(
    kind,
    { ...options, isBusy: () => isLoading.value || isDraftPending || (options.isBusy?.() ?? false) },
    { continued, template },
  )
  async function saveAndTell(): Promise<boolean> {
    const isSaved = await drafts.saveDraft()
    if (isSaved) toast.success(t('Saved', 'mobileApp'))
    return isSaved
  }
  async function saveWithFiles(): Promise<boolean> {
    const uploadApi = options.uploads
    if (!uploadApi || uploadApi.isComplete()) return saveAndTell()
    let isSaved = false
    await uploadApi.notReadyAlert(async () => (isSaved = await saveAndTell()), t('Save draft', 'home'))
    return isSaved
  }
  useLossPreventer(() => ({
    isDirty: options.hasEntries,
    ...(kind() &&
      !isDraftPending && {
        saveDraft: saveWithFiles,
        discardText: t('Delete draft', 'templates'),
        onDiscard: drafts.deleteCurrentDraft,
      }),
  }))

  // The timer saves an untouched form as well, and such a draft is not worth keeping.
  onScopeDispose(() => {
    if (!continued && !options.hasEntries()) void drafts.finish()
  })

  /**
   * Of overlapping loads the latest wins. A failed one rejects and leaves form and template as they were.
   * `known` is what has been read already.
   */
  async function apply(
    source: TemplateRecord | number,
    adopt: (record: TemplateRecord) => void = () => undefined,
    isChosen = false,
    known?: Detail,
  ): Promise<void> {
    const itemKind = kind()
    if (!itemKind) return
    const attempt = ++latest
    // What the member enters from now on stays.
    const since = isChosen ? input.mark() : undefined
    isLoading.value = true
    try {
      const record = typeof source === 'number' ? await getTemplateByID(source) : source
      const answer = known ?? (await fetchHiddenItem<Detail>(itemKind, record))
      if (attempt !== latest) return
      input.takeOut(since)
      const change = await options.loader(answer, record, isChosen)
      if (attempt !== latest) return
      adopt(record)
      input.putIn(change, since)
    } finally {
      if (attempt === latest) isLoading.value = false
    }
  }

  async function showCreater(record: TemplateRecord): Promise<void> {
    const ID = toNumber(record.options.createrID)
    const member = ID ? await userService.getUser(ID).catch(() => undefined) : undefined
    if (template.value === record) creater.value = member ? [member] : []
  }

  /**
   * Applies a template, given as record or by ID, or tells the member why not. Null forgets the applied one and keeps the
   * form's content.
   */
  async function switchTemplate(source: TemplateRecord | number | null, isChosen = true): Promise<void> {
    if (source === null) return void (template.value = null)
    const adopt = (record: TemplateRecord) => {
      template.value = record
      void showCreater(record)
    }
    // The texts and files of a continued draft are the member's own; those of the template before are not.
    if (blank) {
      input.forget(blank)
      options.uploads?.claim()
    }
    blank = undefined
    awaited.value = source
    const applying = apply(source, adopt, isChosen)
    input.awaits(applying)
    await applying.catch(tellFailure)
    if (awaited.value === source) awaited.value = undefined
  }

  const hiddenDraft = continued && { ...continued, isDraft: true }
  /** What it holds, once that has been read. */
  let drafted: Detail | undefined
  async function initDraft(draft: TemplateRecord): Promise<void> {
    if (isDraftPending) await apply(draft, () => (isDraftPending = false), false, drafted)
    // The draft's template may have been deleted since; the draft is whole without it.
    const templateID = toNumber(draft.options.originalTemplateID)
    if (templateID) template.value ??= await getTemplateByID(templateID).catch(() => null)
  }

  /**
   * Fills a new form from the continued draft, else from the given template, else from the zub's default. Rejects only
   * for the draft: an empty form must not pass for it. Without a template the form is simply blank.
   */
  async function initTemplates(zubID: number, { templateID }: TemplateChoice = {}): Promise<void> {
    const itemKind = kind()
    if (hiddenDraft) return initDraft(hiddenDraft)
    // The member may have chosen a template already.
    if (!itemKind || !zubID || latest || template.value) return
    if (templateID) return switchTemplate(templateID, false)
    const defaultID = defaultTemplateID(itemKind, zubID)
    const applying = defaultID && apply(defaultID)
    if (applying) await applying.catch((error: unknown) => console.warn('No default template', error))
  }

  /** Going back from the picker changes nothing. */
  async function openTemplateSelectModal(zubID: number): Promise<void> {
    const itemKind = kind()
    if (!itemKind) return
    const answer = await templates.openTemplateSelectModal(
      itemKind,
      { cannotCreate: true, lockZub: true },
      zubID,
    )
    if (answer?.template) await switchTemplate(answer.template)
  }

  return {
    ...drafts,
    template,
    awaited,
    /** The one member whom the applied template names as creator. */
    creater,
    isLoading,

    isEditingDraft: continued !== undefined,
    /** The draft belongs to an edit: the form is on the edit route of its hidden item, and loads that itself. */
    isDraftEdit,
    /** The item that the continued draft edits, and that a real save addresses unless `draftMergeConflict`. */
    originalPostID,
    /** For `whenSaved`, if another screen has asked for the continued draft's item. */
    asked: continued?.options.asked,
    originalAddress: computed(() => {
      const itemKind = kind()
      return itemKind && originalPostID ? addressOf(itemKind, originalPostID) : undefined
    }),
    /**
     * The edited item has changed since the draft was made, so the draft is saved as a new item. What was left of the form knows what
     * has changed since, which may have been its own doing.
     */
    draftMergeConflict:
      options.left?.draftMergeConflict ??
      (continued?.draft?.originalLastChange ?? 0) > (continued?.createTime ?? 0),

    /** Reads the continued draft, if there is one, for `initTemplates`. */
    async readDraft(): Promise<void> {
      const itemKind = kind()
      if (itemKind && hiddenDraft) drafted = await fetchHiddenItem<Detail>(itemKind, hiddenDraft)
    },
    initTemplates,
    switchTemplate,
    openTemplateSelectModal,
  }
}

export type FormTemplates = ReturnType<typeof useFormTemplates>
