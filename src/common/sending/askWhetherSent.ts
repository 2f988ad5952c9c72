import { Check, Plus, X } from 'lucide'
import { getDateTimeText } from '@/core/dates/dateTexts'
import { t } from '@/i18n/lang'
import { truncate } from '@/lib/text'
import ActionSheet from '@/ui/dialogs/ActionSheet.vue'
import { confirmModal } from '@/ui/dialogs/confirmModal'
import type { ConfirmButton } from '@/ui/dialogs/confirmConfig'
import { DialogDismissed, unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'

/** An entry that may be what was sent. */
export interface SentEntry<Saved> {
  ID: number
  title: string
  place?: string
  /** What else it says. */
  words?: string
  /** When it is due, takes place or was made, for the member to know it by. By default the `time`. */
  date?: number | null
  /** When it was made, in Unix seconds. Missing where the IDs tell exactly what is new. */
  time?: number
  saved: Saved
}

const TITLE_LENGTH = 120

const dateOf = ({ date, time }: SentEntry<unknown>) => (date || time) && getDateTimeText(date || time)

/**
 * Asks whether one of the `entries` is what the member has just sent, since the app can't tell. Gives that, or nothing if it has to
 * be sent anew. Rejects if they put the question away. Without `entries` there is no list to look in. If it `isReplaced`, the only
 * one is what they have sent, but their field may hold the next one by now.
 */
export async function askWhetherSent<Entry extends SentEntry<unknown>>(
  excerpt: string | undefined,
  entries: readonly Entry[] | undefined,
  isReplaced = false,
): Promise<Entry | undefined> {
  if (entries?.length === 0) return undefined
  // IDs count up.
  const newest = entries?.toSorted((a, b) => b.ID - a.ID) ?? []
  const titleOf = ({ title }: Entry) => truncate(title, TITLE_LENGTH)
  const [title, hint] = !entries
    ? [
        t('Send it again?', 'mobileApp'),
        t('No answer came, but this may have been done. Please check before you try again.', 'errorHandler'),
      ]
    : isReplaced
      ? [t('Does this replace your comment “%name”?', 'comments', { '%name': newest.map(titleOf).join() })]
      : [
          t('Is it there already?', 'mobileApp'),
          t('Tap the entry that you have just sent, so that it is not there twice.', 'mobileApp'),
        ]
  const actions = [
    ...newest.map((entry) => ({
      label: isReplaced ? t('Yes', 'comments') : titleOf(entry),
      hint: isReplaced ? undefined : [entry.place, dateOf(entry)].filter(Boolean).join(', '),
      icon: Check,
      run: () => entry,
    })),
    {
      label: entries ? t('No, send it as new', 'mobileApp') : t('Try again', 'mobileApp'),
      icon: Plus,
      run: () => undefined,
    },
    {
      // Whoever goes on tapping "Send" hits the last row.
      label: t('Cancel', 'mobileApp'),
      icon: X,
      run: () => Promise.reject(new DialogDismissed('not sent again')),
    },
  ]
  const subtitle = [excerpt && `“${truncate(excerpt, TITLE_LENGTH)}”`, hint].filter(Boolean).join('\n\n')
  const sheet: DialogHandle<(typeof actions)[number]> = dialogs.open(
    ActionSheet,
    { title, subtitle, actions, hasCancel: true },
    // The member may have left the form to be sent.
    { outlivesScreen: true },
  )
  return (await sheet.result).run()
}

/** Gives which button was tapped, but for "Cancel". */
async function askAbout(text: string, ...others: ConfirmButton[]): Promise<string | undefined> {
  const answer = await unlessDismissed(
    confirmModal.open({
      headline: t('Overwrite this?', 'mobileApp'),
      text,
      buttons: [
        { id: 'cancel', text: t('Cancel', 'mobileApp') },
        ...others,
        { id: 'overwrite', text: t('Overwrite', 'tasks'), variant: 'danger' },
      ],
      outlivesScreen: true,
    }),
  )
  return answer?.id === 'cancel' ? undefined : answer?.id
}

/** Gives whether the member wants to replace what the `text` tells of. */
export const askToOverwrite = async (text: string): Promise<boolean> => (await askAbout(text)) === 'overwrite'

/** The same for an entry that says something else than the form. By "discard" it stays as it is, in place of what they have entered. */
export function askToReplace({ title, place, words }: SentEntry<unknown>): Promise<string | undefined> {
  const says = [`“${title}”`, place, words].flatMap((text) => (text ? truncate(text, TITLE_LENGTH) : []))
  const warning = t('This will be replaced by what you have entered.', 'mobileApp')
  const discard = { id: 'discard', text: t('Discard changes', 'mobileApp') }
  return askAbout(`${says.join('\n')}\n\n${warning}`, discard)
}
