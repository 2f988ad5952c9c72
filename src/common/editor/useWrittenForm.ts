import { computed, onScopeDispose, type ShallowRef } from 'vue'
import { userCore } from '@/core/session/userCore'
import { useLossPreventer, type LossPreventerOptions } from '@/shell/form/lossPreventer'
import type { OpenDialog } from '@/ui/dialogs/dialogs'
import { isOnItsWay, useOpenForm } from '@/ui/fields/openForms'
import { textOnOneLine } from '@/ui/markup/inert'
import { createFormInput, filesIn } from '../form/formInput'
import { putAside } from '../form/keptForms'
import { leftForms, type LeftForm } from '../form/leftForms'
import { useKeptInput } from '../form/useKeptInput'
import type { UploadApi } from '../uploads/uploads'
import { hasText, htmlToLines } from './content'

interface WrittenOptions<Fields> {
  create: () => { fields: Fields; uploadApi: ShallowRef<UploadApi> }
  title: () => string
  /** Where its thread is. What was sent there, and has come back, is taken up by the next form that is `free` for it. */
  address: string
  isFree: boolean
  /** What is asked before words are left that have not been sent. They wait in the thread. */
  question: (fields: Fields) => LossPreventerOptions
  /** Whether the next one has been begun in its place, which takes that while this one is on its way. */
  hasNext: () => boolean
  dialog?: OpenDialog
}

/** What has been sent at an address and then left. */
export const leftAt = (address: string): LeftForm | undefined =>
  leftForms.value.find((left): left is LeftForm => left.kind === 'thread' && left.address === address)

export const titlesOf = (files: readonly { title: string }[]) => files.map(({ title }) => title).join(', ')

/** What is written at the foot of a thread, as an open form: from its first word until the server has it. */
export function useWrittenForm<Fields extends { text: string }>({
  create,
  title,
  address,
  isFree,
  question,
  hasNext,
  dialog,
}: WrittenOptions<Fields>) {
  const open = useOpenForm(dialog)
  const { left, fields, uploadApi, input } = useKeptInput(
    () => {
      const made = create()
      const beside = () => ({ files: filesIn(made.uploadApi.value) })
      return { ...made, input: createFormInput(() => made.fields, { beside }) }
    },
    { kind: 'thread', title, leftID: isFree ? leftAt(address)?.ID : undefined },
  )

  const hasContent = computed(() => {
    const { visible, uploading } = uploadApi.value
    return hasText(fields.text) || visible.length + uploading.length > 0
  })
  /** A file that has failed cannot be sent, but must not be lost unasked either. */
  const hasUnsent = computed(() => {
    const { failed, awaitsPicture } = uploadApi.value
    const holdsAnything = hasContent.value || failed.length > 0 || awaitsPicture
    return open.question !== undefined && holdsAnything && input.hasEntries()
  })
  /** The words by which the member knows it. */
  const excerpt = () =>
    textOnOneLine(fields.text) || titlesOf([...uploadApi.value.uploaded, ...uploadApi.value.unfinished()])

  /** It may have arrived, or been left on its way. From then on it is kept like any other form, and not in its thread. */
  const wasSent = computed(() => left !== undefined || open.isInDoubt === true)

  const { keep } = open
  open.keep = () => ({
    ...keep?.(),
    address,
    before: null,
    words: htmlToLines(fields.text).trim() || excerpt(),
  })
  open.hasNext = hasNext
  const { unWatch: letGo } = useLossPreventer(() => {
    const isSent = isOnItsWay(open)
    return {
      isDirty: () => hasUnsent.value,
      excerpt: excerpt(),
      ...question(fields),
      ...(isSent && { saveDraft: undefined }),
      isKept: !wasSent.value && !isSent,
    }
  })

  onScopeDispose(() => {
    if (wasSent.value && hasUnsent.value && open.phase === 'open' && !userCore.isCleared()) putAside(open)
  })

  return {
    open,
    wasSent,
    fields,
    uploadApi,
    input,
    hasContent,
    hasUnsent,
    excerpt,
    /** Nobody needs it any more. */
    letGo,
  }
}
