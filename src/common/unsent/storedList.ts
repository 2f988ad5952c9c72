import { userCore } from '@/core/session/userCore'
import { localStorageCache } from '@/core/store/localStorageCache'
import { lazy } from '@/lib/detached'
import { uuid } from '@/lib/uuid'
import { readEach } from '@/lib/wire'

/** This run of the app. Its window holds a lock of that name for as long as it is there. */
export const run = uuid.generate()

// Browsers have `locks` only on pages that came by https.
const locks = 'locks' in navigator ? navigator.locks : undefined
const holdRun = lazy(() => void locks?.request(run, () => new Promise(() => undefined)))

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
 * An entry may name the `run` whose it is.
 * `Entry` is what the owner of the key wrote; `toEntry` says what has become of it with the end of the app.
 */
export function storedList<Entry extends { ID: unknown; run?: string }>(
  key: string,
  { asText = false, toEntry = (stored: Entry) => stored } = {},
) {
  let latest: Promise<unknown> = Promise.resolve()
  const store = () => localStorageCache(String(userCore.get().ID))

  async function readNow(): Promise<Entry[]> {
    const value = await store().getItem(key)
    const list = typeof value === 'string' ? parse(value) : value
    return readEach(Array.isArray(list) ? (list as Entry[]) : [], toEntry)
  }

  const read = (): Promise<Entry[]> => latest.then(readNow)

  /** Resolves with whether the phone has stored it. */
  function update(change: (list: Entry[]) => Entry[]): Promise<boolean> {
    const done = latest.then(async () => {
      const list = change(await readNow())
      return store().setItem(key, asText ? JSON.stringify(list) : list, { protect: true })
    })
    latest = done.catch(() => undefined)
    return done
  }

  return {
    read,
    update,

    /**
     * Gives the entries of this run, and takes over those of runs that have ended. Another window keeps its own: `onLeft` is called
     * once that is closed.
     */
    async takeOver(onLeft?: () => unknown): Promise<Entry[]> {
      holdRun()
      const held = (await locks?.query())?.held?.map(({ name }) => name)
      await update((list) => list.map((entry) => (held?.includes(entry.run) ? entry : { ...entry, run })))
      const list = await read()
      const others = new Set(list.map((entry) => entry.run ?? run).filter((other) => other !== run))
      if (onLeft) for (const other of others) void locks?.request(other, () => undefined).then(onLeft)
      return list.filter((entry) => entry.run === run)
    },
  }
}
