import { onScopeDispose, watch, type Ref } from 'vue'
import { userCore } from '@/core/session/userCore'
import { localStorageCache } from '@/core/store/localStorageCache'
import { debounce } from '@/lib/debounce'
import { hasText } from './useMessageForm'

/** Keeps what was typed and not sent until the member comes back to the chat, whatever ends the app meanwhile. */
export function useDraft(chatID: number | string, text: Ref<string>, isOwnText: () => boolean): void {
  const store = localStorageCache(String(userCore.get().ID))
  const key = `draftMessage-${chatID}`

  function keep(): void {
    if (!isOwnText() || userCore.isCleared()) return
    if (hasText(text.value)) void store.setItem(key, text.value, { protect: true })
    else store.removeItem(key)
  }

  void store.getItem(key).then((draft) => {
    if (typeof draft === 'string' && !text.value) text.value = draft
  })

  const keepSoon = debounce(keep, 300)
  watch(text, keepSoon)
  onScopeDispose(keep)

  // A phone ends an app in the background without notice.
  const listening = new AbortController()
  document.addEventListener('visibilitychange', keep, { signal: listening.signal })
  onScopeDispose(() => listening.abort())
}
