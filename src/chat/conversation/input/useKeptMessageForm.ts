import { onScopeDispose, shallowRef, watch, type Ref } from 'vue'
import { hasPageFiles } from '@/common/uploads/deviceDraft'
import { userCore } from '@/core/session/userCore'
import { debounce } from '@/lib/debounce'
import { holdPage } from '@/shell/form/holdPage'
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
  const context = () => ({ answered: answered.value })
  const heldUploads = draft().takeUploads()
  const form = useMessageForm(
    (message) => {
      void send(message).then(() => hasUnsent.value || draft().remove())
    },
    heldUploads ?? newUploads(chatID),
  )
  const { text, uploadApi, hasUnsent } = form

  function keep(): void {
    if (userCore.isCleared()) return
    if (hasUnsent.value) draft().write(text.value, uploadApi.value, context())
    else draft().remove()
  }

  void draft()
    .read()
    .then((kept) => {
      if (!kept || text.value) return
      text.value = kept.text
      answered.value ??= kept.answered
      if (!heldUploads) uploadApi.value.restore(kept)
    })

  watch(
    [text, answered, () => uploadApi.value.uploaded, () => uploadApi.value.unfinished().length],
    debounce(keep, 300),
  )

  onScopeDispose(() => {
    keep()
    if (hasUnsent.value) draft().holdUploads(uploadApi.value, context())
  })

  // A phone ends an app in the background without notice.
  document.addEventListener('visibilitychange', keep)
  onScopeDispose(() => document.removeEventListener('visibilitychange', keep))
  onScopeDispose(holdPage(() => hasPageFiles(uploadApi.value)))
  return form
}
