import { reactive, shallowRef } from 'vue'
import { ensureSuccess, RefusedError } from '@/core/http/answers'
import { isFinalRefusal } from '@/core/http/refusals'
import { t } from '@/i18n/lang'
import { toList, toNumber, type WireNumber } from '@/lib/wire'
import { alert } from '@/shell/screen/alert'
import type { AttachmentRecord } from '../attachments/attachmentRecord'
import { createTicket, hasExpired } from './ticket'
import type { SentFile } from './transferQueue'
import { createUploadedFiles, toStored, type KeptFiles } from './uploadedFiles'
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
  /** Keeps the reference out of the member's list of attachments. */
  hidden?: boolean
  /** The earlier reference whose place it takes. */
  replaced?: AttachmentRecord
  /** The item to which the server attaches the reference at once, without a save. */
  directlyAddTo?: object | null
}

/** What the session needs of `uploads.ts`, which sends the files. */
interface Transfers {
  sendAgain: (sources: readonly SentFile[]) => Promise<unknown>
  /** Counts `task` as an unfinished upload. */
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
  const files = createUploadedFiles()
  const { uploaded, maxFiles, indexOf, keep, drop, isSent, noteCrop } = files
  /** Adds a reference to the ticket, or removes a file of the stored item under it. Each new ticket takes all these steps again. */
  let replayed: ((ticket: string) => Promise<unknown>)[] = []
  /** The files of the stored item, including those that the member has taken out. */
  let own: readonly AttachmentRecord[] = []
  /** `own` are those of a template or a draft, which a new item gets only with its save. */
  let isBorrowed = false
  /** The files of a save whose answer was lost, and which may have attached them. */
  const perhapsSaved = new Map<string, AttachmentRecord>()
  const ticket = createTicket(fetchTicket, givenTicket, sendFilesAgain)
  let resending: Promise<unknown> | undefined

  async function fetchTicket(): Promise<string> {
    const { ticket: fetched } = await postUpload(base.value, 'getTicket', subject.value)
    for (const step of replayed) await step(fetched ?? '').catch(passOver)
    return fetched ?? ''
  }

  /** A step that the server refuses must not keep the files from being sent. */
  function passOver(failure: unknown): void {
    if (!isFinalRefusal(failure) || hasExpired(failure)) throw failure
    console.error(String(failure))
  }

  /** The uploaded files have gone with their ticket. They leave the list, or they would seem to be saved, and are sent again. */
  function sendFilesAgain(): void {
    // If that save has arrived, the item would have these twice.
    replayed.push(...[...perhapsSaved.values()].map(removalOf))
    perhapsSaved.clear()
    const sent = files.sentFiles()
    if (!sent.length) return
    drop(...sent.map(({ former }) => former))
    const all = transfers.sendAgain(sent)
    resending = all
    // A file that fails shows in the form, and no longer holds up a save.
    all.catch(() => resending === all && (resending = undefined))
  }

  /** For a save, which must not overtake the files: waits until those that are sent again are under the ticket. */
  async function getTicket(): Promise<string> {
    await ticket.get()
    await resending
    return ticket.get()
  }

  /** Whether the ticket was given up that holds the files and the `replayed` steps. */
  const lacksTicket = () => !ticket.current() && (replayed.length > 0 || uploaded.value.some(isSent))

  /** Then fetches a new ticket, under which the files and the `replayed` steps are sent again. */
  async function renew(): Promise<void> {
    if (lacksTicket()) await transfers.whileUnready(getTicket)
  }

  const renewSoon = () => void renew().catch(() => undefined)

  /** If the request costs the ticket, everything else under it is sent again without the member's doing. */
  const send = <Answer>(request: (current: string) => Promise<Answer>) =>
    ticket.sendWith(request).finally(renewSoon)

  async function addFiles(
    operation: 'addExternalLink' | 'uploadBase64',
    body: object,
    baseMedia: readonly EmbeddedMedia[] = [],
  ): Promise<FilesAnswer> {
    const answer = await send((current) => postUpload(base.value, operation, { ticket: current, ...body }))
    for (const record of toList(answer.files)) {
      const media = baseMedia.find(({ hash }) => hash === Number(record.hash))
      keep(record, media && { title: record.title, file: toFile(media, record.title) })
    }
    return answer
  }

  /** Reads the record's `index` when it is needed, since a new ticket changes it. Without one, its present position counts. */
  function numberOf(record: AttachmentRecord): () => number {
    const index = indexOf(record)
    return () => toNumber(record.index) || index
  }

