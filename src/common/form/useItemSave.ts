import { appHistory } from '@/core/navigation/appHistory'
import { routeParams } from '@/core/navigation/routeParams'
import { within } from '@/lib/within'
import type { IntentRecord } from '@/shell/intents/quivoraIntent'
import { announceSave } from '@/shell/items/itemEvents'
import type { ItemRef } from '@/shell/items/itemRef'
import { openActivity } from '@/shell/items/openActivity'
import { useOpenForm } from '@/ui/fields/openForms'
import type { AttachmentRecord } from '../attachments/attachmentRecord'
import type { DraftContent, DraftRequest } from '../templates/form/useDraftSaving'
import type { FormTemplates } from '../templates/form/useFormTemplates'
import { toDraftItem } from '../templates/templateRecord'
import { whenSaved } from '../unsent/whenSaved'
import { missingFiles } from '../uploads/uploadFailure'
import { watchChanges } from './formInput'
import type { ItemRecord } from './formRecord'
import { toItemKey, type ItemKey } from './itemKey'
import { rememberDoubt } from './rememberDoubt'
import type { ReadNewest } from './sendOnce'
import type { FormCheck } from './useFormErrors'
import { useFormSubmit } from './useFormSubmit'

/** What every save sends besides the form's own fields. */
export interface SaveExtras {
  /** Attaches the files. */
  ticket: string | null | undefined
  templateID: number | undefined
  /** The answer to an earlier try was lost, and it may have changed the item. */
  isInDoubt?: boolean
}

export interface SavedItem {
  /** For whoever has asked for the item. */
  answer: object
  /** As the server has it now, and what opens it. An answer may name no item: it is saved all the same. */
  saved?: { record: object; ref: ItemRef }
}

/** Saves the form, unchecked, as the hidden item of its draft. `isOfItem` marks the first draft of an edit. */
export type SaveDraft = (
  hiddenItemID: number | undefined,
  extras: SaveExtras & { isOfItem: boolean },
) => Promise<DraftContent>

export interface ItemSaveOptions {
  record: ItemRecord
  /** From `useFormErrors`. */
  check: FormCheck
  /** The item that the address names; for the draft of an edit, its hidden item. Nothing for a new one. */
  edit: ItemKey | undefined
  /** The screen that has asked for the item. */
  intent?: IntentRecord
  templates: FormTemplates
  attachOrigin: () => Promise<unknown>
  /** Where the kind's items are listed. */
  listPath: () => string
  /** Where a try without an answer may have left a new item. */
  newest: () => ReadNewest<SavedItem>
  /** The same of an edit that makes something new. Any other can be sent again. */
  newestOfEdit?: (item: ItemKey) => ReadNewest<SavedItem> | undefined
  /** Takes over what others have changed in the item since it was read. */
  catchUp: (item: ItemKey) => Promise<void>
  /** Changes the item, or makes a new one. */
  save: (item: ItemKey | undefined, extras: SaveExtras) => Promise<SavedItem>
  saveDraft: SaveDraft
  /** Reads which files a saved item has. */
  storedFiles: (item: ItemKey) => Promise<readonly AttachmentRecord[]>
}

/** An item without a reference to what it comes from is better than none. */
const LONGEST_LINKING_MS = 2000
/** What others save during a longer preparation is taken over, too. */
const LONG_PREPARATION_MS = 1000
/** The member waits for it on their way out. */
const LONGEST_LOOK_MS = 3000

/** Saves the form, as the item itself or as a draft. */
export function useItemSave(options: ItemSaveOptions) {
  const { record, check, edit, intent, templates, attachOrigin, listPath } = options
  const open = useOpenForm()
  if (intent?.infos.askedBy) rememberDoubt(open, intent.infos.askedBy)
  // The draft of an edit changes the item that it was made from, unless that has changed since.
  const original = templates.originalPostID ? toItemKey(templates.originalPostID) : edit
  const target = templates.draftMergeConflict ? undefined : original

  const { submit, isSaving } = useFormSubmit({
    isValid: check.isValid,
    uploads: record.uploadApi,
    storedFiles: ({ saved }) => saved && options.storedFiles(toItemKey(saved.ref)),
    templates,
    input: record.input,
    // The versions of an edited article are one item.
    keyOf: ({ saved }: SavedItem) =>
      saved && !target ? [listPath(), saved.ref.taskID ?? saved.ref.ID].join() : undefined,
    catchUp: () => target && options.catchUp(target),
    newest: () => (target ? options.newestOfEdit?.(target) : options.newest()),
    async send(arrived) {
      if (!arrived) await within(LONGEST_LINKING_MS, attachOrigin())
      const start = Date.now()
      let ticket = await record.prepareFiles(false)
      if (target && !arrived && Date.now() - start > LONG_PREPARATION_MS) {
        const hasChanged = watchChanges(record.input.contents)
        await options.catchUp(target)
        // The checklist is stored by then, without what others have made of it.
        if (hasChanged()) ticket = await record.prepareFiles(false)
      }
      const ref = arrived?.saved.saved?.ref
      const item = ref ? toItemKey(ref) : target
      return options.save(item, { ticket, templateID: templates.templateID.value, isInDoubt: open.isInDoubt })
    },
    onFailure: check.tellFailure,
    excerpt: () => record.form.title ?? record.form.headline ?? '',
    reasonOf: check.reasonOf,
    onSaved({ answer, saved }) {
      intent?.resolve(answer)
      whenSaved.carryOut(intent?.infos ?? templates.asked, answer)
      if (saved) announceSave(saved.record, { isNew: !target })
    },
    leave({ saved }) {
      // The saved item takes the form's place, and after an edit also that of the item as it was.
      const leaving = original ? 2 : 1
      if (intent?.infos.preventOpening)
        return appHistory.leaveTo(appHistory.get(-1 - leaving) ?? '/home', leaving)
      if (!saved) return appHistory.leaveTo(listPath(), leaving)
      const item = { ...saved.ref, sort: routeParams.get('sort') }
      return openActivity(item, { keepListPosition: true, leaving })
    },
  })

  /** A server saves a draft also when the ticket of its files has expired, and then without them. */
  async function lacksFiles({ item }: DraftContent): Promise<boolean> {
    const { visible: files, removed } = record.uploadApi
    if (!files.length) return false
    const reading = options.storedFiles({ ID: toDraftItem(item).ID })
    const stored = await within(LONGEST_LOOK_MS, reading).catch(() => undefined)
    return stored !== undefined && missingFiles(files, stored, removed).length > 0
  }

  async function saveDraft({ isPeriodicSave, hiddenItemID, ticket }: DraftRequest) {
    const isOfItem = edit !== undefined && !(templates.template.value && templates.lastSavedDraft.value)
    const extras = { templateID: templates.templateID.value, isOfItem }
    try {
      const content = await options.saveDraft(hiddenItemID, { ...extras, ticket })
      if (isPeriodicSave || !(await lacksFiles(content))) return content
      // A new ticket attaches all files again, so they need an item without them.
      const renewed = await record.uploadApi.renewTicket()
      return await options.saveDraft(undefined, { ...extras, ticket: renewed })
    } catch (failure) {
      if (!isPeriodicSave) check.tellFailure(failure)
      return false
    }
  }

  return { submit, isSaving, saveDraft }
}
