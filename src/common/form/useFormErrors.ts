import { computed, shallowRef, type Ref } from 'vue'
import { errorHandler } from '@/core/errors/errorHandler'
import { HttpFailure } from '@/core/http/request'
import { t } from '@/i18n/lang'
import { isRecord } from '@/lib/wire'
import { writtenOf } from '../sending/written'

/** What is missing or wrong, in words for the member. */
export type FieldErrors<Field extends string> = Partial<Record<Field, string>>

interface FormErrorsOptions<Field extends string, Fold extends string> {
  /** Its fields, reactive. */
  form: object
  validate: () => FieldErrors<Field>
  /** What shows its errors by itself, such as a checklist, from `check` on. */
  part?: { check: () => void; isBad: () => boolean }
  /** What the member is asked once nothing is missing. */
  mayGoOn?: () => boolean | Promise<boolean>
  /** What the server has refused, by the form's own fields. */
  refusals: (failure: unknown) => FieldErrors<Field>
  /** Says why nothing was saved, if no field does. */
  tellFailure?: (failure: unknown) => void
  invalidText?: () => string | undefined
  /** The folded part that hides one of these errors. */
  foldOf?: (errors: FieldErrors<Field>) => Fold | undefined
}

const dataOf = (failure: unknown) => (isRecord(failure) && isRecord(failure.data) ? failure.data : {})

/** Reads which of the `fields` are too long for the server. */
export function tooLongIn<Field extends string>(fields: readonly Field[]) {
  return (failure: unknown): FieldErrors<Field> => {
    const { error, dataValidation } = dataOf(failure)
    const checked = error === 'validationFailure' && isRecord(dataValidation) ? dataValidation.fields : []
    const errors: FieldErrors<Field> = {}
    for (const one of Array.isArray(checked) ? (checked as unknown[]) : []) {
      const field = isRecord(one) && !one.valid && fields.find((name) => name === one.name)
      if (field) errors[field] = t('The values are too long. Please check the highlighted areas.', 'news')
    }
    return errors
  }
}

function showFailure(failure: unknown): void {
  const isExplained = failure instanceof HttpFailure && failure.field('error') !== 'validationFailure'
  const text = isExplained ? undefined : t('Submit not successful. Please contact the support team.', 'news')
  errorHandler.errorMessage(failure, { text })
}

/** How the form of an item is checked. */
export type FormCheck = ReturnType<typeof useFormErrors>['check']

/** What a form says about its fields: from the first try to save on, and after the server has refused one. */
export function useFormErrors<Field extends string, Fold extends string = never>({
  form,
  validate,
  part,
  mayGoOn = () => true,
  refusals,
  tellFailure = showFailure,
  invalidText,
  foldOf,
}: FormErrorsOptions<Field, Fold>) {
  const openSection = shallowRef<Fold>()
  const formchecked = shallowRef(false)
  const refused: Ref<FieldErrors<Field>> = shallowRef({})
  /** What the form said then. Only another entry in the field itself mends it: the clock and colleagues change others. */
  let said = writtenOf({})
  const isAsRefused = ([field]: [string, unknown]) => writtenOf(form).get(field) === said.get(field)

  const errors = computed((): FieldErrors<Field> => ({
    ...(formchecked.value && validate()),
    ...Object.fromEntries(Object.entries(refused.value).filter(isAsRefused)),
  }))
  const isInvalid = computed(() => part?.isBad() || Object.keys(errors.value).length > 0)
  /** Stands above the button that saves, where it covers no field, until all is mended. */
  const notice = computed(() =>
    isInvalid.value ? (invalidText?.() ?? t('Please check your input.', 'tasks')) : undefined,
  )

  /** The first error comes into view by itself, unless a folded part hides it. */
  function openFold(): void {
    openSection.value = foldOf?.(errors.value) ?? openSection.value
  }

  async function isValid(): Promise<boolean> {
    formchecked.value = true
    refused.value = {}
    part?.check()
    if (isInvalid.value) openFold()
    return !isInvalid.value && mayGoOn()
  }

  function onFailure(failure: unknown): void {
    said = writtenOf(form)
    refused.value = refusals(failure)
    if (Object.keys(refused.value).length) openFold()
    else tellFailure(failure)
  }

  /** The props by which a `FoldSection` is one of the form's folded parts, of which one is open at a time. */
  const fold = (name: Fold) => ({
    open: openSection.value === name,
    lazy: true,
    'onUpdate:open': () => (openSection.value = openSection.value === name ? undefined : name),
  })

  const reasonOf = (failure: unknown) => Object.values<string | undefined>(refusals(failure))[0]

  return { errors, fold, check: { isValid, onFailure, reasonOf, notice } }
}
