import { computed, getCurrentScope, onScopeDispose, ref, shallowReactive, shallowRef } from 'vue'
import { userCore } from '@/core/session/userCore'
import { t } from '@/i18n/lang'
import { askAbout } from '@/shell/form/leaving'
import { useLossPreventer, type LossPreventerOptions } from '@/shell/form/lossPreventer'
import type { OpenDialog } from '@/ui/dialogs/dialogs'
import { useOpenForm, type OpenForm } from '@/ui/fields/openForms'
import { textOnOneLine } from '@/ui/markup/inert'
import { createFormInput } from '../form/formInput'
import { putAside } from '../form/kept/keptForms'
import { forgetLeft } from '../form/kept/leftForms'
import { useKeptInput } from '../form/useKeptInput'
import type { UploadApi } from '../uploads/uploads'
import { hasText, htmlToLines } from './content'

/** What `useThreadField` tells a form of its place. */
export interface WritingPlace {
  /** The thread's address, under which unsent words wait. */
  address: () => string
  dialog?: OpenDialog
  /** The ID of the left form that this one takes up. */
  leftID?: string
  /** Whether the member has begun the next form in the field, while this one is on its way. */
  hasNext: () => boolean
}

interface Written<Target> {
  text: string
  /** What is answered or changed. */
  target?: Target
}

interface WrittenOptions<Target> {
  newUploads: () => UploadApi
  title: () => string
  /** Comes before the thread is left with unsent words. Without a question they simply wait there. */
  question: (written: Written<Target>, phase: OpenForm['phase']) => LossPreventerOptions | undefined
}

export const titlesOf = (files: readonly { title: string }[]) => files.map(({ title }) => title).join(', ')

/**
 * What is written at the foot of a thread, as an open form: from its first word until the server has it. Whoever comes back to the
 * thread goes on with it. While it may have arrived, it is also offered elsewhere.
 */
export function useWrittenForm<Target extends object>(
  place: WritingPlace,
  { newUploads, title, question }: WrittenOptions<Target>,
) {
  const scope = getCurrentScope()
  const openForm = useOpenForm({ hasNext: place.hasNext }, place.dialog)
  const { fields, uploadApi, input } = useKeptInput(
    () => {
      const fields = shallowReactive<Written<Target>>({ text: '', target: undefined })
      const uploadApi = shallowRef(newUploads())
      return { fields, uploadApi, input: createFormInput(() => fields, { uploads: uploadApi, text: 'text' }) }
    },
    { title, thread: place },
  )
  /** It was sent or discarded, or another form has taken over its words. */
  const isOver = ref(false)

  const hasContent = computed(() => {
    const { visible, uploading } = uploadApi.value
    return hasText(fields.text) || visible.length + uploading.length > 0
  })
  /** A file that has failed cannot be sent, but must not be lost unasked either. */
  const hasUnsent = computed(() => {
    const { failed, awaitsPicture } = uploadApi.value
    const hasWords = hasContent.value || failed.length > 0 || awaitsPicture
    return hasWords && !isOver.value && input.hasEntries()
  })

  /** The words by which the member knows it. */
  const excerpt = () =>
    textOnOneLine(fields.text) || titlesOf([...uploadApi.value.uploaded, ...uploadApi.value.unfinished()])

  openForm.describe({
    hasWords: () => hasUnsent.value,
    keep: () => ({ words: htmlToLines(fields.text).trim() || excerpt() }),
  })
  useLossPreventer(() => {
    const asked = question(fields, openForm.phase)
    return {
      isDirty: () => hasUnsent.value && asked !== undefined,
      excerpt: excerpt(),
      headline: title(),
      hintText: t('Do you want to discard your changes?', 'mobileApp'),
      ...asked,
      onDiscard: discard,
    }
  })
  onScopeDispose(() => {
    if (hasUnsent.value && openForm.phase === 'editing' && !userCore.isCleared()) putAside(openForm)
  })

  /** Takes the form off the screen. A request under way goes on, and unsent words wait in `leftForms`. */
  const leave = (): void => scope?.stop()

  function end(): void {
    isOver.value = true
    leave()
  }

  function discard(): void {
    forgetLeft(openForm.ID)
    uploadApi.value.cancelAll()
    end()
  }

  return {
    openForm,
    fields,
    uploadApi,
    input,
    hasContent,
    hasUnsent,
    isBegun: computed(() => hasUnsent.value || fields.target !== undefined),
    isOver,
    excerpt,
    leave,
    end,
    discard,

    /** Begins an answer or an edit. Its text does not count as the member's entry yet. */
    startWith(target: Target, text: string): void {
      Object.assign(fields, { target, text })
      input.forget()
    },

    setText: (html: string | null): void => void (fields.text = html ?? ''),

    /** Whether it can be sent now. The member is asked about files that are not ready, and `send` follows if they are left out. */
    isReadyOrAsks(send: () => unknown): boolean {
      const { isComplete, notReadyAlert } = uploadApi.value
      if (!hasContent.value || isComplete()) return hasContent.value
      // Whoever has left meanwhile finds it waiting.
      void notReadyAlert(() => scope?.active && send())
      return false
    },

    /** Discards the form for another one. The member is asked if there are unsent words; gives false if they go on with these. */
    async giveUp(hintText = t('Do you want to discard your changes?', 'mobileApp')): Promise<boolean> {
      const asked = { headline: title(), excerpt: excerpt(), hintText, stayText: t('Cancel', 'comments') }
      const isFree = !hasUnsent.value || (await askAbout(openForm, asked)) === 'delete'
      if (isFree) discard()
      return isFree
    },
  }
}
