import { ajax } from '@/core/http/ajax'
import { RefusedError } from '@/core/http/answers'
import { downloadName } from './downloadName'
import { saveFile } from './saveFile'

/** Posts to an endpoint that answers with a file, saves that under the name the server sends, and opens it. */
export async function downloadFileToDevice(path: string, data: object = {}): Promise<Blob> {
  const answer = await ajax<Blob>(path, { responseType: 'blob' }).send('POST', data)
  // A refusal comes with status 200 too, and must not be saved as the document.
  if (answer.data.type.startsWith('application/json'))
    throw new RefusedError(JSON.parse(await answer.data.text()))
  await saveFile(downloadName(answer.headers.get('Content-Disposition')), answer.data)
  return answer.data
}

/** Saves several attachments as one archive. */
export async function downloadZip(attachmentIDs: readonly number[]): Promise<void> {
  const bytes = await ajax<Blob>('attachements/zipped', { responseType: 'blob' })
    .post({ attachements: attachmentIDs })
    .catch((cause: unknown) => Promise.reject(new Error('Download failed', { cause })))
  await saveFile('attachments.zip', bytes)
}
