import { isRecord } from '@/lib/wire'
import type { ScannedCode } from '@/platform/tags/barcodeScanner'
import type { NdefRecord, NfcTag } from '@/platform/tags/nfc'

/** Everything that a native host understands. The client asks for six of them. */
export type HostAction =
  | 'COPY_TO_CLIPBOARD'
  | 'GET_DEVICE_INFO'
  | 'GET_NETWORK_INFO'
  | 'LAUNCH_INTENT'
  | 'OPEN_CAMERA'
  | 'OPEN_FILE'
  | 'OPEN_WEB_LINK'
  | 'PASTE_FROM_CLIPBOARD'
  | 'PICK_DATE'
  | 'PICK_LIST'
  | 'PLAY_VIDEO'
  | 'PUSH_NOTIFICATION'
  | 'SCAN_NFC'
  | 'SCAN_QR'
  | 'SET_AUTH'
  | 'SET_BADGE_NUMBER'
  | 'UPLOAD_FILE'
  | 'UPLOAD_IMAGE'

export type NfcRequest =
  { type: 'scanNdef' | 'isEnabled' } | { type: 'writeTag'; data: { url: string; makeReadOnly: true } }

/** The host answered with `success: false`. What it gave as the reason is the `cause`. */
export class HostError extends Error {
  override readonly name = 'HostError'

  constructor(reason: unknown) {
    super(typeof reason === 'string' && reason ? reason : 'Operation Failed', { cause: reason })
  }
}

const textOf = (value: unknown) => (typeof value === 'string' ? value : '')
const fieldsOf = (value: unknown) => (isRecord(value) ? value : {})
const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : [])
const bytesOf = (value: unknown) => listOf(value).map(Number)

export function toScannedCode(response: unknown): ScannedCode {
  const { type, data } = fieldsOf(response)
  return { format: textOf(type), text: textOf(data) }
}

function toNdefRecord(record: unknown): NdefRecord {
  const contentOf = (value: unknown) => (typeof value === 'string' ? value : bytesOf(value))
  const { type, payload } = fieldsOf(record)
  return { type: contentOf(type), payload: contentOf(payload) }
}

export function toNfcTag(response: unknown): NfcTag {
  const { id, ndefMessage, isWritable, canMakeReadOnly } = fieldsOf(response)
  return {
    id: bytesOf(id),
    ndefMessage: listOf(ndefMessage).map(toNdefRecord),
    isWritable: Boolean(isWritable),
    canMakeReadOnly: Boolean(canMakeReadOnly),
  }
}

/** The attachment in the server's answer, which the host passes on as text. Throws when there is no such text. */
export function toUploadedFile(response: unknown): Record<string, unknown> {
  const [upload] = listOf(fieldsOf(response).successfulUploads)
  const body: unknown = JSON.parse(textOf(fieldsOf(fieldsOf(upload).response).body))
  const [file] = listOf(fieldsOf(body).files)
  return isRecord(file) ? file : { error: 'Upload failed. Internal Server Error', status: 500 }
}
