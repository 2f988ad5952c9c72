import { shallowReactive } from 'vue'
import { noteFault } from '@/core/errors/uncaughtErrors'
import { createEventBus } from '@/lib/eventBus'
import type { DeviceFile } from '@/platform/files/camera'
import { nameOf } from '@/platform/files/fileTransfer'
import type { AttachmentRecord } from '../attachments/attachmentRecord'
import { goesThroughHost, type Shipment } from './transports'
import { alertUploadFailure, UploadCancelled } from './uploadFailure'
import type { CropBox } from './uploadWire'

/** Further form fields. `fileName` also names the file. */
export type UploadParameters = { fileName?: string } & Record<string, unknown>

/** A file and what was done to it: all that it takes to send it under another ticket. */
export interface SentFile {
  readonly title: string
  /** Missing if it was a `File` of an earlier run of the app. */
  readonly file?: DeviceFile
  readonly parameters?: UploadParameters
  /** Each box refers to the picture that the crop before it has left. */
  crops?: readonly CropBox[]
  /** Its record under the former ticket, whose address may stand in the form's text. */
  former?: AttachmentRecord
}

/** One file on its way: waiting, being sent or failed. Reactive. */
export interface Transfer extends SentFile {
  readonly id: number
  readonly file: DeviceFile
  readonly type: string
  size: number
  /** From 0 to 100. */
  progress: number
  failure?: unknown
}

interface UploadEvents {
  uploadStart: [transfer: Transfer]
  uploadDone: [record: AttachmentRecord]
  uploadError: [transfer: Transfer]
  cancel: [target: Transfer | DeviceFile]
  /** A file was uploaded again under a new ticket, and has another address now. */
  moved: [former: AttachmentRecord, record: AttachmentRecord]
}

interface Job extends Transfer {
  readonly controller: AbortController
  resolve(record: AttachmentRecord): void
  reject(failure: unknown): void
}

interface Steps {
  send(transfer: Transfer, watch: Pick<Shipment, 'signal' | 'onProgress'>): Promise<AttachmentRecord>
  keep(record: AttachmentRecord, transfer: Transfer): AttachmentRecord
}

let lastId = 0

/** Sends files one at a time, in the order in which they came. A failure never holds up the rest. */
export function createTransferQueue(steps: Steps) {
  const bus = createEventBus<UploadEvents>()
  const queue = shallowReactive<Job[]>([])
  const uploading = shallowReactive<Job[]>([])
  const failed = shallowReactive<Transfer[]>([])

  function doUpload(
    file: DeviceFile,
    parameters: UploadParameters = {},
    { crops, former }: Partial<SentFile> = {},
  ): Promise<AttachmentRecord> {
    const { size, type } = typeof file === 'string' ? { size: 1, type: '' } : file
    const title = parameters.fileName ?? nameOf(file)
    const facts = { id: ++lastId, file, parameters, crops, former, title, size, type, progress: 0 }
    return new Promise((resolve, reject) => {
      queue.push(shallowReactive({ ...facts, controller: new AbortController(), resolve, reject }))
      startNext()
    })
  }

  function startNext(): void {
    const job = uploading.length ? undefined : queue.shift()
    if (!job) return
    uploading.push(job)
    bus.emit('uploadStart', job)
    steps
      .send(job, {
        signal: job.controller.signal,
        onProgress({ loaded, total }) {
          job.size = total
          job.progress = Math.floor((100 * loaded) / total)
        },
      })
      .then(
        (record) => succeed(job, record),
        (failure: unknown) => fail(job, failure),
      )
  }

  function succeed(job: Job, answer: AttachmentRecord): void {
    if (!takeOut(uploading, job)) return
    const record = steps.keep(answer, job)
    if (job.former) bus.emit('moved', job.former, record)
    job.resolve(record)
    bus.emit('uploadDone', record)
    startNext()
  }

  function fail(job: Job, failure: unknown): void {
    if (!takeOut(uploading, job)) return
    if (!(failure instanceof UploadCancelled)) {
      setAside(job, failure)
      noteFault(failure)
      alertUploadFailure(failure, job.file)
    }
    job.reject(failure)
    bus.emit('uploadError', job)
    startNext()
  }

  function setAside(job: Job, failure: unknown): void {
    job.failure = failure
    failed.push(job)
  }

  function end(job: Job): void {
    if (takeOut(queue, job)) job.reject(new UploadCancelled('cancel'))
    else {
      job.controller.abort()
      fail(job, new UploadCancelled('canceled'))
    }
  }

  /** Stops a running transfer, or takes a waiting or failed one off its list. */
  function cancelUpload(target: Transfer | DeviceFile): void {
    bus.emit('cancel', target)
    const isMeant = (transfer: Transfer) => transfer === target || transfer.file === target
    for (const transfer of failed.filter(isMeant)) takeOut(failed, transfer)
    queue.filter(isMeant).forEach(end)
    uploading.filter((job) => isMeant(job) && !goesThroughHost(job.file)).forEach(end)
  }

  /** For callers that do not wait: a failure shows in `failed`. */
  function attach(file: DeviceFile, parameters?: UploadParameters): void {
    doUpload(file, parameters).catch(() => undefined)
  }

  /** Ends all that is on its way. It is listed as failed, so that it can be tried again. */
  function stop(): void {
    const stopped = [...uploading, ...queue]
    // The waiting ones first, or the next of them would start.
    for (const job of [...queue, ...uploading]) end(job)
    for (const job of stopped) setAside(job, new UploadCancelled('cancel'))
  }

  const lists: Record<'queue' | 'uploading' | 'failed', readonly Transfer[]> = { queue, uploading, failed }

  return {
    ...lists,
    on: bus.on.bind(bus),
    /** In the order in which the form lists them. */
    unfinished: (): Transfer[] => [...failed, ...uploading, ...queue],
    doUpload,
    attach,
    cancelUpload,
    stop,

    cancelAll(): void {
      stop()
      failed.length = 0
    },
  }
}

/** Answers whether it was in the list. */
function takeOut<Entry>(list: Entry[], entry: Entry): boolean {
  const position = list.indexOf(entry)
  if (position >= 0) list.splice(position, 1)
  return position >= 0
}
