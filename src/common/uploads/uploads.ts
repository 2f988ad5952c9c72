import { markRaw, shallowReactive, shallowRef } from 'vue'
import { errorHandler } from '@/core/errors/errorHandler'
import { t } from '@/i18n/lang'
import { toFlag } from '@/lib/wire'
import type { DeviceFile } from '@/platform/files/camera'
import { isChecklist, type AttachmentRecord } from '../attachments/attachmentRecord'
import { takeLatePicture } from '../form/kept/leftForms'
import { askAboutUnfinished } from './askAboutUnfinished'
import { getHtmlForInsertion, getHtmlOfAttachement } from './attachmentHtml'
import { createTransferQueue, type SentFile, type Transfer } from './transferQueue'
import { sendFile } from './transports'
import { toStored, type KeptFiles } from './uploadedFiles'
import { showCause, tellLostFiles } from './uploadFailure'
import { createUploadSession } from './uploadSession'
import type { UploadSubject } from './uploadWire'

interface BoundEditor {
  insertHtml(html: string): void
  takeOut(record: AttachmentRecord): void
}

/** A paste or a drop reaches several listeners, which must not each upload its files. */
const SELECTION_GAP_MS = 100

/**
 * The uploads of one subject. `base` is the area's path, such as "tasks/attachement". All state is reactive.
 * The item's save request carries `ticket`, which makes the server attach the files.
 */
