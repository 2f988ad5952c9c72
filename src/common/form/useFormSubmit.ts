import { computed, getCurrentScope, toValue, watch, type MaybeRefOrGetter } from 'vue'
import { LostAnswer } from '@/core/errors/lostAnswer'
import { useAction } from '@/core/errors/useAction'
import { WordedFailure } from '@/core/errors/WordedFailure'
import { t } from '@/i18n/lang'
import { within } from '@/lib/within'
import { useSentForm, type SentFormOptions } from '@/shell/form/sentForm'
import { dialogs } from '@/ui/dialogs/dialogs'
import { openForms, useOpenForm } from '@/ui/fields/openForms'
import type { AttachmentRecord } from '../attachments/attachmentRecord'
import type { FormTemplates } from '../templates/form/useFormTemplates'
import { lookForFiles } from '../uploads/lookForFiles'
import type { UploadApi } from '../uploads/uploads'
import { saysSame } from '../sending/written'
import { createOnce, type OnceOptions } from '../sending/sendOnce'
import { offerToCopy } from './kept/keptForms'
import { forgetLeft } from './kept/leftForms'
import { wordsIn } from './kept/wordsIn'

/** A form with files says where they are stored, since a server may save it without them. */
type FileOptions<Saved> =
  | { uploads?: undefined; storedFiles?: undefined }
  | {
      /** The member is asked before a file that is still on its way, or has failed, is left out. */
      uploads: MaybeRefOrGetter<UploadApi | undefined>
      /** Reads which files the server has from the form, so that the member hears of those that are missing. */
      storedFiles: (saved: Saved) => Promise<readonly AttachmentRecord[] | undefined> | undefined
    }

interface Steps<Saved> extends SentFormOptions {
  /** Marks what has to be mended, and leads the member there. */
  isValid?: () => boolean | Promise<boolean>
  /** By default the error dialog. The form holds everything, and can be sent again. */
  onFailure?: (failure: unknown) => void
  /** For a form with drafts: a draft save that is under way ends first, and the draft goes. */
  templates?: Pick<FormTemplates, 'whenDraftSaved' | 'finish'>
  /** Tells others of what was saved. The member may have left the form by now. */
  onSaved?: (saved: Saved) => unknown
  /** Leads on from the form, unless the member has left it. False when it stays open, to be saved again. */
  leave?: (saved: Saved) => unknown
}

export type FormSubmitOptions<Saved, Found = never> = Omit<OnceOptions<Saved, Found>, 'holder'> &
  Steps<Saved | Found> &
  FileOptions<Saved | Found>

/** On a slow line, a new phone takes this long to read what a form is filled with. */
const LONGEST_FILLING_MS = 20_000

/** Calls the save off after `LONGEST_FILLING_MS`. The form is filled all the same if that comes later. */
async function untilFilled(filling: Promise<boolean>): Promise<boolean> {
  const isFilled = await within(LONGEST_FILLING_MS, filling)
  if (isFilled !== undefined) return isFilled
  throw new WordedFailure(t('This has not been saved. What you have entered is still here.', 'mobileApp'))
}

/**
 * How a form is saved: checked, sent once, also after a lost answer, and let go only after the server has it. From then on
 * until it is left, and while it is being sent, it takes no input.
 */
export function useFormSubmit<Saved, Found = never>(options: FormSubmitOptions<Saved, Found>) {
  const { isValid = () => true, uploads, templates, onSaved, leave } = options
  const form = useOpenForm({
    files: () => toValue(uploads)?.chosen() ?? [],
    excerpt: options.excerpt ?? (() => (form.dialog && wordsIn(form.dialog).split('\n')[0]) ?? ''),
  })
  const scope = getCurrentScope()
  const sendOnce = createOnce(
    { ...options, holder: form },
    { onLate: endLate, onOutrun: () => (isOutrun = true) },
  )
  const sendForm = useSentForm(options)
  let saved: Saved | Found
  let isOutrun = false

  /**
   * It has turned out to have arrived. Whoever has not gone on in the form since is done with it, also if it waits in a thread. A
   * question or a picker above it is finished first.
   */
  function endLate(): void {
    const { tried } = form
    const isFree = () => !isBusy.value && form.phase === 'editing' && (!leave || dialogs.top === form.dialog)
    function end(): void {
      // A secret is in no `contents`, but `findOut` speaks of what the form says now.
      const isAsSent = form.contents ? saysSame(form.contents(), tried?.said) : options.findOut
      if (form.tried !== tried || !isAsSent) return
      forgetLeft(form.ID)
      if (openForms.has(form)) void run(true)
    }
    if (isFree()) end()
    else if (scope?.active) scope.run(() => watch(isFree, end, { once: true }))
  }

  /** Whether all files are there, or the member leaves out the others. */
  async function hasFiles(): Promise<boolean> {
    const uploadApi = toValue(uploads)
    let isReady = !uploadApi || uploadApi.isComplete()
    if (!isReady) await uploadApi?.notReadyAlert(() => (isReady = true))
    return isReady
  }

  async function check(): Promise<void> {
    // Sent any earlier, the form would lack what it is about to be filled with.
    const filling = form.whenFilled?.()
    if (filling) await form.prepare('waiting', () => untilFilled(filling))
    await form.prepare('checking', isValid)
    await form.prepare('checking', hasFiles)
  }

  async function send(): Promise<Saved | Found> {
    await templates?.whenDraftSaved()
    isOutrun = false
    return sendOnce().catch((failure: unknown) => {
      if (failure instanceof LostAnswer) toValue(uploads)?.noteLostSave()
      throw failure
    })
  }

  const { run, isBusy } = useAction(async (hasArrived?: true) => {
    // If only the way out has failed, the next try must not save a second item.
    if (form.phase !== 'saved') {
      if (!hasArrived) await check()
      saved = await sendForm(send)
      if (isOutrun) offerToCopy(form)
      void templates?.finish()
      onSaved?.(saved)
      const { ticket, visible = [], before = [] } = toValue(uploads) ?? {}
      if (ticket) lookForFiles(form.excerpt?.() ?? '', visible, before, () => options.storedFiles?.(saved))
    }
    if (form.phase === 'saved' && (await leave?.(saved)) === false) form.editOn()
  }, options.onFailure)
  const isSaving = computed(() => isBusy.value || form.phase === 'drafting')

  /** Never rejects. */
  async function submit(): Promise<void> {
    if (!isSaving.value) await run()
  }

  return { submit, isSaving }
}
