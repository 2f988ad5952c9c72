import type { Ref } from 'vue'
import type { UploadApi } from '../uploads/uploads'
import { createFormInput, filesIn, type FormInput } from './formInput'
import { createFormUploads } from './formUploads'
import type { KeptInput } from './useKeptInput'

/** What the fields write to, with its files. `createFormRecord` makes one, and `useKeptInput` keeps it. */
export interface ItemRecord extends KeptInput {
  form: { zubID: number; title?: string; headline?: string }
  input: FormInput
  uploadApi: Readonly<Ref<UploadApi>>
  prepareFiles: (isDraft: boolean) => Promise<string | null | undefined>
}

interface RecordOptions<Form> {
  /** Of the uploads, such as "news/attachement". */
  uploadBase: string
  /** The field with the rich text. A template's text goes above what the member has written there. */
  text: keyof Form & string
  /** Fields that mean something only together. */
  choice?: readonly (keyof Form & string)[]
  /** Makes the fields keep to the member's rights. */
  demand?: () => unknown
}

/** Everything that the member can say about an item, with its files. `form` is reactive. */
export function createFormRecord<Form extends { zubID: number }>(
  form: Form,
  { uploadBase, ...options }: RecordOptions<Form>,
) {
  const files = createFormUploads(uploadBase, { zubID: form.zubID })
  return {
    form,
    input: createFormInput(() => form, {
      ...options,
      beside: () => ({ files: filesIn(files.uploadApi.value) }),
    }),
    uploadApi: files.uploadApi,
    adopt: files.adopt,
    /** Gives the ticket by which a save attaches the files. */
    prepareFiles: (isDraft: boolean) => files.ticketFor({ isDraft }),
  }
}
