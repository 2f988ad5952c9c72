import { computed, onScopeDispose, ref, type ShallowRef } from 'vue'
import { userCore } from '@/core/session/userCore'
import { t } from '@/i18n/lang'
import { useLossPreventer, type LossPreventerOptions } from '@/shell/form/lossPreventer'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import type { OpenDialog } from '@/ui/dialogs/dialogs'
import { useOpenForm, type OpenForm } from '@/ui/fields/openForms'
import { textOnOneLine } from '@/ui/markup/inert'
import { createFormInput } from '../form/formInput'
import { putAside } from '../form/keptForms'
import { forgetLeft } from '../form/leftForms'
import { useKeptInput } from '../form/useKeptInput'
import type { UploadApi } from '../uploads/uploads'
import { hasText, htmlToLines } from './content'

/** Where it is written, as `useThreadField` says. */
export interface WritingPlace {
  /** That of the thread. */
  address: () => string
  dialog?: OpenDialog
  /** What it goes on with. */
  leftID?: string
  /** Whether the next one has been begun there, which takes the place while this one is on its way. */
  hasNext: () => boolean
  /** The member has left by "Discard". */
  onDiscard: () => unknown
}

interface WrittenOptions<Fields> extends WritingPlace {
  create: () => { fields: Fields; uploadApi: ShallowRef<UploadApi> }
  title: () => string
  /** How the member is asked before they leave it unsent. If they are not, it simply waits in its thread. */
  question: (fields: Fields, phase: OpenForm['phase']) => LossPreventerOptions | undefined
}

export const titlesOf = (files: readonly { title: string }[]) => files.map(({ title }) => title).join(', ')

/**
 * What is written at the foot of a thread, as an open form: from its first word until the server has it. Whoever comes back to the
 * thread goes on with it. While it may have arrived, it is also offered elsewhere.
 */
export function useWrittenForm<Fields extends { text: string }>({
  create,
  title,
  question,
  address,
  dialog,
  leftID,
  hasNext,
  onDiscard,
}: WrittenOptions<Fields>) {
  const open = useOpenForm({ hasNext }, dialog)
  const { fields, uploadApi, input } = useKeptInput(
    () => {
      const made = create()
      return { ...made, input: createFormInput(() => made.fields, { uploads: made.uploadApi }) }
    },
    { kind: 'thread', title, leftID },
  )
  const isLetGo = ref(false)

  const hasContent = computed(() => {
    const { visible, uploading } = uploadApi.value
    return hasText(fields.text) || visible.length + uploading.length > 0
  })
  /** A file that has failed cannot be sent, but must not be lost unasked either. */
  const hasWords = computed(
    () => hasContent.value || uploadApi.value.failed.length > 0 || uploadApi.value.awaitsPicture,
  )
  const hasUnsent = computed(() => !isLetGo.value && hasWords.value && input.hasEntries())

  /** The words by which the member knows it. */
  const excerpt = () =>
    textOnOneLine(fields.text) || titlesOf([...uploadApi.value.uploaded, ...uploadApi.value.unfinished()])

  open.describe({
    hasWords: () => hasUnsent.value,
    keep: () => ({
      address: address(),
      before: null,
      words: htmlToLines(fields.text).trim() || excerpt(),
    }),
  })
  useLossPreventer(() => {
    const asked = question(fields, open.phase)
    return {
      isDirty: () => hasUnsent.value && asked !== undefined,
      excerpt: excerpt(),
      headline: title(),
      hintText: t('Do you want to discard your changes?', 'mobileApp'),
      ...asked,
      onDiscard() {
        forgetLeft(open.ID)
        uploadApi.value.cancelAll()
        onDiscard()
      },
    }
  })
  onScopeDispose(() => {
    if (hasUnsent.value && open.phase === 'editing' && !userCore.isCleared()) putAside(open)
  })

  /** Nobody needs it any more. */
  function letGo(): void {
    isLetGo.value = true
  }

  return {
    open,
    fields,
    uploadApi,
    input,
    hasContent,
    hasUnsent,
    excerpt,
    letGo,

    /** Fills it with what the member has chosen to change or answer. */
    startWith(start: Partial<Fields>): void {
      Object.assign(fields, start)
      input.forget()
    },

    setText: (html: string | null): void => void (fields.text = html ?? ''),

    /** Whether it can be sent now. The member is asked about files that are not ready, and `send` follows if they are left out. */
    isReady(send: () => unknown): boolean {
      const { isComplete, notReadyAlert } = uploadApi.value
      if (!hasContent.value || isComplete()) return hasContent.value
      void notReadyAlert(send)
      return false
    },

    /** Whether its place is free for something else. The member is asked before words are lost. */
    async mayEnd(text = t('Do you want to discard your changes?', 'mobileApp')): Promise<boolean> {
      if (!hasUnsent.value) return true
      const [cancel, confirm] = [t('Cancel', 'comments'), t('Discard', 'comments')]
      const isSure = await askToConfirm({ headline: title(), text, cancel, confirm, danger: true })
      if (isSure) uploadApi.value.cancelAll()
      return isSure
    },
  }
}
