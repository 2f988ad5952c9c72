import { computed, onScopeDispose, ref, toRef, watch, type Ref, type ShallowRef } from 'vue'
import { userCore } from '@/core/session/userCore'
import { t } from '@/i18n/lang'
import { useLossPreventer, type LossPreventerOptions } from '@/shell/form/lossPreventer'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import type { OpenDialog } from '@/ui/dialogs/dialogs'
import { useOpenForm } from '@/ui/fields/openForms'
import { textOnOneLine } from '@/ui/markup/inert'
import { createFormInput } from '../form/formInput'
import { putAside } from '../form/keptForms'
import { forgetLeft, leftForms, type LeftForm } from '../form/leftForms'
import { useKeptInput } from '../form/useKeptInput'
import { useDeviceDraft, type DeviceDraft, type WaitingText } from '../uploads/deviceDraft'
import type { UploadApi } from '../uploads/uploads'
import { hasText, htmlToLines } from './content'

/** Where it is written. */
export interface WritingPlace {
  dialog?: OpenDialog
  /** Whether the next one has been begun there, which takes the place while this one is on its way. */
  hasNext?: () => boolean
  /** The member has left by "Discard". */
  onDiscard?: () => unknown
}

interface WrittenOptions<Fields, Context extends object>
  extends WritingPlace, Pick<WaitingText<Context>, 'resume'> {
  create: () => { fields: Fields; uploadApi: ShallowRef<UploadApi> }
  title: () => string
  /** That of the thread. */
  address: string
  /** The thread's. */
  draft: DeviceDraft<Context>
  /** What the text belongs to, as the draft keeps it. */
  context: (fields: Fields) => Context
  /** Whether it goes on with what waits in the thread. */
  isFree?: boolean
  /** How the member is asked before words are left that have not been sent. */
  question?: () => LossPreventerOptions
}

/** What has been sent at an address, and has come back. */
export const leftAt = (address: string): LeftForm | undefined =>
  leftForms.value.find((left): left is LeftForm => left.kind === 'thread' && left.address === address)

/** Has a place that is free go on with it. */
export function whenBack(address: string, isFree: () => boolean, goOn: () => unknown): void {
  const isWaiting = () => isFree() && leftAt(address) !== undefined
  watch(isWaiting, (isTrue) => isTrue && goOn(), { immediate: true })
}

export const titlesOf = (files: readonly { title: string }[]) => files.map(({ title }) => title).join(', ')

/** The words and files in a field at the foot of a thread. */
export function useWords(text: Readonly<Ref<string>>, uploadApi: Readonly<Ref<UploadApi>>) {
  const hasContent = computed(() => {
    const { visible, uploading } = uploadApi.value
    return hasText(text.value) || visible.length + uploading.length > 0
  })
  return {
    hasContent,
    /** A file that has failed cannot be sent, but must not be lost unasked either. */
    hasUnsent: computed(
      () => hasContent.value || uploadApi.value.failed.length > 0 || uploadApi.value.awaitsPicture,
    ),

    /** Whether they can be sent now. The member is asked about files that are not ready, and `send` follows if they are left out. */
    isReady(send: () => unknown): boolean {
      const { isComplete, notReadyAlert } = uploadApi.value
      if (!hasContent.value || isComplete()) return hasContent.value
      void notReadyAlert(send)
      return false
    },
  }
}

/**
 * What is written at the foot of a thread, as an open form: from its first word until the server has it. What has only been
 * typed is kept in the thread's draft. Once it is sent, it is kept like any other form, and the draft takes the next one.
 */
export function useWrittenForm<Fields extends { text: string }, Context extends object>({
  create,
  title,
  address,
  draft,
  context,
  resume,
  isFree = true,
  question,
  dialog,
  hasNext = () => false,
  onDiscard,
}: WrittenOptions<Fields, Context>) {
  const open = useOpenForm({ hasNext }, dialog)
  const { left, fields, uploadApi, input } = useKeptInput(
    () => {
      const made = create()
      return { ...made, input: createFormInput(() => made.fields, { uploads: made.uploadApi }) }
    },
    { kind: 'thread', title, leftID: isFree ? leftAt(address)?.ID : undefined },
  )

  const text = toRef<{ text: string }, 'text'>(fields, 'text')
  const words = useWords(text, uploadApi)
  const hasUnsent = computed(() => open.question !== undefined && words.hasUnsent.value && input.hasEntries())
  /** The words by which the member knows it. */
  const excerpt = () =>
    textOnOneLine(text.value) || titlesOf([...uploadApi.value.uploaded, ...uploadApi.value.unfinished()])

  const wasSent = ref(left !== undefined)
  const goOn = useDeviceDraft(
    () => draft,
    { text, uploadApi, hasUnsent, context: () => context(fields), resume },
    () => wasSent.value,
  )

  open.describe({
    keep: () => ({ address, before: null, words: htmlToLines(text.value).trim() || excerpt() }),
  })
  const { unWatch: letGo } = useLossPreventer(() => ({
    isDirty: () => hasUnsent.value,
    excerpt: excerpt(),
    headline: title(),
    hintText: t('Do you want to discard your changes?', 'mobileApp'),
    ...question?.(),
    isKept: !wasSent.value,
    onDiscard() {
      forgetLeft(open.ID)
      if (!wasSent.value) draft.remove()
      onDiscard?.()
    },
  }))
  onScopeDispose(() => {
    if (wasSent.value && hasUnsent.value && open.phase === 'editing' && !userCore.isCleared()) putAside(open)
  })

  /** From here on it is kept like any other form. */
  function leaveDraft(): void {
    if (!wasSent.value) draft.remove()
    wasSent.value = true
  }

  return {
    open,
    wasSent,
    fields,
    text,
    uploadApi,
    input,
    hasContent: words.hasContent,
    hasUnsent,
    excerpt,
    /** Resolves once it has taken up what waits in the thread. */
    whenResumed: isFree && !left ? goOn() : Promise.resolve(),
    leaveDraft,

    /** Fills it with what the member has chosen to change or answer. */
    startWith(start: Partial<Fields>): void {
      Object.assign(fields, start)
      input.forget()
    },

    /** Whether it goes out now. See `isReady`. */
    goesOut(send: () => unknown): boolean {
      const isReady = words.isReady(send)
      if (isReady) leaveDraft()
      return isReady
    },

    /** Whether its place is free for something else. The member is asked before words are lost. */
    async mayEnd(question = t('Do you want to discard your changes?', 'mobileApp')): Promise<boolean> {
      if (!hasUnsent.value) return true
      const [cancel, confirm] = [t('Cancel', 'comments'), t('Discard', 'comments')]
      const isSure = await askToConfirm({ headline: title(), text: question, cancel, confirm, danger: true })
      if (isSure) letGo()
      return isSure
    },

    /** Nobody needs it any more. */
    letGo,
  }
}
