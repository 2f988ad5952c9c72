/*
 * Holds the text and files of one message and hands them over as a `WrittenMessage` on submit. The
 * refs are shared with the caller, who may fill them, for instance from a draft, while `submit`
 * reads and then empties them.
 */
import { ref, shallowRef, type Ref } from 'vue'
import type { AttachmentRecord } from '@/common/attachments/attachmentRecord'
import { hasText } from '@/common/editor/content'
import { editorsApi, type EditorOptions } from '@/common/editor/editorsApi'
import { useWords } from '@/common/editor/useWrittenForm'
import { uploads, type UploadApi } from '@/common/uploads/uploads'

export interface WrittenMessage {
  text: string
  /** The upload ticket of the files; null without any. */
  ticket: string | null
  files: readonly AttachmentRecord[]
  /** For when the ticket has expired. */
  uploadAgain: ReturnType<UploadApi['repeater']>
}

/**
 * Markup without any text becomes an empty string, so files can go out alone. A ticket is passed
 * on only together with files.
 */
export const toMessage = (html: string, uploadApi: UploadApi): WrittenMessage => ({
  text: hasText(html) ? html : '',
  ticket: uploadApi.uploaded.length ? (uploadApi.ticket ?? null) : null,
  files: uploadApi.uploaded,
  uploadAgain: uploadApi.repeater(),
})

export const newUploads = (chatId: number | string): UploadApi =>
  uploads.getApi('chat/attachment', { chatId }, null, true)

/** What stands in the message field. */
export interface MessageForm {
  text: Ref<string>
  uploadApi: Ref<UploadApi>
  editorApi: EditorOptions
  hasContent: Readonly<Ref<boolean>>
  submit: () => unknown
}

/** The text and files of one message. `send` takes them at once. */
export function useMessageForm(send: (message: WrittenMessage) => void, firstUploads: UploadApi) {
  const text = ref('')
  const uploadApi = shallowRef(firstUploads)
  const words = useWords(text, uploadApi)

  function submit(): void {
    // If the form is not ready, nothing is handed over and the field keeps its content.
    if (!words.isReady(submit)) return
    // Has to come before the two lines below, which empty what it reads. `send` is not waited for,
    // so from here on the callee has to keep the message.
    send(toMessage(text.value, uploadApi.value))
    text.value = ''
    uploadApi.value.reset()
  }

  return {
    ...words,
    text,
    uploadApi,
    editorApi: Object.assign(editorsApi.get(), { useSimpleTextField: true }),
    submit,
  }
}
