import { computed, ref } from 'vue'
import type { AttachmentRecord } from '@/common/attachments/attachmentRecord'
import { editorsApi } from '@/common/editor/editorsApi'
import { uploads } from '@/common/uploads/uploads'
import { useAction } from '@/core/errors/useAction'
import { htmlHasImage } from '@/ui/markup/htmlText'
import { htmlToText } from '@/ui/markup/inert'

export interface WrittenMessage {
  text: string
  /** The upload ticket of the files; null without any. */
  ticket: string | null
  files: readonly AttachmentRecord[]
}

export const hasText = (html: string) => htmlToText(html).trim() !== '' || htmlHasImage(html, true)

/**
 * The text and files of one message. `send` may take its time: until it has succeeded, they stay where they are.
 * Answering nothing, it has taken the message at once.
 */
export function useMessageForm(
  chatId: number | string,
  send: (message: WrittenMessage) => Promise<void> | void,
) {
  const text = ref('')
  const hasFailed = ref(false)
  const uploadApi = uploads.getApi('chat/attachment', { chatId }, null, true)
  const editorApi = Object.assign(editorsApi.get(), { useSimpleTextField: true })

  const hasContent = computed(
    () => hasText(text.value) || uploadApi.visibleCount + uploadApi.uploading.length > 0,
  )

  function clear(): void {
    text.value = ''
    hasFailed.value = false
    uploadApi.reset()
  }

  const sending = useAction(
    async () => {
      const files = uploadApi.uploaded
      const ticket = files.length ? (uploadApi.ticket ?? null) : null
      const underWay = send({ text: hasText(text.value) ? text.value : '', ticket, files })
      // A wait, however short, would leave the message in the field for another frame.
      if (underWay) await underWay
      clear()
    },
    () => (hasFailed.value = true),
  )

  async function submit(): Promise<void> {
    if (!hasContent.value) return
    if (uploadApi.uploadIsReady()) await sending.run()
    else await uploadApi.notReadyAlert()
  }

  return { text, uploadApi, editorApi, hasContent, hasFailed, isBusy: sending.isBusy, submit }
}

export type MessageForm = ReturnType<typeof useMessageForm>
