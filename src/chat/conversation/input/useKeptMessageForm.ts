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
  const { text, uploadApi, hasUnsent } = form

  useDeviceDraft(draft, () => ({
    text: text.value,
    uploadApi: uploadApi.value,
    context: { answered: answered.value },
    hasUnsent: hasUnsent.value,
  }))
  void draft()
    .read()
    .then((kept) => {
      if (!kept || text.value) return
      text.value = kept.text
      answered.value ??= kept.answered
      uploadApi.value = draft().takeFiles(kept, uploadApi.value)
    })
  return form
}
