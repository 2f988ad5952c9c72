import { watch, type Ref } from 'vue'
import { detached } from '@/lib/detached'
import { sentDrafts } from '../templates/drafts/sentDrafts'

/**
 * Remembers on the phone that a draft may have been sent already, for when it is taken up again. It goes on after the form
 * has been left, since that may still be on its way.
 */
export function keepDoubt(
  isInDoubt: Ref<boolean>,
  isSending: Readonly<Ref<boolean>>,
  draftID: () => number | undefined,
): void {
  const continued = draftID()
  if (continued) void sentDrafts.has(continued).then((wasSent) => (isInDoubt.value ||= wasSent))
  detached(() =>
    watch(
      // The app may end before there is an answer.
      [() => isInDoubt.value || isSending.value, draftID],
      ([mayBeSaved, ID], [, before]) => {
        if (before) void sentDrafts.unmark(before)
        if (mayBeSaved && ID) void sentDrafts.mark(ID)
      },
      { flush: 'sync' },
    ),
  )
}
