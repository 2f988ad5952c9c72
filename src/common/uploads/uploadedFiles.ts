import { reactive, ref } from 'vue'
import { toNumber } from '@/lib/wire'
import type { AttachmentRecord } from '../attachments/attachmentRecord'
import type { Transfer } from './transferQueue'
import type { CropBox } from './uploadWire'

export interface SentFile extends Pick<Transfer, 'file' | 'parameters'> {
  /** Each is a part of what the one before has left. */
  crops?: readonly CropBox[]
}

/** The files that the server holds for an upload session, and how to send those again that came from this phone. */
export function createUploadedFiles() {
  const uploaded = ref<AttachmentRecord[]>([])
  const maxFiles = ref(Infinity)
  /** What the files of the present ticket were made from. */
  const sources = new WeakMap<AttachmentRecord, SentFile>()
  /** Those that an earlier run of the app sent under it. What they were made from is gone. */
  const restored = new WeakSet<AttachmentRecord>()

  const sentFiles = () => uploaded.value.flatMap((record) => sources.get(record) ?? [])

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

  /** Drops the files of the present ticket: `sent` is what they were made from, `lost` cannot be sent again. */
  function dropSent(): { sent: SentFile[]; lost: AttachmentRecord[] } {
    const sent = sentFiles()
    const lost = uploaded.value.filter((record) => restored.has(record))
    drop(...lost, ...uploaded.value.filter((record) => sources.has(record)))
    return { sent, lost }
  }

  function restore(records: readonly AttachmentRecord[]): void {
    uploaded.value = [...uploaded.value, ...records]
    for (const record of records) restored.add(reactive(record))
  }

  function noteCrop(record: AttachmentRecord, box: CropBox): void {
    const source = sources.get(reactive(record))
    if (source) source.crops = [...(source.crops ?? []), box]
  }

  return { uploaded, maxFiles, indexOf, keep, drop, sentFiles, dropSent, restore, noteCrop }
}
