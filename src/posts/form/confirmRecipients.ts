/*
 * Works out whether a post's recipients add up to more than a set percentage of the zub's members,
 * and if so has the member confirm first. `createReachQuestion` returns a function that remembers
 * the recipients last agreed to and passes any others on to `confirmRecipients`, which opens the
 * dialog only if `unusualReach` is not 0. That memory lives in the returned function, so one has
 * to be created per form and then reused.
 */
import { recipientResult } from '@/common/pickers/recipients/recipientRef'
import { zubs } from '@/core/zubs/zubs'
import { t } from '@/i18n/lang'
import { toFlag } from '@/lib/wire'
import { userCount } from '@/shell/recipients/userCount'
import { confirmModal } from '@/ui/dialogs/confirmModal'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import type { PostForm } from './model/postForm'

/** How many members the handover reaches, if that is more than the zub takes for granted. */
export function unusualReach({ zubID, recipientList }: Pick<PostForm, 'zubID' | 'recipientList'>): number {
  const { allowRecipientMessage, recipientpercentageforwarning } = zubs.get()[zubID]?.handoverSettings ?? {}
  // A missing setting becomes the text "undefined", which parses to NaN, so no question is asked.
  const percentage = parseInt(String(recipientpercentageforwarning), 10)
  if (!toFlag(allowRecipientMessage) || Number.isNaN(percentage)) return 0
  const reached = userCount.getUserCount(recipientList.map((recipient) => recipientResult(recipient).ref))
  // Strictly more: 40 percent of five members is 2, so two reached members give 0 and three give
  // 3.
  return reached > (zubs.getUserCount(zubID) * percentage) / 100 ? reached : 0
}

async function confirmRecipients(form: PostForm): Promise<boolean> {
  const count = unusualReach(form)
  if (!count) return true
  const choice = await unlessDismissed(
    confirmModal.open({
      headline: t('Confirm recipients', 'handover'),
      description: [
        {
          content: t(
            'You are about to reach out to %count users, is this really what you intend?',
            'handover',
            {
              '%count': String(count),
            },
          ),
        },
        {
          content: t(
            'If not, please go back and select recipients you would like to send this message to.',
            'handover',
          ),
        },
      ],
      buttons: [
        { id: 'cancel', text: t('Cancel', 'handover') },
        { id: 'send', text: t('Send anyway', 'handover'), variant: 'danger' },
      ],
    }),
  )
  return choice?.id === 'send'
}

/** Asks before a handover goes to a large part of the zub, once for the same recipients. True when it may be sent. */
export function createReachQuestion(form: PostForm): () => Promise<boolean> {
  let confirmedReach: string | undefined
  return async () => {
    const reach = form.recipientList.map((recipient) => recipientResult(recipient).ref).join()
    if (reach === confirmedReach) return true
    const isConfirmed = await confirmRecipients(form)
    // A refusal is not remembered, so the next attempt with the same recipients asks again.
    if (isConfirmed) confirmedReach = reach
    return isConfirmed
  }
}
