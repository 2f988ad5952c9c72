import { userCore } from '@/core/session/userCore'
import { localStorageCache } from '@/core/store/localStorageCache'

/**
 * A list in the member's store. Changes are made one after the other, so that none is lost to another one, and the list
 * survives a store that is cleared because it is full.
 */
export function storedList<Entry>(key: string) {
  let latest: Promise<unknown> = Promise.resolve()
  const store = () => localStorageCache(String(userCore.get().ID))

  async function readNow(): Promise<Entry[]> {
    const list = await store().getItem<Entry[]>(key)
    return Array.isArray(list) ? list : []
  }

  return {
    read: (): Promise<Entry[]> => latest.then(readNow),

    update(change: (list: Entry[]) => Entry[]): Promise<void> {
      const done = latest.then(async () => store().setItem(key, change(await readNow()), true))
      latest = done.catch(() => undefined)
      return done
    },
  }
}
