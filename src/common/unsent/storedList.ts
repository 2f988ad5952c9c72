import { userCore } from '@/core/session/userCore'
import { localStorageCache } from '@/core/store/localStorageCache'
import { readEach } from '@/lib/wire'

function parse(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return null
  }
}

/**
 * A list in the member's store. Changes are made one after the other, so that none is lost to another one, and the list
 * survives a store that is cleared because it is full. `asText` keeps it as JSON within a text.
 * `Entry` is what the owner of the key wrote; `toEntry` fills in what an earlier version of the app did not write.
 */
export function storedList<Entry>(key: string, { asText = false, toEntry = (stored: Entry) => stored } = {}) {
  let latest: Promise<unknown> = Promise.resolve()
  const store = () => localStorageCache(String(userCore.get().ID))

  async function readNow(): Promise<Entry[]> {
    const value = await store().getItem(key)
    const list = typeof value === 'string' ? parse(value) : value
    return readEach(Array.isArray(list) ? (list as Entry[]) : [], toEntry)
  }

  return {
    read: (): Promise<Entry[]> => latest.then(readNow),

    /** Resolves with whether the phone has stored it. */
    update(change: (list: Entry[]) => Entry[]): Promise<boolean> {
      const done = latest.then(async () => {
        const list = change(await readNow())
        return store().setItem(key, asText ? JSON.stringify(list) : list, { protect: true })
      })
      latest = done.catch(() => undefined)
      return done
    },
  }
}
