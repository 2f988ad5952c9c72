import { computed, onScopeDispose, proxyRefs, reactive, ref } from 'vue'
import { createOnce } from '@/common/form/sendOnce'
import { useFormSubmit } from '@/common/form/useFormSubmit'
import { router } from '@/core/navigation/router'
import { t } from '@/i18n/lang'
import { useKeptInput } from '@/shell/form/keptInput'
import { useLossPreventer } from '@/shell/form/lossPreventer'
import { useScreen } from '@/shell/screen/useScreen'
import { feedbackApi, type FeedbackType } from './feedbackApi'

/** The soft keyboard hands over the word that it is still composing only after the field has lost the focus. */
const KEYBOARD_DELAY_MS = 500
const THANKS_MS = 2000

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

interface FeedbackForm {
  type?: FeedbackType
  t1: string
  t2: string
  attachments: File[]
}

export function useFeedbackCtrl() {
  const { input: form, reopen } = useKeptInput(() =>
    reactive<FeedbackForm>({ t1: '', t2: '', attachments: [] }),
  )
  const done = ref(false)
  const progress = ref(0)
  let isOpen = true
  onScopeDispose(() => (isOpen = false))

  function leave(): void {
    if (!isOpen) return
    // Opened by its address, the screen has nothing behind it.
    if (router.options.history.state.back) router.back()
    else void router.replace('/home')
  }

  useLossPreventer({
    isDirty: () => !done.value && [form.t1, form.t2, form.attachments].some(({ length }) => length > 0),
  })
  const sendOnce = createOnce({
    contents: () => form,
    save: async () =>
      form.type &&
      feedbackApi.submitFeedback({ ...form, type: form.type }, (fraction) => (progress.value = fraction)),
  })
  const { submit, isSaving: isSending } = useFormSubmit({
    reopen,
    async send() {
      progress.value = 0
      await new Promise((resolve) => setTimeout(resolve, KEYBOARD_DELAY_MS))
      await sendOnce()
    },
    leave() {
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

  const questions = computed(() => form.type && questionsOf(form.type, zubType.value))

  return proxyRefs({ form, questions, done, isSending, progress })
}
