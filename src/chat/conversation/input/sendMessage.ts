/*
 * Builds a message from the field and the conversation and puts it into the queue, without sending
 * anything itself. The participant and the newest known message are read at this moment, so the
 * message records what its author knew when sending.
 */
import { hasText, withoutBlankEnd } from '@/common/editor/content'
import type { UploadApi } from '@/common/uploads/uploads'
import { userCore } from '@/core/session/userCore'
import { quoteOf, type ChatMessageRecord } from '../../core/messageRecord'
import { messageQueue } from '../queue/messageQueue'
import type { Conversation } from '../useConversation'

/** What stands in the message field. */
interface WrittenMessage {
  text: string
  uploadApi: UploadApi
  answered?: ChatMessageRecord
}

/** Resolves when the phone has stored it. From then on the queue looks after it. */
export function sendMessage(
  { chatID, tmpID, ownParticipantID, newestID }: Conversation,
  { text, uploadApi, answered }: WrittenMessage,
): Promise<void> {
  const { uploaded, ticket } = uploadApi
  // The files decide, not the ticket: without files the attachment is null even if the upload has
  // a ticket.
  const hasFiles = uploaded.length > 0
  const message = {
    chatID,
    tmpID,
    userID: userCore.get().ID,
    participantID: ownParticipantID.value,
    text: hasText(text) ? withoutBlankEnd(text) : '',
    attachmentID: hasFiles ? (ticket ?? null) : null,
    attachements: uploaded,
    contextMenuState: { replyMode: Boolean(answered), selectedMessage: answered?.ID ?? null },
    repliedToMessage: answered && quoteOf(answered),
    newestKnownID: newestID(),
  }
  // Only files may have to be uploaded again, so a message of text alone goes without a repeater.
  return messageQueue.add(message, hasFiles ? uploadApi.repeater() : undefined)
}
