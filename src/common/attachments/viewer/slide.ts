import { loadable } from '@/core/files/fileAddress'
import { getFileLink, toAbsolute } from '@/core/files/fileLinks'
import { fitImg } from '@/core/images/fitImg'
import { toNumber } from '@/lib/wire'
import { pathOf, signedPath, type AttachmentRecord } from '../attachmentRecord'

/** An attachment, or for a picture in a text just `{ fileName }`. */
export type SlideRecord = Partial<AttachmentRecord>

export interface Slide {
  title: string
  src: string
  isVideo: boolean
  poster?: string
  /** The whole file, for downloading it. */
  link: string
}

/** Pictures come this much wider than the screen, so that they stay sharp when zoomed. */
const DETAIL_FACTOR = 3

/** With `secure` the addresses get the record's signature; without, they are taken as they are. */
export function toSlide(record: SlideRecord, secure: boolean): Slide {
  const file = { ...record, ID: record.ID ?? 0 }
  const sign = (path: string) => (secure ? signedPath(file, path) : path)
  const { title = '', meta } = record
  const link = record.ID ? getFileLink(file) : pathOf(file)
  if (record.role === 'video') {
    const poster = meta?.preview && loadable(toAbsolute(sign(meta.preview)))
    return { title, link, isVideo: true, src: loadable(toAbsolute(sign(meta?.mp4 ?? pathOf(file)))), poster }
  }
  const width = Math.min(toNumber(meta?.width), window.innerWidth * DETAIL_FACTOR)
  return { title, link, isVideo: false, src: loadable(fitImg(sign(pathOf(file)), { width })) }
}
