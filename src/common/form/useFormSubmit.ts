import { computed, getCurrentScope, toValue, watch, type MaybeRefOrGetter } from 'vue'
import { LostAnswer } from '@/core/errors/lostAnswer'
import { useAction } from '@/core/errors/useAction'
import { WordedFailure } from '@/core/errors/WordedFailure'
import { t } from '@/i18n/lang'
import { within } from '@/lib/within'
import { useSentForm, type SentFormOptions } from '@/shell/form/sentForm'
import { DialogDismissed } from '@/ui/dialogs/DialogDismissed'
import { useOpenForm } from '@/ui/fields/openForms'
import type { AttachmentRecord } from '../attachments/attachmentRecord'
import type { FormTemplates } from '../templates/form/useFormTemplates'
import { lookForFiles } from '../uploads/uploadFailure'
import type { UploadApi } from '../uploads/uploads'
import { createOnce, type OnceOptions } from './sendOnce'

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

export type FormSubmitOptions<Saved, Found = never> = Omit<OnceOptions<Saved, Found>, 'doubt'> &
  Steps<Saved | Found> &
  FileOptions<Saved | Found>

/** On a slow line, a new phone takes this long to read what a form is filled with. */
const LONGEST_FILLING_MS = 20_000

/** What fills the form may never come. It still does so if it comes later. */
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
  const { input, isValid = () => true, uploads, onFailure, templates, onSaved, leave } = options
  const form = useOpenForm()
  form.files = () => toValue(uploads)?.chosen() ?? []
  const sendOnce = createOnce({ ...options, doubt: form }, getCurrentScope(), (late, lost) => {
    if (!onSaved || isBusy.value) return
    lost.takeBack?.()
    onSaved(late)
  })
  let saved: Saved | Found

  const { run, isBusy } = useAction(async () => {
    // If only the way out has failed, the next try must not save a second item.
    if (form.phase !== 'saved') {
      saved = await sendForm(async () => {
        await templates?.whenDraftSaved()
        return sendOnce()
      }).catch((failure: unknown) => {
        if (failure instanceof LostAnswer) toValue(uploads)?.noteLostSave()
        throw failure
      })
      void templates?.finish()
      onSaved?.(saved)
      compareFiles(saved)
    }
    if (form.phase === 'saved' && (await leave?.(saved)) === false) form.phase = 'open'
  }, onFailure)
  const sendForm = useSentForm(options)
  const taking = useAction(async (step: () => unknown) => {
    if ((await step()) === false) throw new DialogDismissed('not to be sent')
  }, onFailure)
  const isSaving = computed(() => isBusy.value || ['waiting', 'checking', 'drafting'].includes(form.phase))

  function compareFiles(saved: Saved | Found): void {
    const { ticket, visible = [], before = [] } = toValue(uploads) ?? {}
    if (ticket) lookForFiles(visible, before, () => options.storedFiles?.(saved))
  }

  /** Whether the form is still to be sent after this step. It may have been left, or "Send" been called off. */
  async function goThrough(phase: 'waiting' | 'checking', step: () => unknown): Promise<boolean> {
    form.phase = phase
    // Called off, it must not hold up the next try, since it may never end.
    const calledOff = new Promise((resolve) =>
      watch(
        () => form.phase !== phase,
        () => resolve(false),
        { once: true, flush: 'sync' },
      ),
    )
    const isFine = await taking.run(() => Promise.race([step(), calledOff]))
    if (form.phase !== phase) return false
    form.phase = 'open'
    return isFine
  }

  /** Never rejects. */
  async function submit(): Promise<void> {
    if (isSaving.value) return
    const isSaved = form.phase === 'saved'
    // Sent any earlier, the form would lack what it is about to be filled with.
    const filling = isSaved ? undefined : input?.whenFilled?.()
    if (filling && !(await goThrough('waiting', () => untilFilled(filling)))) return
    if (!isSaved && !(await goThrough('checking', isValid))) return
    const uploadApi = toValue(uploads)
    if (isSaved || !uploadApi || uploadApi.isComplete()) await run()
    else await uploadApi.notReadyAlert(submit)
  }

  return { submit, isSaving }
}
