import type { Ref } from 'vue'
import type { UploadApi } from '../uploads/uploads'
import { createFormInput, filesIn, type FormInput, type InputOptions } from './formInput'
import { createFormUploads } from './formUploads'
import type { KeptInput } from './useKeptInput'

/** What the fields write to, with its files. `createFormRecord` makes one, and `useKeptInput` keeps it. */
export interface ItemRecord extends KeptInput {
  form: { zubID: number; title?: string; headline?: string }
  input: FormInput
  uploadApi: Readonly<Ref<UploadApi>>
  prepareFiles: (isDraft: boolean) => Promise<string | null | undefined>
}

interface RecordOptions extends Omit<InputOptions, 'beside'> {
  /** Of the uploads, such as "news/attachement". */
  uploadBase: string
}

/** Everything that the member can say about an item, with its files. `form` is reactive. */
export function createFormRecord<Form extends { zubID: number }>(
  form: Form,
  { uploadBase, ...options }: RecordOptions,
) {
  const files = createFormUploads(uploadBase, { zubID: form.zubID })
  return {
    form,
    input: createFormInput(() => form, {
      ...options,
      beside: () => ({ files: filesIn(files.uploadApi.value) }),
    }),
    ...files,
  }
}
