import { userCore } from '@/core/session/userCore'
import { localStorageCache } from '@/core/store/localStorageCache'
import { afterPaint } from '@/lib/dom/afterPaint'
import type { ChatMessageRecord } from '../../core/messageRecord'

const store = () => localStorageCache(String(userCore.get().ID))
const keyOf = (chatID: number) => `chatMessages-${chatID}`

/** The newest messages of each chat as they were last read: shown until the server answers, and without a network. */
export const lastPages = {
  read: (chatID: number): Promise<readonly ChatMessageRecord[] | null> => store().getItem(keyOf(chatID)),

  keep(chatID: number, messages: readonly ChatMessageRecord[]): void {
    void afterPaint().then(() => store().cacheItem(keyOf(chatID), messages))
  },
}
