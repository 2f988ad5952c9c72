import { computed, ref, shallowRef } from 'vue'
import type { AttachmentRecord } from '@/common/attachments/attachmentRecord'
import { editorsApi } from '@/common/editor/editorsApi'
import { uploads, type UploadApi } from '@/common/uploads/uploads'
import { useAction } from '@/core/errors/useAction'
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

export const newUploads = (chatId: number | string): UploadApi =>
  uploads.getApi('chat/attachment', { chatId }, null, true)

/**
 * The text and files of one message. `send` may take its time: until it has succeeded, they stay where they are.
 * Answering nothing, it has taken the message at once.
 */
export function useMessageForm(
  send: (message: WrittenMessage) => Promise<void> | void,
  firstUploads: UploadApi,
  editorApi = Object.assign(editorsApi.get(), { useSimpleTextField: true }),
) {
  const text = ref('')
  const hasFailed = ref(false)
  const uploadApi = shallowRef(firstUploads)

  const hasContent = computed(
    () => hasText(text.value) || uploadApi.value.visible.length + uploadApi.value.uploading.length > 0,
  )

  function clear(): void {
    text.value = ''
    hasFailed.value = false
    uploadApi.value.reset()
  }

  const sending = useAction(
    async (underWay: Promise<void>) => {
      await underWay
      clear()
    },
    () => (hasFailed.value = true),
  )

  async function submit(): Promise<void> {
    if (!hasContent.value || sending.isBusy.value) return
    if (!uploadApi.value.isComplete()) {
      await uploadApi.value.notReadyAlert(submit)
      return
    }
    const { uploaded: files, ticket } = uploadApi.value
    const underWay = send({
      text: hasText(text.value) ? text.value : '',
      ticket: files.length ? (ticket ?? null) : null,
      files,
      uploadAgain: uploadApi.value.repeater(),
    })
    // What is taken at once never counts as busy: that alone would draw the field twice.
    if (underWay) await sending.run(underWay)
    else clear()
  }

  return {
    text,
    uploadApi,
    editorApi,
    hasContent,
    /** A file that has failed cannot be sent, but must not be lost either. */
    hasUnsent: computed(
      () => hasContent.value || uploadApi.value.failed.length > 0 || uploadApi.value.awaitsPicture,
    ),
    hasFailed,
    isBusy: sending.isBusy,
    submit,
  }
}

export type MessageForm = ReturnType<typeof useMessageForm>
