import { createHash } from 'node:crypto'
import { defineState, type Demo } from '../state'
import { imageSize, type ImageSize } from './imageSize'
import { drawPicture, type Motif } from './pictures'

export interface NewFile {
  title: string
  mimeType: string
  content: Buffer | string
  /** Its signature, where that is not left to the server. */
  hash?: string
}

/** An attachment as the client gets it. */
export interface FileRecord {
  ID: number
  title: string
  role: 'image' | 'video' | 'attachement'
  mimeType: string
  /** The same path under both names. It opens only with the signature. */
  fileName: string
  file_name: string
  hash: string
  meta?: ImageSize & { mp4?: string; preview?: string }
}

interface StoredFile {
  record: FileRecord
  content: Buffer
}

export const filesOf = defineState(() => new Map<number, StoredFile>())

function roleOf(mimeType: string): FileRecord['role'] {
  if (mimeType.startsWith('image/')) return 'image'
  return mimeType.startsWith('video/') ? 'video' : 'attachement'
}

export function addFile(demo: Demo, { title, mimeType, content, hash: givenHash }: NewFile): FileRecord {
  const files = filesOf(demo)
  const ID = files.size + 1
  const fileName = `uploads/f/${ID}/${title.replace(/[^\w.-]+/g, '_')}`
  const hash = givenHash ?? createHash('md5').update(fileName).digest('hex')
  const role = roleOf(mimeType)
  const bytes = Buffer.from(content)
  const meta = {
    image: imageSize(bytes),
    video: { width: 1280, height: 720, mp4: fileName, preview: fileName.replace(/(\.\w+)?$/, '.jpg') },
    attachement: undefined,
  }[role]
  const record = { ID, title, role, mimeType, fileName, file_name: fileName, hash, meta }
  files.set(ID, { record, content: bytes })
  return record
}

/** A drawn photo as an attachment, for seeds. */
export function addPicture(demo: Demo, title: string, motif: Motif = 'room'): FileRecord {
  return addFile(demo, {
    title: `${title}.svg`,
    mimeType: 'image/svg+xml',
    content: drawPicture(motif, title),
  })
}
