import { toValue, type MaybeRefOrGetter } from 'vue'
import { typeOf } from '@/shell/items/itemRef'
import type { UploadApi } from './uploads'

/**
 * Attaches what a form's new item comes from, as a hidden reference. Call it again whenever the form has got another
 * upload interface. It never rejects: an item without the reference is better than none.
 */
export function createOriginLink(
  subject: () => object | undefined,
  uploadApi: MaybeRefOrGetter<UploadApi>,
): () => Promise<unknown> {
  async function attach(): Promise<void> {
    const [item, api] = [subject(), toValue(uploadApi)]
    if (!item || api.uploaded.some(({ role }) => role.includes('/origin'))) return
    await api.addReference(item, `${typeOf(item)}/origin`, { hidden: true }).catch(console.error)
  }

  // One try after the other, so that a later one finds what an earlier one has attached.
  let attaching = Promise.resolve()
  return () => (attaching = attaching.then(attach))
}
