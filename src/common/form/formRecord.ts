import type { Ref } from 'vue'
import type { AttachmentRecord } from '../attachments/attachmentRecord'
import type { UploadApi } from '../uploads/uploads'
import type { UploadSubject } from '../uploads/uploadWire'
import { createFormInput, filesIn, type FormInput } from './formInput'
import { createFormUploads } from './formUploads'
import { keepReach, ownInput, type Addressed } from './ownInput'
import { createTextMerger } from './templateText'
import type { InputPart } from './useStoredInput'

/** What the fields write to, with its files. `createFormRecord` makes one. */
export interface ItemRecord {
  form: { zubID: number; title?: string; headline?: string }
  input: FormInput
  uploadApi: Readonly<Ref<UploadApi>>
  prepareFiles: (isDraft: boolean) => Promise<string | null | undefined>
  part?: InputPart
}

interface RecordOptions<Form> {
  /** Of the uploads, such as "news/attachement". */
  uploadBase: string
  /** The field with the rich text. A template's text goes above what the member has written there. */
  text: keyof Form
  /** Fields that mean something only together. */
  choice?: readonly (keyof Form & string)[]
  /** Further fields in which the member may have written before a template comes. */
  own: readonly (keyof Form)[]
}

/**
 * Where what fills the form comes from: the address, the edited item, a draft or the zub's default template, or else a
 * template that the member has chosen, to go on with or to start anew. Right before it is saved, the edited item comes once
 * more: as it is now, or as what lies behind the draft of its edit.
 */
export type Filling = 'given' | 'chosen' | 'anew' | 'now' | 'behind'

/** The files of a stored item, as `FormUploads.adopt` takes them over. */
export interface StoredFiles {
  subject: UploadSubject
  files: readonly AttachmentRecord[]
  isBorrowed: boolean
}

/** Everything that the member can say about an item, with its files. `form` is reactive. */
export function createFormRecord<Form extends Addressed & { zubID: number }>(
  form: Form,
  { uploadBase, text, own, choice }: RecordOptions<Form>,
) {
  const files = createFormUploads(uploadBase, { zubID: form.zubID })
  const input = createFormInput(() => ({ ...form, files: filesIn(files.uploadApi.value) }))
  const mergeText = createTextMerger()
  /** What the last template has put into the form. */
  let former: Partial<Form> = {}

  function put(changes: Partial<Form>, stored: StoredFiles, filling: Filling): void {
    files.adopt(stored.subject, stored.files, stored.isBorrowed)
    const isAnew = filling === 'anew'
    const chosen: Partial<Form> = filling === 'given' ? input.own(form) : {}
    const kept = {
      ...(!isAnew && ownInput(own, form, former, filling === 'chosen' ? changes : {})),
      ...chosen,
    }
    const merged = mergeText(isAnew ? '' : String(form[text]), String(changes[text] ?? ''))
    Object.assign(form, changes, kept, { [text]: merged })
    keepReach(form, chosen)
    former = changes
  }

  return {
    form,
    input,
    uploadApi: files.uploadApi,
    /** Gives the ticket by which a save attaches the files. */
    prepareFiles: (isDraft: boolean) => files.ticketFor({ isDraft }),

    /** Takes over the fields of a stored item, a template or a draft. What the member has written stays. */
    take(changes: Partial<Form>, stored: StoredFiles, filling: Filling): void {
      const change = () => put(changes, stored, filling)
      if (filling === 'now') input.catchUp(form, changes, choice)
      else if (filling === 'given') input.fill(change)
      else if (filling !== 'behind') change()
    },
  }
}
