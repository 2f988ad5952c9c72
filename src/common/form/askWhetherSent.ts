import { t } from '@/i18n/lang'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import { DialogDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'
import SentEntriesSheet from './SentEntriesSheet.vue'
import type { SentEntry } from './sentEntry'

/** As many as can be told apart at a glance. */
const MOST_ENTRIES = 3

/**
 * Gives the entry that the member has just sent, or nothing if it has to be sent anew. Rejects if they put the question
 * away. Without `entries` there is no list to look in.
 */
export async function askWhetherSent<Saved>(
  entries: readonly SentEntry<Saved>[] | undefined,
): Promise<SentEntry<Saved> | undefined> {
  if (!entries) {
    const isSure = await askToConfirm({
      headline: t('Send it again?', 'mobileApp'),
      text: t(
        'No answer came, but this may have been done. Please check before you try again.',
        'errorHandler',
      ),
      confirm: t('Try again', 'mobileApp'),
    })
    if (!isSure) throw new DialogDismissed('not sent again')
    return undefined
  }
  if (!entries.length) return undefined
  // IDs count up.
  const newest = entries.toSorted((a, b) => b.ID - a.ID).slice(0, MOST_ENTRIES)
  // The member may have left the form to be sent.
  const sheet: DialogHandle<SentEntry | 'none'> = dialogs.open(
    SentEntriesSheet,
    { entries: newest },
    { outlivesScreen: true },
  )
  const answer = await sheet.result
  return entries.find((entry) => entry === answer)
}
