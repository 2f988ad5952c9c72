import { reactive, shallowRef } from 'vue'
import { ensureSuccess, RefusedError } from '@/core/http/answers'
import { isFinalRefusal } from '@/core/http/refusals'
import { t } from '@/i18n/lang'
import { toNumber, type WireNumber } from '@/lib/wire'
import { alert } from '@/shell/screen/alert'
import { pathOf, type AttachmentRecord } from '../attachments/attachmentRecord'
import { createTicket } from './ticket'
import type { SentFile } from './transferQueue'
import { createUploadedFiles, isOnPhone, plainSource, type KeptFiles } from './uploadedFiles'
import { tellLostFiles } from './uploadFailure'
import {
  firstFile,
  postUpload,
  toFile,
  type CropBox,
  type EmbeddedMedia,
  type FilesAnswer,
  type UploadSubject,
} from './uploadWire'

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

/** The file transfers, as the session sees them. */
interface Transfers {
  isSending: () => boolean
  sendAgain: (source: SentFile) => Promise<unknown>
  /** The form is not ready before the task has ended. */
  whileUnready: (task: () => Promise<unknown>) => Promise<void>
}

/** The server's upload session of one subject: its ticket, its files, and every request but the file transfer. */
export function createUploadSession(
  firstBase: string,
  firstSubject: UploadSubject,
  givenTicket: string | null | undefined,
  forceRemove: boolean,
  transfers: Transfers,
) {
  const base = shallowRef(firstBase)
  const subject = shallowRef({ ...firstSubject })
  const { uploaded, maxFiles, indexOf, keep, drop, sentFiles, isSent, dropSent, restore, noteCrop } =
    createUploadedFiles()
  /** What a ticket holds beside its files: references, and removals of what the item has. Each new one gets them, too. */
  let steps: ((ticket: string) => Promise<unknown>)[] = []
  const ticket = createTicket(fetchTicket, givenTicket, startOver)
  let startingOver: Promise<unknown> | undefined

  async function fetchTicket(): Promise<string> {
    const { ticket: fetched } = await postUpload(base.value, 'getTicket', subject.value)
    for (const step of steps) await step(fetched ?? '').catch(passOver)
    return fetched ?? ''
  }

  /** What the server refuses must not keep the files from going out. */
  function passOver(failure: unknown): void {
    if (!isFinalRefusal(failure)) throw failure
    console.error(String(failure))
  }

  /** What was done under a ticket goes with it: still listed, it would seem to be saved. So it is done again. */
  function startOver(): void {
    const { sent, lost } = dropSent()
    if (lost.length) tellLostFiles(lost.map(({ title }) => title))
    // A single picture is just being replaced.
    const files = maxFiles.value === 1 && transfers.isSending() ? [] : sent
    const renewal = steps.length ? [transfers.whileUnready(ticket.get)] : []
    startingOver = Promise.all([...files.map(transfers.sendAgain), ...renewal])
    startingOver.catch(() => undefined).finally(() => (startingOver = undefined))
  }

  /** Only a file that has failed asks to be sent again. Whatever else is in doubt starts over by itself. */
  function afterFailure(failure: unknown): never {
    ticket.settle()
    throw failure
  }

  async function addFiles(
    operation: 'addExternalLink' | 'uploadBase64',
    body: object,
    sourceOf: (file: AttachmentRecord) => SentFile | undefined = () => undefined,
  ): Promise<FilesAnswer> {
    const answer = await ticket
      .renewing((current) => postUpload(base.value, operation, { ticket: current, ...body }))
      .catch(afterFailure)
    answer.files?.forEach((file) => keep(file, sourceOf(file)))
    return answer
  }

  /** The record's number also after it has left the list, or has come under another ticket. */
  function numberOf(record: AttachmentRecord): () => number {
    const index = indexOf(record)
    return () => toNumber(record.index) || index
  }

  const operations = {
    getTicket: ticket.getSound,

    /** Attaches another item, such as a checklist. */
    async addReference(
      item: object,
      role: string,
      { hidden = false, replaced, directlyAddTo = null }: ReferenceOptions = {},
    ): Promise<AttachmentRecord> {
      const replaceIndex = replaced && numberOf(replaced)
      let record: AttachmentRecord | undefined
      async function refer(current: string): Promise<AttachmentRecord> {
        const answer = await postUpload(base.value, 'addRef', {
          item,
          hidden,
          ticket: current,
          role,
          directlyAddTo,
          ...subject.value,
          ...(replaceIndex && { replaceIndex: replaceIndex() }),
        })
        return (record = Object.assign(record ?? {}, firstFile(answer)))
      }

      const added = await ticket
        .renewing(async (current) => {
          // A reference is the last step before a save, which must not overtake the files.
          await startingOver
          return refer(current)
        })
        .catch(afterFailure)
      if (!directlyAddTo) steps.push(refer)
      if (replaced) drop(replaced)
      return keep(added)
    },

    addExternalLink: (link: string) => addFiles('addExternalLink', { link }),

    uploadBase64: (baseMedia: readonly EmbeddedMedia[], pastedCount: number) =>
      addFiles('uploadBase64', { baseMedia, pastedCount }, (file) => {
        const media = baseMedia.find(({ hash }) => hash === Number(file.hash))
        return media && { file: toFile(media, file.title), parameters: {} }
      }),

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
      const index = numberOf(record)
      const removeFrom = (current: string) =>
        postUpload(base.value, 'remove', {
          ...subject.value,
          ticket: current,
          index: index(),
          ...idsOf(record),
          forceRemove,
        })
      await ticket.get().then(removeFrom).catch(requestFailed)
      if (!isSent(record)) steps.push(removeFrom)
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

  return {
    base,
    subject,
    uploaded,
    ticket,
    keep,
    sentFiles,
    operations,
    restore,

    /** Where the ticket may hold more than this phone knows of, all its files are sent again, if they lie on the phone. */
    toKeep(unsent: readonly SentFile[], isSending: boolean): KeptFiles {
      const sources = sentFiles().filter(isOnPhone)
      const others = uploaded.value.filter((record) => !isSent(record))
      const canStartOver = !steps.length && sources.length + others.length === uploaded.value.length
      if (canStartOver && (isSending || ticket.isInDoubt.value)) {
        return { ticket: null, files: others, unsent: [...sources.map(plainSource), ...unsent] }
      }
      const made = Object.fromEntries(
        sources.map((source) => [source.former ? pathOf(source.former) : '', plainSource(source)]),
      )
      return { ticket: ticket.current.value, files: uploaded.value, made, unsent }
    },

    whenStartedOver: () => startingOver?.catch(() => undefined),
    /** Without a ticket, what was removed would stay, and references would be missing. */
    lacksSteps: () => steps.length > 0 && !ticket.current.value,
    forgetSteps: (): void => {
      steps = []
    },
  }
}
