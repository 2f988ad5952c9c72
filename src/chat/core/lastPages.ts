import { recordCache } from '@/core/store/recordCache'
import { afterPaint } from '@/lib/dom/afterPaint'
import { asItStands } from './messageNews'
import type { ChatMessageRecord, MessageChange } from './messageRecord'

const pageOf = (chatID: number) => recordCache<readonly ChatMessageRecord[]>(`chatMessages-${chatID}`)
const write = (chatID: number, messages: readonly ChatMessageRecord[]) =>
  pageOf(chatID).keep(messages.map(asItStands))

/** The newest messages of each chat as they were last read: shown until the server answers, and without a network. */
export const lastPages = {
  async read(chatID: number): Promise<readonly ChatMessageRecord[] | undefined> {
    const page = await pageOf(chatID).read()
    return page?.map(asItStands)
  },

  keep(chatID: number, messages: readonly ChatMessageRecord[]): void {
    void afterPaint().then(() => write(chatID, messages))
  },

  /** What has been deleted must not come back with the next start. */
  async follow({ chatID }: MessageChange): Promise<void> {
    const page = await lastPages.read(chatID)
    if (page) write(chatID, page)
  },
}
