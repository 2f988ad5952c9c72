import { reactive, ref } from 'vue'
import { toNumber } from '@/lib/wire'
import { pathOf, type AttachmentRecord } from '../attachments/attachmentRecord'
import type { SentFile } from './transferQueue'
import type { CropBox } from './uploadWire'

/** What a draft keeps of its uploads in the store, which has room for texts and addresses only. */
export interface KeptFiles {
  ticket?: string | null
  files?: readonly AttachmentRecord[]
  /** What the files were made from, by their paths, where that lies on the phone. */
  made?: Readonly<Record<string, SentFile>>
  /** What the server does not have yet. */
  unsent?: readonly SentFile[]
  /** The titles of those among them that end with the app. */
  lost?: readonly string[]
}

export const isOnPhone = ({ file }: SentFile): boolean => typeof file === 'string'
export const plainSource = ({ file, parameters, crops }: SentFile): SentFile => ({ file, parameters, crops })

/** The files that the server holds for an upload session, and how to send those again that came from this phone. */
export function createUploadedFiles() {
  const uploaded = ref<AttachmentRecord[]>([])
  const maxFiles = ref(Infinity)
  /** What the files of the present ticket were made from. */
  const sources = new WeakMap<AttachmentRecord, SentFile>()
  /** Those that an earlier run of the app sent under it. What they were made from is gone. */
  const restored = new WeakSet<AttachmentRecord>()

  const sentFiles = () =>
    uploaded.value.flatMap((record): SentFile[] => {
      const source = sources.get(record)
      return source ? [{ ...source, former: record }] : []
    })
  const isSent = (record: AttachmentRecord) => sources.has(reactive(record)) || restored.has(reactive(record))

  function indexOf(record: AttachmentRecord): number {
    return toNumber(record.index) || uploaded.value.indexOf(record)
  }

  function keep(record: AttachmentRecord, source?: SentFile): AttachmentRecord {
    if (source) sources.set(reactive(record), { file: source.file, parameters: source.parameters })
    uploaded.value = [...uploaded.value, record].slice(-maxFiles.value)
    return reactive(record)
  }

  function drop(...records: AttachmentRecord[]): void {
    const gone = records.map((record) => reactive(record))
    uploaded.value = uploaded.value.filter((record) => !gone.includes(record))
  }

  /** Drops the files of the present ticket: `sent` is what they were made from, `lost` cannot be sent again. */
  function dropSent(): { sent: SentFile[]; lost: AttachmentRecord[] } {
    const sent = sentFiles()
    const lost = uploaded.value.filter((record) => restored.has(record))
    drop(...lost, ...uploaded.value.filter((record) => sources.has(record)))
    return { sent, lost }
  }

  function restore(records: readonly AttachmentRecord[], made: KeptFiles['made'] = {}): void {
    uploaded.value = [...uploaded.value, ...records]
    for (const record of records) {
      const source = made[pathOf(record)]
      if (source) sources.set(reactive(record), source)
      else restored.add(reactive(record))
    }
  }

  function noteCrop(record: AttachmentRecord, box: CropBox): void {
    const source = sources.get(reactive(record))
    if (source) source.crops = [...(source.crops ?? []), box]
  }

  return { uploaded, maxFiles, indexOf, keep, drop, sentFiles, isSent, dropSent, restore, noteCrop }
}
