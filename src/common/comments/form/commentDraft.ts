import { t } from '@/i18n/lang'
import { htmlToLines } from '../../editor/content'
import { offerWords } from '../../form/leftForms'
import { deviceDraft } from '../../uploads/deviceDraft'
import type { CommentApi } from '../commentsApi'

interface DraftContext {
  /** The comment that was being answered or edited. */
  target?: { ID: number; isEdit: boolean }
  /** An earlier version of the app has kept here also what may have arrived. */
  isInDoubt?: boolean
}

export function draftKeyOf(api: CommentApi): string {
  const subject = api.getSubject()
  const subjectKey = 'subjectID' in subject ? subject.subjectID : `${subject.taskID}-${subject.dayID}`
  // A note meant for colleagues must never turn up in the form that writes to the guest.
  return `comment_${api.getItemType()}_${subjectKey}${api.messenger.facebookBotMode ? '_guest' : ''}`
}

/** The member's unsent comment on this item. */
export const commentDraftOf = (api: CommentApi) => deviceDraft<DraftContext>(draftKeyOf(api))

/** For an item that is gone: what was written there can still be copied. */
export async function offerComment(api: CommentApi): Promise<void> {
  const draft = commentDraftOf(api)
  const words = htmlToLines((await draft.read())?.text ?? '').trim()
  if (!words) return
  offerWords(t('Unsaved comment', 'comments'), words)
  draft.remove()
}
