/*
 * Sends one file to the `add` operation of an upload base and resolves to the record that the
 * server stored. The file itself decides the road: an address goes to the native host where there
 * is one, and everything else is posted as multipart form data. Both roads report to the same
 * progress callback and reject when no record comes back.
 */
import { toAbsolute } from '@/core/files/fileLinks'
import { isNativeHostAvailable, nativeBridge } from '@/core/host/nativeBridge'
import { ensureSuccess, RefusedError } from '@/core/http/answers'
import { isRecord } from '@/lib/wire'
import type { DeviceFile } from '@/platform/files/camera'
import { readForTransfer } from '@/platform/files/fileTransfer'
import type { AttachmentRecord } from '../attachments/attachmentRecord'
import { firstFile, postUpload } from './uploadWire'

export interface Shipment {
  base: string
  file: DeviceFile
  title: string
  fields: Record<string, unknown>
  signal: AbortSignal
  onProgress: (progress: { loaded: number; total: number }) => void
}

/** A host can be handed only the address of a file, and cannot be stopped once it has it. */
export const goesThroughHost = (file: DeviceFile): file is string =>
  isNativeHostAvailable && typeof file === 'string'

const isAttachment = (answer: unknown): answer is AttachmentRecord => isRecord(answer) && !answer.error

async function sendThroughHost(file: string, { base, fields, onProgress }: Shipment) {
  // The bridge call gives no progress here, so the callback sees just 0 of 1 and 1 of 1, the
  // latter even before a refusal is thrown.
  onProgress({ loaded: 0, total: 1 })
  const answer = await nativeBridge.uploadImage({ url: toAbsolute(`${base}/add`), file, parameters: fields })
  onProgress({ loaded: 1, total: 1 })
  if (!isAttachment(answer)) throw new RefusedError(answer)
  return answer
}

/** For the web view's own files, and for those of the phone, which are read through the bridge first. */
async function sendAsMultipart({ base, file, title, fields, signal, onProgress }: Shipment) {
  const content = await readForTransfer(file, title)
  const form = new FormData()
  for (const [name, value] of Object.entries(fields)) {
    // Null and undefined are left out, since `FormData` would send them as words. Other values
    // that are not strings go as JSON.
    if (value != null) form.append(name, typeof value === 'string' ? value : JSON.stringify(value))
  }
  form.append('file', content)

  // An empty file counts as one byte, so that the total is never zero.
  const total = content.size || 1
  const answer = await postUpload(base, 'add', form, {
    signal,
    onProgress: (fraction) => onProgress({ loaded: Math.round(fraction * total), total }),
  })
  return firstFile(typeof file === 'string' ? answer : ensureSuccess(answer))
}

export function sendFile(shipment: Shipment): Promise<AttachmentRecord> {
  return goesThroughHost(shipment.file) ? sendThroughHost(shipment.file, shipment) : sendAsMultipart(shipment)
}
