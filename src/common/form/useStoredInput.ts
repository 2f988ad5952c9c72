import { toValue, type MaybeRefOrGetter } from 'vue'
import { useOpenForm } from '@/ui/fields/openForms'
import type { TemplateRecord } from '../templates/templateRecord'
import type { UploadApi } from '../uploads/uploads'
import type { FormInput } from './formInput'
import { readAddress } from './keptForms'
import { forgetLeft, leftForms, type KeptInput } from './leftForms'

/** What is entered beside the fields, such as a checklist. */
export interface InputPart {
  read(): object | undefined
  put(stored: object): void
}

export interface StoredInput<Form extends object = object> {
  /** Reactive. Its fields have the names that `input` knows them by. */
  form: Form
  input: FormInput
  uploadApi?: MaybeRefOrGetter<UploadApi>
  part?: InputPart
  /** The draft that the form goes on with. */
  draft?: () => TemplateRecord | undefined
}

/**
 * Keeps what the member enters in the calling form, with its files, also beyond the end of the app. The function returned
 * puts in what an earlier run has left. Call it when the form is filled.
 */
export function useStoredInput<Form extends object>({
  form,
  input,
  uploadApi,
  part,
  draft = () => undefined,
}: StoredInput<Form>): () => void {
  const open = useOpenForm()
  const { reopened, ...way } = readAddress()
  const continued = draft()?.ID
  const left = leftForms.value.find(
    ({ ID, draft: drafted }) => ID === reopened || (drafted && drafted.ID === continued),
  )
  const keepLive = open.keep
  /** Also a field that is as it was again, since the draft may be older. */
  const entered: Partial<Form> = {}

  open.keep = (): KeptInput => {
    for (const name in form) if (input.hasChanged(name)) entered[name] = form[name]
    for (const name in entered) entered[name] = form[name]
    return {
      ...way,
      ...keepLive?.(),
      fields: entered,
      part: part?.read(),
      files: toValue(uploadApi)?.toKeep(),
      draft: draft(),
      isInDoubt: input.isInDoubt.value || open.phase !== 'open',
    }
  }

  return function restore() {
    if (!left) return
    Object.assign(form, left.fields)
    if (left.part) part?.put(left.part)
    if (left.files) toValue(uploadApi)?.restore(left.files)
    input.isInDoubt.value ||= left.isInDoubt ?? false
    forgetLeft(left.ID)
  }
}
