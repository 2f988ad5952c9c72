import { typeOf } from '@/shell/items/itemRef'
import type { UploadApi } from './uploads'

/**
 * Attaches what a form's new item comes from, as a hidden reference. Call it again whenever the form has got other
 * files. It never rejects: an item without the reference is better than none.
 */
export function createOriginLink(
  subject: () => object | undefined,
  uploadApi: UploadApi,
): () => Promise<unknown> {
  async function attach(): Promise<void> {
    const item = subject()
    if (!item || uploadApi.uploaded.some(({ role }) => role.includes('/origin'))) return
    await uploadApi.addReference(item, `${typeOf(item)}/origin`, { hidden: true }).catch(console.error)
  }

  // One try after the other, so that a later one finds what an earlier one has attached.
  let attaching = Promise.resolve()
  return () => (attaching = attaching.then(attach))
}
