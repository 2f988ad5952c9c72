import { ref } from 'vue'
import { useFormSubmit, type FormSubmitOptions } from '@/common/form/useFormSubmit'
import { failureText } from '@/core/errors/errorHandler'
import { RefusedError } from '@/core/http/answers'
import { isRecord } from '@/lib/wire'

/** A failed change in words: the server's own reason where it gives one. */
export function reasonOf(failure: unknown): string {
  const reason = failure instanceof RefusedError && isRecord(failure.data) && failure.data.reason
  return typeof reason === 'string' && reason ? reason : failureText(failure)
}

/** What the sheets that change a secret share: errors show from the first attempt on, and a failure stays in the sheet. */
export function useSecretForm(options: FormSubmitOptions<unknown>) {
  const submitted = ref(false)
  const failure = ref<unknown>()
  const { submit, isSaving } = useFormSubmit<unknown>({
    ...options,
    isValid() {
      submitted.value = true
      failure.value = undefined
      return options.isValid?.() ?? true
    },
    onFailure: (reason) => (failure.value = reason),
    reasonOf,
  })
  return { submitted, failure, isBusy: isSaving, submit }
}