  function removalOf(record: AttachmentRecord) {
    const index = numberOf(record)
    return (current: string) =>
      postUpload(base.value, 'remove', {
        ...subject.value,
        ticket: current,
        index: index(),
        ...idsOf(record),
        forceRemove,
      })
  }

  function takeOut(record: AttachmentRecord): void {
    if (!isSent(record)) replayed.push(removalOf(record))
    drop(record)
  }

  const operations = {
    getTicket,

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

      const added = await send(async (current) => {
        await resending
        return refer(current)
      })
      if (!directlyAddTo) replayed.push(refer)
      if (replaced) drop(replaced)
      return keep(added)
    },

    addExternalLink: (link: string) => addFiles('addExternalLink', { link }),

    uploadBase64: (baseMedia: readonly EmbeddedMedia[], pastedCount: number) =>
      addFiles('uploadBase64', { baseMedia, pastedCount }, baseMedia),

    async cropImage(
      record: AttachmentRecord,
      { top, left, height, width }: CropBox,
    ): Promise<AttachmentRecord> {
      // A ticket that was given up still holds the picture, until that is sent again.
      const current = ticket.latest.value || (await ticket.get())
      const crop = () =>
        postUpload(base.value, 'cropImage', {
          ticket: current,
          index: indexOf(record),
          newPicturePercentages: { top, left, height, width },
          uploadedObj: record,
          ...idsOf(record),
          ...subject.value,
        })
      const answer = await ticket.watch(current, crop).catch((failure: unknown) => {
        // The server may have cropped it, and would cut away too much the next time. So the whole picture is sent again.
        renewSoon()
        throw failure
      })
      if (!answer.new) throw new RefusedError(answer)
      noteCrop(record, { top, left, height, width })
      // `fileName` is read first, and would go on showing the old picture.
      return Object.assign(reactive(record), answer.new.file_name && { fileName: null }, answer.new)
    },

    async remove(record: AttachmentRecord): Promise<'done' | 'not found'> {
      if (!uploaded.value.includes(record)) return 'not found'
      const wentWithTicket = isSent(record) && !ticket.current()
      if (!wentWithTicket) await send(removalOf(record)).catch(requestFailed)
      // A new ticket may have replaced the record meanwhile.
      if (!uploaded.value.includes(record)) return requestFailed(undefined)
      takeOut(record)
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

    /** Lists the files of a stored item. `areBorrowed` marks those of a template or a draft. */
    setUploaded: (records: readonly AttachmentRecord[], areBorrowed = false): void => {
      uploaded.value = [...records]
      own = uploaded.value
      isBorrowed = areBorrowed
      replayed = []
      perhapsSaved.clear()
    },
    /** For a save that was refused because its ticket has expired. */
    renewTicket: async (): Promise<string | null | undefined> => {
      if (ticket.latest.value) ticket.giveUp(ticket.latest.value)
      await renew()
      return ticket.current()
    },

    /** Call it when the answer to a save was lost. */
    noteLostSave: (): void => {
      for (const record of uploaded.value.filter((one) => !own.includes(one)))
        perhapsSaved.set(Object.values(idsOf(record)).join(), { ...record, index: indexOf(record) })
    },
    /** Of more files than `count`, the newest are kept. */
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
    files,
    removed: () => own.filter((record) => !uploaded.value.includes(record)),
    before: () => (isBorrowed ? [] : own),
    ticket,
    lacksTicket,
    renew,
    operations,

    toKeep(isSending: boolean): KeptFiles {
      const sent = files.sentFiles().map(toStored)
      const isInDoubt = isSending || !ticket.current()
      return {
        subject: subject.value,
        ticket: isInDoubt && sent.every(({ file }) => file) ? null : ticket.latest.value,
        own,
        isBorrowed,
        removed: own.flatMap((record, position) => (uploaded.value.includes(record) ? [] : [position])),
        sent,
      }
    },

    restore(files: KeptFiles): void {
      const { subject: former, ticket: kept, own: records = [], removed = [], sent = [] } = files
      if (former) subject.value = former
      ticket.take(kept)
      operations.setUploaded(records, files.isBorrowed)
      removed.flatMap((position) => own[position] ?? []).forEach(takeOut)
      for (const source of sent) if (source.former) keep(source.former, source)
      void renew().catch(() => undefined)
    },
  }
}
