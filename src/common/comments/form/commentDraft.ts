import { t } from '@/i18n/lang'
import { getItemURL } from '@/shell/items/itemUrl'
import { htmlToLines } from '../../editor/content'
import { leftAt } from '../../editor/useWrittenForm'
import { keepWords, offerWords } from '../../form/leftForms'
import { deviceDraft } from '../../uploads/deviceDraft'
import type { CommentRecord } from '../commentRecord'
import type { CommentApi } from '../commentsApi'

/** The comment that is answered or changed. */
export interface CommentTarget {
  comment: CommentRecord
  isEdit: boolean
}

export interface DraftContext {
  /** An earlier version of the app has kept only its ID. */
  target?: Partial<CommentTarget> & { ID?: number }
  /** An earlier version of the app has kept here also what may have arrived. */
  isInDoubt?: boolean
}

export function draftKeyOf(api: CommentApi): string {
  const subject = api.getSubject()
  const subjectKey = 'subjectID' in subject ? subject.subjectID : `${subject.taskID}-${subject.dayID}`
  // A note meant for colleagues must never turn up in the form that writes to the guest.
  return `comment_${api.getItemType()}_${subjectKey}${api.messenger.facebookBotMode ? '_guest' : ''}`
}

/** Of its thread, also if that stands in a list or in a dialog. */
export function addressOf(api: CommentApi): string {
  const subject = api.getSubject()
  const itemID = 'subjectID' in subject ? subject.subjectID : undefined
  return getItemURL({ ...subject, itemID, info: { guestComm: api.messenger.facebookBotMode } })
}

/** The member's unsent comment on this item. */
export const commentDraftOf = (api: CommentApi) => deviceDraft<DraftContext>(draftKeyOf(api))

/** For an item that is gone: what was written there can still be copied. */
export async function offerComment(api: CommentApi): Promise<void> {
  const left = leftAt(addressOf(api))
  if (left) keepWords(left, true)
  const draft = commentDraftOf(api)
  const words = htmlToLines((await draft.read())?.text ?? '').trim()
  if (!words) return
  offerWords(t('Unsaved comment', 'comments'), words)
  draft.remove()
}
