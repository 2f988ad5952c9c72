/*
 * Chooses the sentence by comparing author, remover and viewer, all given as participant IDs, not
 * user IDs. The cases run from the most personal to the neutral one, which also serves whoever is
 * not listed.
 */
import { t } from '@/i18n/lang'
import type { ChatMessageRecord, QuotedMessage } from './messageRecord'
import { isChatManager, type ChatParticipant } from './participants'

type Deleted = Pick<QuotedMessage, 'participantID' | 'trashByParticipantID'> &
  Partial<Pick<ChatMessageRecord, 'creatorName'>>

/** What stands in place of a deleted message for the participant `viewerID`. */
export function chatDeletedMessageText(
  { participantID, trashByParticipantID, creatorName = '' }: Deleted,
  viewerID: number,
  participants: readonly ChatParticipant[],
): string {
  const find = (ID: number) => participants.find((participant) => participant.participantID === ID)
  const viewer = find(viewerID)
  const remover = find(trashByParticipantID)
  const isOwn = participantID === viewerID

  // `viewer` is tested first because two failed lookups are both undefined and would pass as
  // equal. This case stands before the next one so that a manager who deletes their own message is
  // not told of it by name.
  if (viewer && isOwn && remover === viewer) return t('You deleted this message.', 'chat')
  if (viewer && remover === viewer && isChatManager(viewer)) {
    return t("You deleted %user's message.", 'chat', { '%user': creatorName })
  }
  if (viewer && isOwn && remover && isChatManager(remover)) {
    // The leading space belongs to the translation key; `trim` takes it off the shown text.
    return t(' %user (Chat Manager) deleted this message.', 'chat', { '%user': remover.name }).trim()
  }
  return t('This message was deleted.', 'chat')
}
