import type { ProposedBy } from '../../templates/templateRecord'
import { uploads, type UploadApi } from '../../uploads/uploads'
import { createFormInput, type FormInput, type InputOptions } from '../formInput'
import type { KeptInput } from '../useKeptInput'

/** What the fields write to, with its files. `createFormRecord` makes one, and `useKeptInput` keeps it. */
export interface ItemRecord extends KeptInput {
  form: { zubID: number; title?: string; headline?: string; proposedBy?: ProposedBy }
  input: FormInput
  uploadApi: UploadApi
  /** Gives the ticket by which a save attaches the files. */
  prepareFiles: (isDraft: boolean) => Promise<string | null | undefined>
}

/**
 * What a stored item says in each field of its form, but for those named. A field that is missing there would be emptied by every
 * edit.
 */
export type FieldsOf<Form, But extends keyof Form = never> = {
  [Name in Exclude<keyof Form, But>]: Form[Name]
}

interface RecordOptions<Form> extends Omit<InputOptions<Form>, 'uploads'> {
  /** Of the uploads, such as "news/attachement". */
  uploadBase: string
}

/** Everything that the member can say about an item, with its files. `form` is reactive. */
export function createFormRecord<Form extends { zubID: number }>(
  form: Form,
  { uploadBase, ...options }: RecordOptions<NoInfer<Form>>,
) {
  const uploadApi = uploads.getApi(uploadBase, { zubID: form.zubID })
  const input = createFormInput(() => form, { ...options, uploads: uploadApi })
  return { form, input, uploadApi, prepareFiles: uploadApi.prepareFiles }
}
