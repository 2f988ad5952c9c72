import { Check, Plus, X } from 'lucide'
import { getDateTimeText } from '@/core/dates/dateTexts'
import { t } from '@/i18n/lang'
import { truncate } from '@/lib/text'
import ActionSheet from '@/ui/dialogs/ActionSheet.vue'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import { DialogDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'
import type { MenuAction } from '@/ui/dialogs/menuAction'

/** An entry that may be what was sent. */
export interface SentEntry<Saved> {
  ID: number
  /** It says what the first try did, and went where that did. */
  isSame: boolean
  /** It is what was sent, but other words have been written over that since. Whoever taps it replaces it with these. */
  isWrittenOver?: boolean
  title: string
  place?: string
  /** When it was made, in Unix seconds. */
  time?: number
  saved: Saved
}

function cancel(): never {
  throw new DialogDismissed('not sent again')
}

const TITLE_LENGTH = 80

function labelOf({ title, isWrittenOver }: Pick<SentEntry<unknown>, 'title' | 'isWrittenOver'>): string {
  const label = truncate(title, TITLE_LENGTH)
  return isWrittenOver ? t('Replaces “%name”', 'mobileApp', { '%name': label }) : label
}

/**
 * Asks whether one of the `entries` is what the member has just sent, since the app can't tell. Gives that, or nothing if it has to
 * be sent anew. Rejects if they put the question away. Without `entries` there is no list to look in.
 */
export async function askWhetherSent<Saved>(
  excerpt: string | undefined,
  entries: readonly SentEntry<Saved>[] | undefined,
): Promise<SentEntry<Saved> | undefined> {
  const about = (text: string) =>
    [excerpt && `“${truncate(excerpt, TITLE_LENGTH)}”`, text].filter(Boolean).join('\n\n')
  if (!entries) {
    const isSure = await askToConfirm({
      headline: t('Send it again?', 'mobileApp'),
      text: about(
        t('No answer came, but this may have been done. Please check before you try again.', 'errorHandler'),
      ),
      confirm: t('Try again', 'mobileApp'),
    })
    return isSure ? undefined : cancel()
  }
  if (!entries.length) return undefined
  // IDs count up.
  const newest = entries.toSorted((a, b) => b.ID - a.ID)
  const hint = newest.some(({ isWrittenOver }) => isWrittenOver)
    ? ''
    : t('Tap the entry that you have just sent, so that it is not there twice.', 'mobileApp')
  const sheet: DialogHandle<MenuAction> = dialogs.open(
    ActionSheet,
    {
      title: t('Is it there already?', 'mobileApp'),
      subtitle: about(hint),
      actions: [
        ...newest.map((entry) => ({
          label: labelOf(entry),
          hint: [entry.place, entry.time && getDateTimeText(entry.time)].filter(Boolean).join(', '),
          icon: Check,
          run: () => entry,
        })),
        { label: t('No, send it as new', 'mobileApp'), icon: Plus, run: () => undefined },
        // Whoever goes on tapping "Send" hits the last row.
        { label: t('Cancel', 'mobileApp'), icon: X, run: cancel },
      ],
      hasCancel: true,
    },
    // The member may have left the form to be sent.
    { outlivesScreen: true },
  )
  const answer = (await sheet.result).run()
  return newest.find((entry) => entry === answer)
}
