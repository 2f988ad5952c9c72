import type { StoreNamespace } from './localStorageCache'

/** As a namespace of the store, but gone with the app. */
export function memoryCache(): Pick<StoreNamespace, 'getItem' | 'cacheItem'> {
  const held = new Map<string, unknown>()
  return {
    getItem: <T>(key: string) => Promise.resolve((held.get(key) ?? null) as T | null),
    cacheItem: (key, value) => void held.set(key, value),
  }
}
