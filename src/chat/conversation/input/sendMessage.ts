import { userCore } from '@/core/session/userCore'
import { quoteOf, type ChatMessageRecord } from '../../core/messageRecord'
import { messageQueue } from '../queue/messageQueue'
import type { Conversation } from '../useConversation'
import type { WrittenMessage } from './useMessageForm'

export function sendMessage(
  { chatID, tmpID, ownParticipantID, newestID }: Conversation,
  { text, ticket, files, uploadAgain }: WrittenMessage,
  replyTo?: ChatMessageRecord,
): Promise<void> {
  // A message with files always stands on its own.
  const answered = ticket ? undefined : replyTo
  const message = {
    chatID,
    tmpID,
    userID: userCore.get().ID,
    participantID: ownParticipantID.value,
    text,
    attachmentID: ticket,
    attachements: files,
    contextMenuState: { replyMode: Boolean(answered), selectedMessage: answered?.ID ?? null },
    repliedToMessage: answered && quoteOf(answered),
    newestKnownID: newestID(),
  }
  return messageQueue.add(message, ticket ? uploadAgain : undefined)
}
