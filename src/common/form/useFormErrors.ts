import { computed, shallowRef, watch, type ComputedRef, type WatchSource } from 'vue'
import { errorHandler } from '@/core/errors/errorHandler'
import { HttpFailure } from '@/core/http/request'
import { t } from '@/i18n/lang'
import { isRecord } from '@/lib/wire'

/** What is missing or wrong, in words for the member. */
export type FieldErrors<Field extends string> = Partial<Record<Field, string>>

interface FormErrorsOptions<Field extends string> {
  /** All that the member can mend. A change of it takes back what the server has found too long. */
  input: WatchSource[]
  validate: () => FieldErrors<Field>
  /** The form's fields by the names that the server knows them by. */
  serverFields: Readonly<Record<string, Field>>
  invalidText: () => string
  /** Leads the member to what has to be mended. */
  onInvalid: (errors: FieldErrors<Field>, text: string) => void
}

const dataOf = (failure: unknown) => (isRecord(failure) && isRecord(failure.data) ? failure.data : {})

/** The names of the fields that are too long for the server. None for any other failure. */
export function refusedFields(failure: unknown): string[] {
  const { error, dataValidation } = dataOf(failure)
  const fields = error === 'validationFailure' && isRecord(dataValidation) ? dataValidation.fields : []
  return (Array.isArray(fields) ? fields : []).flatMap((field: unknown) =>
    isRecord(field) && !field.valid && typeof field.name === 'string' ? field.name : [],
  )
}

const tooLongText = () => t('The values are too long. Please check the highlighted areas.', 'news')

/** What a form says about its fields: from the first try to save on, and after the server has refused one. */
export function useFormErrors<Field extends string>(
  options: FormErrorsOptions<Field>,
): {
  errors: ComputedRef<FieldErrors<Field>>
  isValid: () => boolean
  tellFailure: (failure: unknown) => void
} {
  const { input, validate, serverFields, invalidText, onInvalid } = options
  const formchecked = shallowRef(false)
  const refused = shallowRef<Field[]>([])
  watch(input, () => (refused.value = []), { deep: true })

  const errors = computed(() => {
    const found: FieldErrors<Field> = formchecked.value ? { ...validate() } : {}
    for (const field of refused.value) found[field] = tooLongText()
    return found
  })

  return {
    errors,

    isValid(): boolean {
      formchecked.value = true
      refused.value = []
      const isComplete = Object.keys(errors.value).length === 0
      if (!isComplete) onInvalid(errors.value, invalidText())
      return isComplete
    },

    tellFailure(failure: unknown): void {
      refused.value = refusedFields(failure).flatMap((name) => serverFields[name] ?? [])
      if (refused.value.length) {
        onInvalid(errors.value, tooLongText())
        return
      }
      const isExplained = failure instanceof HttpFailure && failure.field('error') !== 'validationFailure'
      const text = isExplained
        ? undefined
        : t('Submit not successful. Please contact the support team.', 'news')
      errorHandler.errorMessage(failure, { text })
    },
  }
}
