import { ajax } from '@/core/http/ajax'
import { ensureNotRefused, RefusedError } from '@/core/http/answers'
import type { RequestOptions } from '@/core/http/request'
import { toList, type WireList } from '@/lib/wire'
import type { AttachmentRecord } from '../attachments/attachmentRecord'

/** Names what the files belong to, such as `{ zubID }` for a new item or `{ taskID, dayID, poolId }`. */
export type UploadSubject = Record<string, unknown>

/** A part of a picture, in fractions of its height and width. */
export interface CropBox {
  top: number
  left: number
  height: number
  width: number
}

/** A picture that came as data within a pasted text. */
export interface EmbeddedMedia {
  type: string
  format: string
  /** Base64, with the closing quote of its attribute, as the server expects it. */
  baseData: string
  hash: number
}

export function toFile({ type, format, baseData }: EmbeddedMedia, title: string): File {
  const bytes = Uint8Array.from(atob(baseData.replace(/"$/, '')), (character) => character.charCodeAt(0))
  return new File([bytes], title, { type: `${type}/${format}` })
}

export interface FilesAnswer {
  success?: boolean
  /** `uploadBase64` gives each file the `hash` that the client sent with it. */
  files?: WireList<AttachmentRecord>
}

interface Answers {
  getTicket: { ticket?: string | null }
  add: FilesAnswer
  addRef: FilesAnswer
  addExternalLink: FilesAnswer
  uploadBase64: FilesAnswer
  cropImage: { new?: Partial<AttachmentRecord> }
  remove: { success?: boolean }
}

/** Posts to one of the operations that every upload base has. An answer with `success: false` rejects. */
export async function postUpload<Operation extends keyof Answers>(
  base: string,
  operation: Operation,
  body: object,
  options?: RequestOptions,
): Promise<Answers[Operation]> {
  return ensureNotRefused(await ajax<Answers[Operation]>(`${base}/${operation}`, options).post(body, false))
}

export function firstFile(answer: FilesAnswer): AttachmentRecord {
  const [file] = toList(answer.files)
  if (!file) throw new RefusedError(answer)
  return file
}
