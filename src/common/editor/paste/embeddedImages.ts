/*
 * Uploads pictures that stand in markup as base64 data and points their elements at the resulting
 * attachments. A hash of the data identifies a picture, and a map from hash to pending upload lets
 * repeated pastes share one request. Each run first forgets entries whose file is gone, then sends
 * what is new, then waits for every picture it found.
 */
import { toList } from '@/lib/wire'
import { htmlOf } from '@/ui/markup/editable'
import { parseInert } from '@/ui/markup/inert'
import { pathOf, type AttachmentRecord } from '../../attachments/attachmentRecord'
import type { UploadApi } from '../../uploads/uploads'
import type { EmbeddedMedia } from '../../uploads/uploadWire'

/**
 * Stays a signed 32-bit integer at every step. "ab" gives 97 * 31 + 98 = 3105, and an empty text
 * gives 0.
 */
function hashOf(text: string): number {
  let hash = 0
  for (let index = 0; index < text.length; index++) hash = (Math.imul(hash, 31) + text.charCodeAt(index)) | 0
  return hash
}

function embeddedImageOf(element: Element): EmbeddedMedia | undefined {
  const [, type, format, data] =
    /^data:([a-z]+)\/([a-z]+);base64,(.*)/s.exec(element.getAttribute('src') ?? '') ?? []
  if (!type || !format || !data) return undefined
  // The closing quote is part of both the data sent and the data hashed.
  const baseData = `${data}"`
  return { type, format, baseData, hash: hashOf(baseData) }
}

/**
 * Makes the step that turns pictures held as data into attachments, each only once in an editor's life.
 * The step rejects when the upload fails.
 */
export function createEmbeddedImageStep() {
  const uploads = new Map<number, Promise<AttachmentRecord | undefined>>()
  let pastedCount = 0

  function upload(batch: EmbeddedMedia[], uploadApi: UploadApi): void {
    const answer = uploadApi.uploadBase64(batch, pastedCount)
    // After a failure the hashes are dropped, so that the next paste sends these pictures again.
    answer.then(
      ({ files }) => (pastedCount += toList(files).length),
      () => batch.forEach(({ hash }) => uploads.delete(hash)),
    )
    for (const { hash } of batch) {
      // Stored before the answer is there, so a second paste of the same picture waits for this
      // request.
      uploads.set(
        hash,
        answer.then(({ files }) => toList(files).find((file) => Number(file.hash) === hash)),
      )
    }
  }

  /** A picture that was removed since, or that went out with an earlier comment, has to be uploaded again. */
  async function forgetDetached(uploadApi: UploadApi): Promise<void> {
    for (const [hash, pending] of uploads) {
      // A failed upload counts as no file, and its entry goes.
      const file = await pending.catch(() => undefined)
      if (!uploadApi.uploaded.some(({ ID }) => ID === file?.ID)) uploads.delete(hash)
    }
  }

  return async function uploadEmbeddedImages(html: string, uploadApi?: UploadApi): Promise<string> {
    const body = parseInert(html)
    const found = [...body.querySelectorAll('img')].flatMap((element) => {
      const image = embeddedImageOf(element)
      return image ? [{ element, image }] : []
    })
    if (!uploadApi || !found.length) return html

    await forgetDetached(uploadApi)
    // The same picture twice in one paste is uploaded once, but both elements get its address.
    const distinct = new Map(found.map(({ image }) => [image.hash, image]))
    const batch = [...distinct.values()].filter(({ hash }) => !uploads.has(hash))
    if (batch.length) upload(batch, uploadApi)

    await Promise.all(
      found.map(async ({ element, image }) => {
        const file = await uploads.get(image.hash)
        if (!file) return
        element.setAttribute('src', `/${pathOf(file)}`)
        for (const name of ['title', 'name', 'alt']) element.setAttribute(name, file.title)
      }),
    )
    return htmlOf(body)
  }
}