function getApi(base = '', subject: UploadSubject = {}, ticket?: string | null, forceRemove = false) {
  const firstSubject = { ...subject }
  const session = createUploadSession(base, firstSubject, ticket, forceRemove, {
    sendAgain,
    whileUnready,
  })
  const transfers = createTransferQueue({
    keep: (record, { title, file, parameters }) => session.files.keep(record, { title, file, parameters }),
    send: ({ file, title, parameters }, { signal, onProgress }) =>
      session.ticket.sendWith(async (current) => {
        signal.throwIfAborted()
        // The file may arrive all the same, and the ticket would then hold more than the form lists.
        signal.addEventListener('abort', () => session.ticket.giveUp(current))
        const fields = { ...session.subject.value, ...parameters, ticket: current }
        return sendFile({ base: session.base.value, file, title, fields, signal, onProgress })
      }),
  })
  const flags = shallowReactive({ pastedImageCount: 0, runningTasks: 0, openCameras: 0 })
  /** The unfinished uploads that the member has agreed to leave out. Later ones are asked about anew. */
  const leftOut = shallowRef<{ files: ReadonlySet<Transfer>; tasks: number }>({ files: new Set(), tasks: 0 })
  const editor = shallowRef<BoundEditor>()
  let isClaimed = false
  let lastSelection = -Infinity

  function named(file: File): File {
    if (file.name && file.name !== 'Blob') return file
    const extension = /\/([a-z]*)/.exec(file.type)?.[1] ?? ''
    const name = `${t('imagePasted', 'attachments')}${++flags.pastedImageCount}.${extension}`
    return new File([file], name, { type: file.type })
  }

  async function uploadBatch(files: File[], isPasted: boolean): Promise<AttachmentRecord[]> {
    const target = isPasted ? editor.value : undefined
    const outcomes = await Promise.allSettled(
      files.map(async (file) => {
        const record = await transfers.doUpload(named(file))
        target?.insertHtml(getHtmlOfAttachement(record))
        return record
      }),
    )
    return outcomes.flatMap((outcome) => (outcome.status === 'fulfilled' ? [outcome.value] : []))
  }

  async function whileUnready(task: () => Promise<unknown>): Promise<void> {
    flags.runningTasks++
    await task().finally(() => flags.runningTasks--)
  }

  async function uploadAgain(file: DeviceFile, { parameters, crops = [], former }: SentFile): Promise<void> {
    const record = await transfers.doUpload(file, parameters, { crops, former })
    if (!crops.length) return
    await whileUnready(async () => {
      for (const box of crops) await session.operations.cropImage(record, box)
    }).catch(errorHandler.errorMessage)
  }

  /** Uploads files that were meant for another ticket, and crops them as they were cropped there. */
  async function sendAgain(sources: readonly SentFile[]): Promise<void> {
    // A single picture is just being replaced.
    if (session.files.maxFiles.value === 1 && transfers.uploading.length) return
    tellLostFiles(sources.filter(({ file }) => !file).map(({ title }) => title))
    await Promise.all(sources.flatMap((source) => (source.file ? [uploadAgain(source.file, source)] : [])))
  }

  /** The files that the member has added, uploaded or not. */
  const chosen = (): SentFile[] => [...session.files.sentFiles(), ...transfers.unfinished()]

  const isLeftOut = (transfer: Transfer) => leftOut.value.files.has(transfer)
  const uploadIsReady = () =>
    transfers.uploading.length + transfers.queue.length === 0 && flags.runningTasks <= leftOut.value.tasks

  /** Whether every file that the form lists would be attached. One that has failed would not. */
  const isComplete = () => uploadIsReady() && transfers.failed.every(isLeftOut) && !session.lacksTicket()

  function cancelUpload(target: Transfer | DeviceFile): void {
    transfers.cancelUpload(target)
    session.renew().catch(() => undefined)
  }

  function retry(transfer: Transfer): void {
    if (!transfers.failed.includes(transfer)) return
    cancelUpload(transfer)
    sendAgain([transfer]).catch(() => undefined)
  }

  /** Goes on with other files, under a new ticket. Running uploads end with the old one. */
  function startAfresh(
    next: UploadSubject,
    files: readonly AttachmentRecord[] = [],
    areBorrowed?: boolean,
  ): void {
    transfers.cancelAll()
    session.ticket.take(null)
    session.operations.setUploaded(files, areBorrowed)
    session.subject.value = { ...next }
    leftOut.value = { files: new Set(), tasks: 0 }
  }

  /**
   * Whether `files` have to stay out. A ticket copies the files of one item only, and those of a continued draft come first. The
   * member is told which do not come.
   */
  function leavesOut(files: readonly AttachmentRecord[]): boolean {
    const { uploaded, isSent } = session.files
    if (!isClaimed || uploaded.value.every((record) => isChecklist(record) || isSent(record))) return false
    tellLostFiles(files.filter((record) => !isChecklist(record)).map(({ title }) => title))
    return true
  }

  /** For a form that is submitted while `isComplete` is false. Without `submit` the member can only wait. */
  async function notReadyAlert(submit?: () => unknown, submitText?: string): Promise<void> {
    const answer = await askAboutUnfinished({
      maySubmit: submit !== undefined,
      hasFailed: uploadIsReady(),
      ignoreText: submitText,
    })
    if (answer === 'retry') {
      for (const transfer of [...transfers.failed]) retry(transfer)
      session.renew().catch(showCause)
    } else if (answer === 'ignore') {
      transfers.stop()
      leftOut.value = { files: new Set(transfers.failed), tasks: flags.runningTasks }
      // What is left out must not get in after all, as a file would whose answer was lost.
      await session.renew().then(submit, showCause)
    }
  }

  return markRaw({
    ...session.operations,
    ...transfers,
    uploadIsReady,
    isComplete,
    cancelUpload,
    retry,

    /** What a save sends. None while it may hold a file that the form does not list. */
    get ticket() {
      return session.ticket.current()
    },

    /** Oldest first, hidden references included. */
    get uploaded(): readonly AttachmentRecord[] {
      return session.files.uploaded.value
    },

    /** Without the hidden references. */
    get visible(): readonly AttachmentRecord[] {
      return session.files.uploaded.value.filter(({ hidden }) => !toFlag(hidden))
    },

    /** The files of the stored item that the member has taken out. */
    get removed(): readonly AttachmentRecord[] {
      return session.removed()
    },

    /** The files that the stored item had when the form was filled. */
    get before(): readonly AttachmentRecord[] {
      return session.before()
    },

    /**
     * Uploads chosen files, and resolves with those that were stored. Nothing is returned for a selection that is
     * ignored. The mode "nodrop" is an editor's: it takes no drops, and pasted files also go into its text.
     */
    onFileSelect(
      files: Iterable<File>,
      event?: Event,
      mode?: 'nodrop',
    ): Promise<AttachmentRecord[]> | undefined {
      const chosen = [...files]
      const editorEvent = mode === 'nodrop' ? event?.type : undefined
      if (editorEvent === 'drop' || !chosen.length || Date.now() - lastSelection < SELECTION_GAP_MS)
        return undefined
      lastSelection = Date.now()
      return uploadBatch(chosen, editorEvent === 'paste')
    },

    /** The camera is open. If the phone ends the app meanwhile, it hands the picture over after the next start. */
    get awaitsPicture(): boolean {
      return flags.openCameras > 0
    },

    whileTaking<Taken>(taking: Promise<Taken>): Promise<Taken> {
      flags.openCameras++
      return taking.finally(() => flags.openCameras--)
    },

    /** Counts work that will bring files, such as fetching pasted pictures, as an unfinished upload. */
    whileUnready,

    sendAgain,

    notReadyAlert,

    /** Names the editor that files are inserted into. Returns the function that releases it. */
    bindEditor(next: BoundEditor): () => void {
      editor.value = next
      return () => {
        if (editor.value === next) editor.value = undefined
      }
    },

    /** Also takes the file out of the text, where it would show as broken. */
    async remove(record: AttachmentRecord): Promise<'done' | 'not found'> {
      const outcome = await session.operations.remove(record)
      if (outcome === 'done') editor.value?.takeOut(record)
      return outcome
    },

    get canInsert(): boolean {
      return editor.value !== undefined
    },

    insertFile(record: AttachmentRecord, keepDownload = false): void {
      editor.value?.insertHtml(getHtmlForInsertion(record, keepDownload))
    },

    chosen,

    /** For `restore`, after the app has ended. */
    toKeep: (): KeptFiles => ({
      // A file on its way may arrive, although the app ends before it hears of it.
      ...session.toKeep(transfers.uploading.length > 0),
      unsent: transfers.unfinished().map(toStored),
      awaitsPicture: flags.openCameras > 0,
    }),

    restore(kept: KeptFiles): void {
      session.restore(kept)
      // A failure shows in `failed`.
      sendAgain(kept.unsent ?? []).catch(() => undefined)
      if (kept.awaitsPicture) takeLatePicture((file) => transfers.attach(file))
    },

    /** Has the files of a continued draft stay when the member chooses a template for it. */
    claim(): void {
      isClaimed = true
    },

    /**
     * Goes on with the files of a stored item, and with what the member has added. `areBorrowed` marks those of a template or a
     * draft.
     */
    adopt(next: UploadSubject, files: readonly AttachmentRecord[], areBorrowed: boolean): void {
      if (leavesOut(files)) return
      const added = chosen()
      startAfresh(next, files, areBorrowed)
      isClaimed = false
      // A failure shows in `failed`.
      sendAgain(added).catch(() => undefined)
    },

    /** Gives the ticket by which a save attaches the files. */
    prepareFiles: async (isDraft: boolean): Promise<string | undefined> => {
      if (!isDraft && !isComplete()) {
        // A reference that the form attaches by itself may have cost the ticket, so that the files are being sent again.
        await session.operations.getTicket()
        const [first] = transfers.failed
        if (!isComplete() && first) throw first.failure
      }
      // Files that the stored item lacks reach it only through a ticket.
      const present = isDraft ? [] : session.before()
      const lacksAny = session.files.uploaded.value.some((record) => !present.includes(record))
      return lacksAny ? session.operations.getTicket() : (session.ticket.current() ?? undefined)
    },

    /** Returns what uploads the present files again under a ticket of their own, also after this interface has started afresh. */
    repeater(): () => Promise<Pick<UploadApi, 'ticket' | 'uploaded'>> {
      const sent = session.files.sentFiles()
      return async () => {
        const next = getApi(session.base.value, session.subject.value, null, forceRemove)
        await next.sendAgain(sent)
        return next
      }
    },

    /** For the next chat message. */
    reset(): void {
      startAfresh(firstSubject)
      flags.pastedImageCount = 0
    },
  })
}

export type UploadApi = ReturnType<typeof getApi>

export const uploads = { getApi }
