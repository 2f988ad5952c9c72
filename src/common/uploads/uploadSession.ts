import { reactive, shallowRef } from 'vue'
import { ensureSuccess, RefusedError } from '@/core/http/answers'
import { t } from '@/i18n/lang'
import type { WireNumber } from '@/lib/wire'
import { alert } from '@/shell/screen/alert'
import type { AttachmentRecord } from '../attachments/attachmentRecord'
import { createTicket } from './ticket'
import { createUploadedFiles, type SentFile } from './uploadedFiles'
import { tellLostFiles } from './uploadFailure'
import { firstFile, postUpload, type CropBox, type FilesAnswer, type UploadSubject } from './uploadWire'

const requestFailed = (cause: unknown) => Promise.reject(new Error('request failed', { cause }))

const idsOf = ({ tempAttachmentID, ID }: AttachmentRecord) => ({ tempAttachmentID, attachementID: ID })

interface ReferenceOptions {
  /** Keeps it out of the member's list of attachments. */
  hidden?: boolean
  /** The earlier reference whose place it takes. */
  replaced?: AttachmentRecord
  /** The item that gets it at once, without waiting for a save. */
  directlyAddTo?: object | null
}

/** The server's upload session of one subject: its ticket, its files, and every request but the file transfer. */
export function createUploadSession(
  firstBase: string,
  firstSubject: UploadSubject,
  givenTicket: string | null | undefined,
  forceRemove: boolean,
  upload: (source: SentFile) => Promise<unknown>,
) {
  const base = shallowRef(firstBase)
  const subject = shallowRef({ ...firstSubject })
  const { uploaded, maxFiles, indexOf, keep, drop, sentFiles, dropSent, restore, noteCrop } =
    createUploadedFiles()
  const ticket = createTicket(
    async () => (await postUpload(base.value, 'getTicket', subject.value)).ticket ?? '',
    givenTicket,
    sendFilesAgain,
  )
  let resending: Promise<unknown> | undefined

  /** The files of an expired ticket are gone with it: still listed, they would seem to be saved. */
  function sendFilesAgain(): void {
    const { sent, lost } = dropSent()
    if (lost.length) tellLostFiles(lost.map(({ title }) => title))
    // A single picture is just being replaced.
    if (maxFiles.value === 1) return
    resending = Promise.all(sent.map(upload))
    resending.catch(() => undefined).finally(() => (resending = undefined))
  }

  async function addFiles(operation: 'addExternalLink' | 'uploadBase64', body: object): Promise<FilesAnswer> {
    const answer = await postUpload(base.value, operation, { ticket: await ticket.get(), ...body })
    answer.files?.forEach((file) => keep(file))
    return answer
  }

  const operations = {
    getTicket: ticket.get,

    /** Attaches another item, such as a checklist. */
    async addReference(
      item: object,
      role: string,
      { hidden = false, replaced, directlyAddTo = null }: ReferenceOptions = {},
    ): Promise<AttachmentRecord> {
      const answer = await ticket.renewing(async (current) => {
        // A reference is the last step before a save, which must not overtake the files.
        await resending
        return postUpload(base.value, 'addRef', {
          item,
          hidden,
          ticket: current,
          role,
          directlyAddTo,
          ...subject.value,
          ...(replaced && { replaceIndex: indexOf(replaced) }),
        })
      })
      const record = firstFile(answer)
      if (replaced) drop(replaced)
      return keep(record)
    },

    addExternalLink: (link: string) => addFiles('addExternalLink', { link }),

    uploadBase64: (baseMedia: object, pastedCount: number) =>
      addFiles('uploadBase64', { baseMedia, pastedCount }),

    async cropImage(
      record: AttachmentRecord,
      { top, left, height, width }: CropBox,
    ): Promise<AttachmentRecord> {
      const answer = await postUpload(base.value, 'cropImage', {
        ticket: await ticket.get(),
        index: indexOf(record),
        newPicturePercentages: { top, left, height, width },
        uploadedObj: record,
        ...idsOf(record),
        ...subject.value,
      })
      if (!answer.new) throw new RefusedError(answer)
      noteCrop(record, { top, left, height, width })
      // `fileName` is read first, and would go on showing the old picture.
      return Object.assign(reactive(record), answer.new.file_name && { fileName: null }, answer.new)
    },

    async remove(record: AttachmentRecord): Promise<'done' | 'not found'> {
      if (!uploaded.value.includes(record)) return 'not found'
      const fields = { index: indexOf(record), ...idsOf(record), forceRemove }
      await ticket
        .get()
        .then((current) => postUpload(base.value, 'remove', { ...subject.value, ticket: current, ...fields }))
        .catch(requestFailed)
      drop(record)
      return 'done'
    },

    async removeMultiple(attachmentIDs: readonly WireNumber[]): Promise<'done'> {
      if (!attachmentIDs.length) return 'done'
      const records = attachmentIDs.flatMap((ID) =>
        uploaded.value.filter((record) => String(record.ID) === String(ID)),
      )
      const current = await ticket.get().catch(requestFailed)
      if (!current) {
        void alert(t('could not get ticket', 'mobileApp'))
        return requestFailed(undefined)
      }
      await postUpload(base.value, 'remove', {
        ...subject.value,
        ticket: current,
        indexes: records.map(indexOf),
      })
        .then(ensureSuccess)
        .catch(requestFailed)
      drop(...records)
      return 'done'
    },

    /** For an item that is being edited: what it has already. */
    setUploaded: (records: readonly AttachmentRecord[]): void => {
      uploaded.value = [...records]
    },
    /** For a kept draft: what was sent earlier under the ticket that this session was given. */
    restoreUploaded: restore,
    /** Only the newest so many are kept. */
    setMaxFiles: (count: number): void => {
      maxFiles.value = count
    },
    setApiBase: (path: string): void => {
      base.value = path
    },
    setSubject: (fields: UploadSubject): void => {
      subject.value = fields
    },
    getSubject: (): UploadSubject => subject.value,
  }

  return { base, subject, uploaded, ticket, keep, sentFiles, operations }
}
