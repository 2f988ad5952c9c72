import { computed, ref, shallowRef, type Ref } from 'vue'
import type { AttachmentRecord } from '@/common/attachments/attachmentRecord'
import { editorsApi, type EditorOptions } from '@/common/editor/editorsApi'
import { uploads, type UploadApi } from '@/common/uploads/uploads'
import { htmlHasImage } from '@/ui/markup/htmlText'
import { htmlToText } from '@/ui/markup/inert'

export interface WrittenMessage {
  text: string
  /** The upload ticket of the files; null without any. */
  ticket: string | null
  files: readonly AttachmentRecord[]
  /** For when the ticket has expired. */
  uploadAgain: ReturnType<UploadApi['repeater']>
}

const hasText = (html: string) => htmlToText(html).trim() !== '' || htmlHasImage(html, true)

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
  submit: () => Promise<void>
}

/** The text and files of one message. `send` takes them at once. */
export function useMessageForm(send: (message: WrittenMessage) => void, firstUploads: UploadApi) {
  const text = ref('')
  const uploadApi = shallowRef(firstUploads)
  const hasContent = computed(
    () => hasText(text.value) || uploadApi.value.visible.length + uploadApi.value.uploading.length > 0,
  )

  async function submit(): Promise<void> {
    if (!hasContent.value) return
    if (!uploadApi.value.isComplete()) {
      await uploadApi.value.notReadyAlert(submit)
      return
    }
    send(toMessage(text.value, uploadApi.value))
    text.value = ''
    uploadApi.value.reset()
  }

  return {
    text,
    uploadApi,
    editorApi: Object.assign(editorsApi.get(), { useSimpleTextField: true }),
    hasContent,
    /** A file that has failed cannot be sent, but must not be lost either. */
    hasUnsent: computed(
      () => hasContent.value || uploadApi.value.failed.length > 0 || uploadApi.value.awaitsPicture,
    ),
    submit,
  }
}
