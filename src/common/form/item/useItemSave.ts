import { isFinalRefusal } from '@/core/http/refusals'
import { appHistory } from '@/core/navigation/appHistory'
import { routeParams } from '@/core/navigation/routeParams'
import { nameAmongSeveral } from '@/core/zubs/nameAmongSeveral'
import { within } from '@/lib/within'
import { announceEdit } from '@/shell/items/itemEvents'
import type { ItemRef } from '@/shell/items/itemRef'
import { openActivity } from '@/shell/items/openActivity'
import { useScreen } from '@/shell/screen/useScreen'
import { whenSaved } from '../../unsent/whenSaved'
import { copyOf, saysSame } from '../../sending/written'
import type { NewEntry } from '../../sending/newEntry'
import { useFormSubmit } from '../useFormSubmit'
import { toItemKey, type ItemKey } from './itemKey'
import type { ItemForm } from './useItemForm'

/** What every save sends besides the form's own fields. */
export interface SaveExtras {
  /** Attaches the files. */
  ticket?: string | null
  templateID?: number
  /** The answer to an earlier try was lost, and it may have changed the item. */
  isInDoubt?: boolean
}

export interface SavedItem {
  /** For the screen that has asked for the item. */
  answer: object
  /** As the server has it now, and what opens it. An answer may name no item: it is saved all the same. */
  saved?: { record: object; ref: ItemRef }
}

interface ItemSaveOptions {
  title: () => string
  /** Of the button that saves. By default that of the header. */
  saveText?: () => string | undefined
  /** Changes the item, or makes a new one. */
  save: (item: ItemKey | undefined, extras: SaveExtras) => Promise<SavedItem>
  /** Reads the item as a save would have given it. */
  readSaved: (item: ItemKey) => Promise<SavedItem>
  /** What tells the item from others of its title, such as its place. */
  details?: () => readonly unknown[]
  /** How a new item is found after a lost answer. */
  newest: () => NewEntry<SavedItem>
  /** The same of an edit that makes something new. Any other can be sent again. */
  newestOfEdit?: (item: ItemKey) => NewEntry<SavedItem> | undefined
}

/** An item without a reference to what it comes from is better than none. */
const LONGEST_LINKING_MS = 2000
/** What others save during a longer preparation is taken over, too. */
const LONG_PREPARATION_MS = 1000

/** Saves what the form of an item says, from the tap on the header's button until the saved item is open. */
export function useItemSave(itemForm: ItemForm, options: ItemSaveOptions) {
  const { record, check, original, target, intent, listPath, frame, attachOrigin, catchUp } = itemForm
  const { templates } = frame
  const { details = () => [] } = options

  /** The try before may have arrived, and have taken away the member's own right to edit. The item tells. */
  function answerToFormer(refusal: unknown): Promise<SavedItem> {
    if (!target || !isFinalRefusal(refusal) || !record.input.isStored()) throw refusal
    return options.readSaved(target)
  }

  const { submit, isSaving } = useFormSubmit({
    ...check,
    uploads: record.uploadApi,
    storedFiles: ({ saved }) => saved && itemForm.storedFiles(toItemKey(saved.ref)),
    templates,
    catchUp(arrived) {
      const ref = arrived?.saved.saved?.ref
      const item = target ?? (ref && { ID: toItemKey(ref).ID })
      return item && catchUp(item, target !== undefined)
    },
    newest: () => (target ? options.newestOfEdit?.(target) : options.newest()),
    idOf: ({ saved }: SavedItem) => saved && toItemKey(saved.ref).ID,
    async send(arrived, isInDoubt) {
      if (!arrived) await within(LONGEST_LINKING_MS, attachOrigin())
      const start = Date.now()
      let ticket = await record.prepareFiles(false)
      if (target && !arrived && Date.now() - start > LONG_PREPARATION_MS) {
        const before = copyOf(record.input.contents())
        await catchUp(target, true)
        // The checklist is stored by then, without what others have made of it.
        if (!saysSame(record.input.contents(), before)) ticket = await record.prepareFiles(false)
      }
      const ref = arrived?.saved.saved?.ref
      const extras = { ticket, templateID: templates.templateID.value, isInDoubt }
      const saving = options.save(ref ? toItemKey(ref) : target, extras)
      return isInDoubt ? saving.catch(answerToFormer) : saving
    },
    draftItem: templates.draftItem,
    askedBy: intent?.infos.askedBy,
    excerpt: () => [record.form.title ?? record.form.headline, ...details()].filter(Boolean).join(', '),
    onSaved({ answer, saved }) {
      intent?.resolve(answer)
      whenSaved.carryOut(intent?.infos ?? templates.asked, answer)
      if (saved && target) announceEdit(saved.record)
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

  useScreen(() => ({
    title: options.title(),
    subTitle: nameAmongSeveral(record.form.zubID),
    back: true,
    action: itemForm.isClosed()
      ? undefined
      : {
          title: options.saveText?.(),
          notice: check.notice.value,
          run: submit,
          busy: isSaving.value,
          disabled: !frame.isShown.value,
        },
  }))
  return submit
}
