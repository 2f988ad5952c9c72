import { compression } from './compression'
import { webStorage } from './webStorage'

const PROTECTED_LIST = 'protect'
const LONGEST_PLAIN_TEXT = 1000
/** Compressing more than this takes a cheap phone long enough to be felt. */
const LONGEST_QUICK_TEXT = 100_000

/** Unsent chat messages survive a full store, whichever member's namespace they are in. */
const ALWAYS_PROTECTED = /^\d+(messageQueue|tmpChats)$/

/** What a start without a network needs. It stays as long as a full store has other room. */
const NEEDED_AT_START =
  /^\d+((zub|group|zub2user|group2user|zub\/current|user\/rightInfo)\.json|user\/getUserSettings)$/

/**
 * The compressed values that were read and not yet written again, by full key. Most cached answers come back from the
 * server unchanged, and compressing a large one anew would hold up the screen for half a second.
 */
const lastRead = new Map<string, { json: string; compressed: string }>()

/**
 * The texts that the web storage does not have, by full key: they are still being compressed, or the phone has refused them. A
 * later write or removal of the key cancels its entry.
 */
const underWay = new Map<string, string>()

interface StoreOptions {
  /** Keeps the value when a full store is cleared to make room. */
  protect?: boolean
  /** By itself, the store compresses what is long. */
  compress?: 'auto' | 'always' | 'never'
}

export interface StoreNamespace {
  /** The stored value, or null when there is none or it cannot be read. `T` is what the owner of the key wrote. */
  getItem<T = unknown>(key: string): Promise<T | null>
  /**
   * Never fails: a full store is cleared to make room. Resolves with whether the phone has stored the value. A protected one
   * that it has refused is there for as long as the app runs.
   */
  setItem(key: string, value: unknown, options?: StoreOptions): Promise<boolean>
  /**
   * For what can be fetched again. Like `setItem`, but a very large value is compressed without holding up the
   * screen: `getItem` has it at once, the web storage a moment later.
   */
  cacheItem(key: string, value: unknown): void
  removeItem(key: string): void
  /** Removes every key of the namespace, protected or not, and counts them. */
  clear(): number
}

/** A namespace of the local JSON store: "", "login" or a member's ID. */
export function localStorageCache(prefix: string): StoreNamespace {
  return {
    getItem: <T>(key: string) => Promise.resolve(read(prefix + key) as T | null),

    setItem(key, value, { protect = false, compress = 'auto' } = {}) {
      const json = JSON.stringify(value ?? null)
      const shouldCompress =
        compress === 'always' || (compress === 'auto' && json.length > LONGEST_PLAIN_TEXT)
      const text = shouldCompress ? compressed(prefix + key, json) : json
      return Promise.resolve(write(prefix + key, text, protect))
    },

    cacheItem(key, value) {
      const fullKey = prefix + key
      const json = JSON.stringify(value ?? null)
      if (json.length <= LONGEST_PLAIN_TEXT) write(fullKey, json, false)
      else if (json.length <= LONGEST_QUICK_TEXT || lastRead.get(fullKey)?.json === json)
        write(fullKey, compressed(fullKey, json), false)
      else if (underWay.get(fullKey) !== json) void writeAside(fullKey, json)
    },

    removeItem: (key) => remove(prefix + key),

    clear() {
      const all = new Set([...webStorage.keys(), ...underWay.keys()])
      const keys = [...all].filter((key) => key.startsWith(prefix))
      keys.forEach(remove)
      return keys.length
    },
  }
}

/** What any JSON begins with. A compressed text may do so too. */
const JSON_START = /^[[{"\-\dtfn]/

function read(fullKey: string): unknown {
  const text = underWay.get(fullKey) ?? webStorage.getItem(fullKey)
  if (!text || text === '{}') return null
  // An error is dear: to say where it came from, the engine parses the whole file once more.
  if (!JSON_START.test(text)) return readCompressed(fullKey, text)
  try {
    return JSON.parse(text)
  } catch {
    return readCompressed(fullKey, text)
  }
}

function readCompressed(fullKey: string, text: string): unknown {
  try {
    const json = compression.decompress(text)
    lastRead.set(fullKey, { json, compressed: text })
    return JSON.parse(json)
  } catch {
    return null
  }
}

function compressed(fullKey: string, json: string): string {
  const known = lastRead.get(fullKey)
  lastRead.delete(fullKey)
  return known?.json === json ? known.compressed : compression.compress(json)
}

async function writeAside(fullKey: string, json: string): Promise<void> {
  const isWanted = () => underWay.get(fullKey) === json
  const finishNow = () => isWanted() && write(fullKey, compression.compress(json), false)

  lastRead.delete(fullKey)
  underWay.set(fullKey, json)
  window.addEventListener('pagehide', finishNow)
  const text = await compression.compressAside(json)
  window.removeEventListener('pagehide', finishNow)
  if (isWanted()) write(fullKey, text, false)
}

function remove(fullKey: string): void {
  underWay.delete(fullKey)
  webStorage.removeItem(fullKey)
}

function write(fullKey: string, text: string, protect: boolean): boolean {
  underWay.delete(fullKey)
  const attempt = () => (!protect || addToProtected(fullKey)) && tryWrite(fullKey, text)
  if (attempt()) return true
  for (const kept of [[ALWAYS_PROTECTED, NEEDED_AT_START], [ALWAYS_PROTECTED]]) {
    removeUnprotected(kept)
    if (attempt()) return true
  }
  // What the member has written lasts at least while the app runs.
  if (protect) underWay.set(fullKey, text)
  return false
}

function tryWrite(fullKey: string, text: string): boolean {
  try {
    webStorage.setItem(fullKey, text)
    return true
  } catch {
    return false
  }
}

function removeUnprotected(alsoKept: readonly RegExp[]): void {
  const kept = new Set([PROTECTED_LIST, ...getProtected()])
  for (const key of webStorage.keys()) {
    if (!kept.has(key) && !alsoKept.some((keys) => keys.test(key))) webStorage.removeItem(key)
  }
}

/** What has been removed since leaves the list, which would otherwise grow with each comment. */
function addToProtected(fullKey: string): boolean {
  const keys = getProtected()
  if (keys.includes(fullKey)) return true
  const isThere = (key: string) => underWay.has(key) || webStorage.getItem(key) !== null
  return tryWrite(PROTECTED_LIST, JSON.stringify([...keys.filter(isThere), fullKey]))
}

function getProtected(): string[] {
  const list = read(PROTECTED_LIST)
  return Array.isArray(list) ? list.filter((key) => typeof key === 'string') : []
}
