import { getCurrentScope, type Ref } from 'vue'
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
export async function takeEarlierDraft(api: CommentApi, field: Readonly<Ref<OpenComment>>): Promise<void> {
  const screen = getCurrentScope()
  const subject = api.getSubject()
  const subjectKey = 'subjectID' in subject ? subject.subjectID : `${subject.taskID}-${subject.dayID}`
  const key = `comment_${api.getItemType()}_${subjectKey}`
  const store = localStorageCache(String(userCore.get().ID))
  const stored = await store.getItem(key)
  // The member may have gone, or another form have come into the field.
  if (typeof stored !== 'string' || !screen?.active || field.value.isBegun) return
  // It may be meant for colleagues, and not for the guest.
  if (api.messenger.facebookBotMode) return
  field.value.setText(toHtml(stored))
  store.removeItem(key)
}
