/*
 * Runs the support form: the member picks a type, answers the two questions that go with it, may
 * attach files, and sends. The input comes from useKeptInput, and the loss preventer watches it
 * until it has been sent. After sending, `done` switches the screen to its thanks, and a timer
 * then leaves it.
 */
import { computed, onScopeDispose, proxyRefs, reactive, ref } from 'vue'
import { createFormInput } from '@/common/form/formInput'
import { useFormSubmit } from '@/common/form/useFormSubmit'
import { useKeptInput } from '@/common/form/useKeptInput'
import { tellLostFiles } from '@/common/uploads/uploadFailure'
import { router } from '@/core/navigation/router'
import { t } from '@/i18n/lang'
import { useLossPreventer } from '@/shell/form/lossPreventer'
import { useScreen } from '@/shell/screen/useScreen'
import { feedbackApi, type FeedbackType } from './feedbackApi'

/** The soft keyboard hands over the word that it is still composing only after the field has lost the focus. */
const KEYBOARD_DELAY_MS = 500
const THANKS_MS = 2000

/**
 * The pair goes with the fields `t1` and `t2` in that order. The switch covers every FeedbackType,
 * so a new type needs a case here.
 */
function questionsOf(type: FeedbackType, zubType: string): [t1: string, t2: string] {
  switch (type) {
    case 'question':
      return [t('What were you trying to do?', 'feedback'), t('Which questions occurred?', 'feedback')]
    case 'error':
      return [t('Please describe the error', 'feedback'), t('Further details about the error', 'feedback')]
    case 'improve':
      return [
        t('Which improvement do you suggest?', 'feedback', { '%title': zubType }),
        t('What is the problem you want to solve with it?', 'feedback', { '%title': zubType }),
      ]
  }
}

function createForm() {
  const form = reactive({ type: undefined as FeedbackType | undefined, t1: '', t2: '' })
  const attachments = ref<File[]>([])
  // Names stand in for the files in the input's comparison and in its `part`; the File objects
  // themselves stay in `attachments`.
  const files = () => attachments.value.map(({ name }) => name)
  const input = createFormInput(() => form, {
    beside: () => ({ files: files() }),
    // Those of the browser end with the page.
    part: { read: files, put: tellLostFiles },
  })
  return { form, attachments, input }
}

export function useFeedbackCtrl() {
  const { form, attachments, input } = useKeptInput(createForm)
  const done = ref(false)
  const progress = ref(0)
  // The timer that calls `leave` is not cleared. Without this flag it would navigate away from
  // whatever screen the member has gone to in the meantime.
  let isOpen = true
  onScopeDispose(() => (isOpen = false))

  function leave(): void {
    if (!isOpen) return
    // Opened by its address, the screen has nothing behind it.
    if (router.options.history.state.back) router.back()
    else void router.replace('/home')
  }

  // The type is not among the fields: a choice without any text or file is no loss.
  useLossPreventer({ isDirty: () => !done.value && ['t1', 't2', 'files'].some(input.hasChanged) })
  const { submit, isSaving: isSending } = useFormSubmit({
    async send() {
      // A second attempt must not start with the progress of the failed one.
      progress.value = 0
      await new Promise((resolve) => setTimeout(resolve, KEYBOARD_DELAY_MS))
      // Read after the pause, as are the texts below; read before it, they would lack the word
      // that the keyboard hands over late.
      const { type } = form
      if (type)
        await feedbackApi.submitFeedback(
          { ...form, attachments: attachments.value, type },
          (part) => (progress.value = part),
        )
    },
    leave() {
      // Set before the timer starts: it ends the loss preventer's question and takes the send
      // action off the screen, so nothing can be sent twice during the thanks.
      done.value = true
      setTimeout(leave, THANKS_MS)
      return false
    },
  })

  const { zubType } = useScreen(() => ({
    title: t('Support', 'feedback'),
    back: true,
    action: !done.value && { run: submit, busy: isSending.value, disabled: !form.type },
  }))

  // Undefined until a type has been chosen.
  const questions = computed(() => form.type && questionsOf(form.type, zubType.value))

  return proxyRefs({ form, attachments, questions, done, isSending, progress })
}
