import { computed, getCurrentScope, ref } from 'vue'
import { useItemAction, type ItemAction } from '@/common/item/useItemAction'
import { errorHandler, failureText } from '@/core/errors/errorHandler'
import { RefusedError } from '@/core/http/answers'
import { isRecord } from '@/lib/wire'

/** A failed change in words: the server's own reason where it gives one. */
export function reasonOf(failure: unknown): string {
  const reason = failure instanceof RefusedError && isRecord(failure.data) && failure.data.reason
  return typeof reason === 'string' && reason ? reason : failureText(failure)
}

/** What the sheets that change a secret share: errors show from the first attempt on, and a failure stays in the sheet. */
export function useSecretForm(isValid: () => boolean, action: ItemAction<void, true, unknown>) {
  const submitted = ref(false)
  const failure = ref<unknown>()
  const scope = getCurrentScope()
  const change = useItemAction({ ...action, isForm: true }, (reason) => {
    failure.value = reason
    // Whoever has put the sheet away does not see what it says.
    if (!scope?.active) errorHandler.errorMessage(reason, { text: reasonOf(reason) })
  })

  function submit(): void {
    submitted.value = true
    failure.value = undefined
    if (isValid()) void change.run()
  }

  return { submitted, failure, isBusy: computed(() => change.isBusy), submit }
}
