import { noteFault } from '@/core/errors/uncaughtErrors'
import { within } from '@/lib/within'
import type { AttachmentRecord } from '../../attachments/attachmentRecord'
import type { DraftContent, DraftRequest } from '../../templates/form/useDraftSaving'
import { toDraftItem } from '../../templates/templateRecord'
import { lookForFiles } from '../../uploads/lookForFiles'
import { missingFiles } from '../../uploads/uploadFailure'
import type { FormCheck } from '../useFormErrors'
import type { ItemRecord } from './formRecord'
import type { ItemKey } from './itemKey'

/** Saves the form, unchecked, as the hidden item of its draft. */
export type SaveDraft = (
  hiddenItemID: number | undefined,
  extras: Pick<DraftRequest, 'ticket' | 'templateID' | 'isOfItem'>,
) => Promise<DraftContent>

export interface DraftOptions {
  record: ItemRecord
  /** From `useFormErrors`. */
  check: FormCheck
  saveDraft: SaveDraft
  /** Reads which files a saved item has. */
  storedFiles: (item: ItemKey) => Promise<readonly AttachmentRecord[]>
}

/** The member waits for it on their way out. */
const LONGEST_LOOK_MS = 3000

/** Gives nothing after a failure. The member hears of it if they have asked for the draft. */
export async function saveAsDraft(
  { record: { uploadApi }, check, saveDraft, storedFiles }: DraftOptions,
  { isPeriodicSave, hiddenItemID, ...extras }: DraftRequest,
): Promise<DraftContent | false> {
  /** A server saves a draft also when the ticket of its files has expired, and then without them. */
  async function lacksFiles({ item }: DraftContent): Promise<boolean> {
    const { visible, removed } = uploadApi
    if (!visible.length) return false
    const read = () => storedFiles({ ID: toDraftItem(item).ID })
    const stored = await within(LONGEST_LOOK_MS, read()).catch(() => undefined)
    if (stored) return missingFiles(visible, stored, removed).length > 0
    // By the time that the server tells, the member has gone, and hears what is missing.
    lookForFiles('', visible, removed, read)
    return false
  }

  try {
    const content = await saveDraft(hiddenItemID, extras)
    if (isPeriodicSave || !(await lacksFiles(content))) return content
    // A new ticket attaches all files again, so they need an item without them.
    return await saveDraft(undefined, { ...extras, ticket: await uploadApi.renewTicket() })
  } catch (failure) {
    noteFault(failure)
    if (!isPeriodicSave) check.onFailure(failure)
    return false
  }
}
