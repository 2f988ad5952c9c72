/*
 * Decides which attachments a list shows, in which order, and how a title splits for renaming.
 */
import { mark } from '@/i18n/lang'
import { compareNaturally } from '@/lib/collections/compareNaturally'
import { toFlag, toNumber } from '@/lib/wire'
import type { AttachmentRecord, AttachmentSort } from '../attachmentRecord'

export const sortTexts: [sort: AttachmentSort, text: string][] = [
  ['ID', mark('sort_createTimeAsc', 'attachments')],
  ['ID_desc', mark('sort_createTimeDesc', 'attachments')],
  ['natural', mark('sort_alphabetically', 'attachments')],
  ['natural_desc', mark('sort_alphabeticallyDesc', 'attachments')],
]

/** The records that the list shows, in the pool's order. */
export function listedRecords(
  records: readonly AttachmentRecord[],
  sort?: string | null,
): AttachmentRecord[] {
  const byTitle = sort === 'natural' || sort === 'natural_desc'
  // filter makes a new array, so sorting and reversing in place leave the caller's records in
  // their order.
  const sorted = records
    .filter((record) => !toFlag(record.hidden) && !toFlag(record.doNotShow))
    .sort((a, b) => (byTitle ? compareNaturally(a.title, b.title) : toNumber(a.ID) - toNumber(b.ID)))
  return sort === 'ID_desc' || sort === 'natural_desc' ? sorted.reverse() : sorted
}

/** Renaming leaves the extension alone. */
export function splitTitle(title: string): { rawTitle: string; fileType: string } {
  // Only the last dot counts: "report.final.pdf" splits into "report.final" and ".pdf". Without a
  // dot the cut is at the end, so the extension is empty and both parts still join to the full
  // title.
  const dot = title.includes('.') ? title.lastIndexOf('.') : title.length
  return { rawTitle: title.slice(0, dot), fileType: title.slice(dot) }
}
