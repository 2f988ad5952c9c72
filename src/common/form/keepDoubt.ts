import { watch, type Ref } from 'vue'
import { userCore } from '@/core/session/userCore'
import { localStorageCache } from '@/core/store/localStorageCache'
import { detached } from '@/lib/detached'

/**
 * Remembers on the phone that a draft may have been sent already, for when it is taken up again. It goes on after the form
 * has been left, since that may still be on its way.
 */
export function keepDoubt(
  isInDoubt: Ref<boolean>,
  isSending: Readonly<Ref<boolean>>,
  draftID: () => number | undefined,
): void {
  const store = localStorageCache(String(userCore.get().ID))
  const placeOf = (ID: number) => `sentDraft${ID}`

  const continued = draftID()
  if (continued) {
    void store.getItem(placeOf(continued)).then((wasSent) => (isInDoubt.value ||= wasSent === true))
  }
  detached(() =>
    watch(
      // The app may end before there is an answer.
      [() => isInDoubt.value || isSending.value, draftID],
      ([mayBeSaved, ID], [, before]) => {
        if (before) store.removeItem(placeOf(before))
        if (mayBeSaved && ID) void store.setItem(placeOf(ID), true, { protect: true })
      },
      { flush: 'sync' },
    ),
  )
}
