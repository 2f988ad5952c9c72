/*
 * Lists, adds and deletes the smart tags of an asset, and gives their pictures and the paths of
 * their exports. An asset is named to the server as a general object with a type. For the PDF a
 * path is merely put together, while the archive needs a request first.
 */
import { ajax } from '@/core/http/ajax'
import { ensureHolds, ensureNotRefused, ensureSuccess } from '@/core/http/answers'
import { path } from '@/lib/path'
import { readEach, toNumber, type WireNumber } from '@/lib/wire'

export interface TaggedAsset {
  ID: number
  zubID: number
}

export interface AssetTag {
  ID: number
  code?: string
}

const post = <Answer>(endpoint: string, body?: object) =>
  ajax<Answer>(`mobileTags/${endpoint}`).post(body).then(ensureNotRefused)

const objectOf = ({ ID, zubID }: TaggedAsset) => ({ zubID, objID: ID, objType: 'asset' })

export const smartTagApi = {
  addSmartTag: (asset: TaggedAsset) => post('createTagByObject', objectOf(asset)),
  deleteTag: (tagID: number) => post(path`deleteTag/${tagID}`),

  async listSmartTags(asset: TaggedAsset): Promise<AssetTag[]> {
    const answer = await post<{ listTags?: { ID: WireNumber; code?: string }[] }>(
      'listTagsByObject',
      objectOf(asset),
    )
    return readEach(ensureHolds(answer, 'listTags').listTags, ({ ID, code }) => ({
      ID: toNumber(ID),
      code,
    }))
  },

  /** The picture as a data address: the request needs the session's headers, which an image cannot send. */
  async getQRCode(tagID: number): Promise<string> {
    const picture = await ajax<Blob>(path`mobileTags/getQRCode/${tagID}`, { responseType: 'blob' }).get()
    // `btoa` takes a string with one character per byte. Decoding the bytes as text instead would
    // alter them.
    const bytes = Array.from(new Uint8Array(await picture.arrayBuffer()), (byte) => String.fromCharCode(byte))
    // Content that is not declared as an image is labelled as PNG.
    return `data:${picture.type.startsWith('image/') ? picture.type : 'image/png'};base64,${btoa(bytes.join(''))}`
  },

  // Tags 5 and 8 of zub 2 give `mobileTags/exportPDF/2/1/1/0/0/5.1,8.1`.
  pdfPath: (zubID: number, tagIDs: readonly number[]): string =>
    `mobileTags/exportPDF/${zubID}/1/1/0/0/${tagIDs.map((ID) => `${ID}.1`).join(',')}`,

  /** Has the archive packed, and gives its path. */
  async exportTagsZIP(zubID: number, tagData: readonly number[]): Promise<string> {
    // A `requestID` of 77 leads to `uploads/zip/77.zip`.
    const answer = await post<{ requestID: WireNumber }>('exportZIP', { zubID, tagData })
    return path`uploads/zip/${ensureSuccess(answer).requestID}.zip`
  },
}
