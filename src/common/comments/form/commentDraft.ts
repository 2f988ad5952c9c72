import { user } from '@/core/session/user'
import { localStorageCache } from '@/core/store/localStorageCache'
import type { AttachmentRecord } from '../../attachments/attachmentRecord'
import type { CommentApi } from '../commentsApi'

/** What belongs to a draft's text. Without its files, a pasted picture would come back broken. */
interface DraftContext {
  ticket?: string | null
  files?: readonly AttachmentRecord[]
  /** The comment that was being answered or edited when the app went away. */
  target?: { ID: number; isEdit: boolean }
}

export type CommentDraft = DraftContext & { text: string }

export function draftKeyOf(api: CommentApi): string {
  const subject = api.getSubject()
  const subjectKey = 'subjectID' in subject ? subject.subjectID : `${subject.taskID}-${subject.dayID}`
  // A note meant for colleagues must never turn up in the form that writes to the guest.
  return `comment_${api.getItemType()}_${subjectKey}${api.messenger.facebookBotMode ? '_guest' : ''}`
}

/** The member's unsent comment on this item, kept on the device. */
export function commentDraftOf(api: CommentApi) {
  const store = localStorageCache(String(user.get().ID))
  const key = draftKeyOf(api)
  const contextKey = `${key}_context`

  return {
    async read(): Promise<CommentDraft | undefined> {
      const text = await store.getItem(key)
      return typeof text === 'string'
        ? { ...(await store.getItem<DraftContext>(contextKey)), text }
        : undefined
    },

    write({ text, ...context }: CommentDraft): void {
      void store.setItem(key, text, { protect: true })
      void store.setItem(contextKey, context, { protect: true })
    },

    remove(): void {
      store.removeItem(key)
      store.removeItem(contextKey)
    },
  }
}
