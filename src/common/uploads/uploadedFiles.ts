import { reactive, ref } from 'vue'
import { toNumber } from '@/lib/wire'
import type { AttachmentRecord } from '../attachments/attachmentRecord'
import type { SentFile } from './transferQueue'
import type { CropBox, UploadSubject } from './uploadWire'

/** What a draft keeps of its uploads. */
export interface KeptFiles {
  /** None if it may hold more than is listed here. The files are then sent again. */
  ticket?: string | null
  subject?: UploadSubject
  /** What the item has already. */
  own?: readonly AttachmentRecord[]
  /** It gets them only with the save. */
  isBorrowed?: boolean
  /** The places of those among them that the member has taken out. */
  removed?: readonly number[]
  sent?: readonly SentFile[]
  /** What the server does not have yet. */
  unsent?: readonly SentFile[]
  /** The phone may have ended the app behind the camera, and then has a picture for it. */
  awaitsPicture?: boolean
}

/** The store has room for texts and addresses only, and the page's own files end with the app. */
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
  /** What the files of the present ticket were made from. */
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
