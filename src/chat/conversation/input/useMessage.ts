import { computed, proxyRefs, shallowRef } from 'vue'
import { withoutBlankEnd } from '@/common/editor/content'
import { useWrittenForm, type WritingPlace } from '@/common/editor/useWrittenForm'
import { nothingNew } from '@/common/sending/newEntry'
import { useFormSubmit } from '@/common/form/useFormSubmit'
import { uploads } from '@/common/uploads/uploads'
import { t } from '@/i18n/lang'
import { reportAndThrow } from '../../core/chatErrorHandler'
import { chatEvents } from '../../core/chatEvents'
import type { ChatMessageRecord } from '../../core/messageRecord'
import { messagesApi } from '../../core/messagesApi'
import type { Conversation } from '../useConversation'
import { sendMessage } from './sendMessage'

/** The message that is answered or changed. */
export interface MessageTarget {
  message: ChatMessageRecord
  isEdit: boolean
}

/** A new message, an answer or an edit. Each is an open form of its own. */
export function useMessage(conversation: () => Conversation, place: WritingPlace) {
  const { chatID, tmpID } = conversation()
  const form = useWrittenForm<MessageTarget>(place, {
    newUploads: () => uploads.getApi('chat/attachment', { chatId: tmpID ?? chatID }, null, true),
    title: () => (edited() ? t('Edit message', 'chat') : t('Message', 'chat')),
    // What is new simply waits in the chat.
    question: ({ target }) => (target?.isEdit ? {} : undefined),
  })
  const edited = (): ChatMessageRecord | undefined =>
    form.fields.target?.isEdit ? form.fields.target.message : undefined
  form.openForm.describe({ sets: () => edited() && `message ${edited()?.ID}` })
  /** As it is by now. A message with files refers to no other one, and is always new. */
  const target = computed((): MessageTarget | undefined => {
    const { target: chosen } = form.fields
    if (!chosen || form.uploadApi.value.uploaded.length) return undefined
    return { ...chosen, message: conversation().messages.value.get(chosen.message.ID) ?? chosen.message }
  })
  /** Resolves when the phone has stored the new message. */
  function post(): Promise<void> {
    const { text } = form.fields
    return sendMessage(conversation(), {
      text,
      uploadApi: form.uploadApi.value,
      answered: target.value?.message,
    })
  }

  const hasFailed = shallowRef(false)
  const { submit, isSaving } = useFormSubmit({
    uploads: form.uploadApi,
    // Files cannot be added to a message, so they make a new one, which looks after them.
    storedFiles: () => undefined,
    newest: nothingNew,
    async send() {
      // After a lost answer nobody can say that it was not sent.
      hasFailed.value = false
      if (!target.value?.isEdit) return post()
      const changed = await messagesApi
        .editMessage(conversation().chatID, target.value.message.ID, withoutBlankEnd(form.fields.text))
        .catch(reportAndThrow('chatApi.editMessage', 'Failed to edit message'))
      chatEvents.notify('editMessage', changed)
    },
    excerpt: form.excerpt,
    onFailure: () => (hasFailed.value = true),
    onSaved: form.end,
  })

  return proxyRefs({
    ...form,
    edited: computed(edited),
    target,
    hasFailed,
    isSaving,
    /** Saves an edit. */
    submit,
    post,
  })
}
