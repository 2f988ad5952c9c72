/*
 * Two watchers tie the current comment form to its files. The first runs at once and again
 * whenever the form's upload API is replaced; a yes marks that API as accepting, which hands it to
 * useSharedFiles. The second compares the uploaded records with those before and inserts new
 * images.
 */
import { computed, shallowRef, watch } from 'vue'
import { t } from '@/i18n/lang'
import type { ConfirmButton } from '@/ui/dialogs/confirmConfig'
import { confirmModal } from '@/ui/dialogs/confirmModal'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { leadsTo } from '../../attachments/attachmentRecord'
import { intentHandler, useSharedFiles } from '../../uploads/sources/intentHandler'
import type { UploadApi } from '../../uploads/uploads'
import type { CommentApi } from '../commentsApi'
import type { CommentFieldState } from './useCommentField'

async function askAboutSharedFiles(): Promise<string | undefined> {
  const buttons: ConfirmButton[] = [
    { id: 'no', text: t('No', 'comments') },
    { id: 'discard', text: t('Discard', 'comments') },
    { id: 'yes', text: t('Yes', 'comments'), variant: 'primary' },
  ]
  const question = confirmModal.open({
    headline: t('Share file in comments?', 'comments'),
    text: '',
    buttons,
  })
  // Without an answer the id is undefined, and none of the three branches below runs.
  return (await unlessDismissed(question))?.id
}

/** Offers each fresh form the files that another app has shared, and puts pictures into the text where asked to. */
export function useFormFiles(api: CommentApi, form: CommentFieldState): void {
  const accepting = shallowRef<UploadApi>()
  // A yes holds for one upload API: once another takes its place, this turns undefined.
  useSharedFiles(computed(() => (accepting.value === form.comment.uploadApi ? accepting.value : undefined)))

  watch(
    () => form.comment.uploadApi,
    async () => {
      // One question serves all the forms on a screen.
      if (intentHandler.isAsking() || !intentHandler.getLastIntent()) return
      const answer = await intentHandler.ask(askAboutSharedFiles)
      // Read after the wait, so the files go to the form present by then.
      if (answer === 'yes') accepting.value = form.comment.uploadApi
      if (answer === 'discard') intentHandler.clearIntent()
      if (answer === 'no') intentHandler.keep()
    },
    { immediate: true },
  )

  watch(
    () => form.comment.uploadApi.uploaded,
    (records, before) => {
      if (!api.options.instaInsertMedia) return
      const added = records.filter((record) => record.role === 'image' && !before.includes(record))
      for (const record of added) {
        // After a switch to another upload API, its existing images can count as added, so those
        // already in the text are skipped.
        if (!leadsTo(form.comment.fields.text, record)) form.comment.uploadApi.insertFile(record)
      }
    },
  )
}
