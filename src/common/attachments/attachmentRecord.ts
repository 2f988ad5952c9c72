import { loadable } from '@/core/files/fileAddress'
import { getFileValidationParams, toAbsolute, type FileRef } from '@/core/files/fileLinks'
import { fitImage } from '@/core/http/fitImage'
import type { WireFlag, WireNumber } from '@/lib/wire'

/** One attached file, outside link or reference to another item, as the server sends it. */
export interface AttachmentRecord extends FileRef {
  title: string
  /** "image", "video" or "attachement" for a file; for a reference "checklist", "template", "<type>/origin" ... */
  role: string
  meta?: {
    width?: WireNumber
    height?: WireNumber
    /** A video's poster and its playable file. */
    preview?: string
    mp4?: string
    /** The picture of an outside link. */
    image?: string
  } | null
  hidden?: WireFlag
  /** The item shows the file elsewhere, so its attachment list leaves it out. */
  doNotShow?: WireFlag
  /** Its number within the ticket's upload session. */
  index?: number
  tempAttachmentID?: WireNumber
  /** What a reference points at. */
  item?: unknown
}

export type AttachmentSort = 'ID' | 'ID_desc' | 'natural' | 'natural_desc'

export interface AttachmentPool {
  ID: WireNumber
  sort?: string | null
}

export const isExternalLink = (record: AttachmentRecord) => record.mimeType === 'link/external'

export const isMedia = (record: AttachmentRecord) => record.role === 'image' || record.role === 'video'

/** A form stores its checklist by itself, and refers to it anew. */
export const isChecklist = (record: AttachmentRecord) => record.role === 'checklist'

/** What only a list of files can show. */
export const isDocument = (record: AttachmentRecord) => !isMedia(record) && !isExternalLink(record)

export function pathOf(record: FileRef): string {
  return [record.fileName, record.file_name].find(Boolean) ?? ''
}

/** Whether a text, or an address in it, leads to the file. The path may have a query of its own, which markup escapes. */
export function leadsTo(text: string, record: AttachmentRecord): boolean {
  const plain = text.replaceAll('&amp;', '&')
  const signature = record.hash && `h=${record.hash}&i=${record.ID}`
  return [signature, pathOf(record), record.meta?.preview].some(
    (part) => part && plain.split(part).some((rest, index) => index > 0 && !/^\w/.test(rest)),
  )
}

/** The pictures and videos that do not stand in the text already. `text` is markup. */
export const mediaBeside = <Media extends AttachmentRecord>(
  text: string,
  records: readonly Media[],
): Media[] => records.filter((record) => isMedia(record) && !leadsTo(text, record))

/** A server path of the record, its file by default, with the signature that opens it. */
export function signedPath(record: FileRef, path = pathOf(record)): string {
  return path + getFileValidationParams(record, path)
}

export function signedAddress(record: FileRef, path = pathOf(record)): string {
  return toAbsolute(signedPath(record, path))
}

/**
 * The picture that stands for the record, scaled by the server to a height in CSS pixels; "" without one. That of a web page
 * is what the page itself names.
 */
export function previewAddress(record: AttachmentRecord, height: number): string {
  const path = record.role === 'image' ? pathOf(record) : (record.meta?.preview ?? record.meta?.image)
  if (!path) return ''
  const signed = signedPath(record, path)
  return loadable(/^https?:\/\//i.test(path) ? signed : fitImage(signed, undefined, height, false))
}
