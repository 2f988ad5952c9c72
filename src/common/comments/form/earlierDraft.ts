import { userCore } from '@/core/session/userCore'
import { localStorageCache } from '@/core/store/localStorageCache'
import { toText } from '@/lib/wire'
import type { CommentApi } from '../commentsApi'
import type { OpenComment } from './useCommentForm'

/** The text was stored as JSON, of which the store may have read only the outer one. */
function toHtml(stored: string): string {
  try {
    return toText(JSON.parse(stored)) || stored
  } catch {
    return stored
  }
}

/** An earlier version of the app has kept what was typed here under a key of its own. It waits there until the field is free. */
export async function takeEarlierDraft(api: CommentApi, comment: OpenComment): Promise<void> {
  const subject = api.getSubject()
  const subjectKey = 'subjectID' in subject ? subject.subjectID : `${subject.taskID}-${subject.dayID}`
  const key = `comment_${api.getItemType()}_${subjectKey}`
  const store = localStorageCache(String(userCore.get().ID))
  const stored = await store.getItem(key)
  // It may be meant for colleagues, and not for the guest.
  if (typeof stored !== 'string' || comment.isBegun || api.messenger.facebookBotMode) return
  comment.setText(toHtml(stored))
  store.removeItem(key)
}
