import { toValue, type MaybeRefOrGetter } from 'vue'
import { routeParams } from '@/core/navigation/routeParams'
import { useOpenForm } from '@/ui/fields/openForms'
import type { TemplateRecord } from '../templates/templateRecord'
import type { UploadApi } from '../uploads/uploads'
import type { FormInput } from './formInput'
import { forgetLeft, leftForms, type KeptInput } from './leftForms'

/** What is entered beside the fields, such as a checklist. */
export interface LastingPart {
  read(): object | undefined
  put(stored: object): void
}

interface LastingInput<Form extends object> {
  /** Reactive. Its fields have the names that `input` knows them by. */
  form: Form
  input: FormInput
  uploadApi?: MaybeRefOrGetter<UploadApi>
  part?: LastingPart
  /** The draft that the form goes on with. */
  draft?: () => TemplateRecord | undefined
}

/**
 * Keeps what the member enters in the calling form, with its files, also beyond the end of the app. The function returned
 * puts in what an earlier run has left. Call it when the form is filled.
 */
export function useLastingInput<Form extends object>({
  form,
  input,
  uploadApi,
  part,
  draft = () => undefined,
}: LastingInput<Form>): () => void {
  const open = useOpenForm()
  const continued = draft()?.ID
  const left = leftForms.value.find(
    ({ ID, draft: drafted }) => ID === routeParams.get('reopened') || (drafted && drafted.ID === continued),
  )
  /** Also a field that is as it was again, since the draft may be older. */
  const entered: Partial<Form> = {}

  open.keep = (): KeptInput => {
    Object.assign(entered, input.own(form))
    for (const name in entered) entered[name] = form[name]
    return {
      fields: entered,
      part: part?.read(),
      files: toValue(uploadApi)?.toKeep(),
      draft: draft(),
      isInDoubt: input.isInDoubt.value || open.phase !== 'open',
    }
  }

  return function restore() {
    if (!left) return
    left.attach = (picture) => toValue(uploadApi)?.attach(picture)
    Object.assign(form, left.fields)
    if (left.part) part?.put(left.part)
    if (left.files) toValue(uploadApi)?.restore(left.files)
    input.isInDoubt.value ||= left.isInDoubt ?? false
    forgetLeft(left.ID)
  }
}
