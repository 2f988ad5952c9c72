import { shallowRef, type Ref } from 'vue'
import { useDeviceDraft } from '@/common/uploads/deviceDraft'
import { messageDraft } from '../../core/messageDraft'
import type { ChatMessageRecord } from '../../core/messageRecord'
import { newUploads, useMessageForm, type MessageForm, type WrittenMessage } from './useMessageForm'

/**
 * A message that waits for its author, with its files and the one that it answers, until they come back to the chat and
 * send it.
 */
export function useKeptMessageForm(
  chatID: number | string,
  /** Resolves when the phone has stored the message. */
  send: (message: WrittenMessage) => Promise<void>,
  answered: Ref<ChatMessageRecord | undefined> = shallowRef(),
): MessageForm {
  const draft = () => messageDraft(chatID)
  const form = useMessageForm((message) => {
    void send(message).then(() => hasUnsent.value || draft().remove())
  }, newUploads(chatID))
  const { hasUnsent } = form

  const goOn = useDeviceDraft(draft, {
    ...form,
    context: () => ({ answered: answered.value }),
    resume: (kept) => (answered.value ??= kept.answered),
  })
  void goOn()
  return form
}
