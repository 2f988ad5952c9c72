import { reactive, ref } from 'vue'
import { toNumber } from '@/lib/wire'
import type { AttachmentRecord } from '../attachments/attachmentRecord'
import type { SentFile } from './transferQueue'
import type { CropBox, UploadSubject } from './uploadWire'

/** The files of a form, as the phone keeps them beyond the end of the app. */
export interface KeptFiles {
  /** None if it may hold more files than `sent`, which are then sent again under a new one. */
  ticket?: string | null
  subject?: UploadSubject
  /** The files of the stored item. */
  own?: readonly AttachmentRecord[]
  /** `own` are those of a template or a draft, which a new item gets only with its save. */
  isBorrowed?: boolean
  /** The positions in `own` of those that the member has taken out. */
  removed?: readonly number[]
  sent?: readonly SentFile[]
  /** Those that have failed or were still on their way. */
  unsent?: readonly SentFile[]
  /** The camera was open. If the phone ended the app behind it, the late picture belongs here. */
  awaitsPicture?: boolean
}

/** Only the address of a file on the phone is kept: the store has no room for contents, and a `File` ends with the app. */
export const toStored = ({ title, file, parameters, crops, former }: SentFile): SentFile => ({
  title,
  file: typeof file === 'string' ? file : undefined,
  parameters,
  crops,
  former,
})

/** The files that the server holds for an upload session, and how to send those again that came from this phone. */
export function createUploadedFiles() {
  const uploaded = ref<AttachmentRecord[]>([])
  const maxFiles = ref(Infinity)
  /** What the uploaded files were sent from. Those of the stored item have no source. */
  const sources = new WeakMap<AttachmentRecord, SentFile>()

  const sentFiles = () =>
    uploaded.value.flatMap((record) => {
      const source = sources.get(record)
      return source ? [{ ...source, former: record }] : []
    })
  const isSent = (record: AttachmentRecord) => sources.has(reactive(record))

  function indexOf(record: AttachmentRecord): number {
    return toNumber(record.index) || uploaded.value.indexOf(record)
  }

  function keep(record: AttachmentRecord, source?: SentFile): AttachmentRecord {
    if (source) sources.set(reactive(record), source)
    uploaded.value = [...uploaded.value, record].slice(-maxFiles.value)
    return reactive(record)
  }

  function drop(...records: AttachmentRecord[]): void {
    const gone = records.map((record) => reactive(record))
    uploaded.value = uploaded.value.filter((record) => !gone.includes(record))
  }

  function noteCrop(record: AttachmentRecord, box: CropBox): void {
    const source = sources.get(reactive(record))
    if (source) source.crops = [...(source.crops ?? []), box]
  }

  return { uploaded, maxFiles, indexOf, keep, drop, sentFiles, isSent, noteCrop }
}
