import { userCore } from '@/core/session/userCore'
import { realAppVersion } from '@/platform/build'
import { localStorageCache } from './localStorageCache'

/**
 * What the app has made of the server's answers, kept for its next start. Another version of the app may make something else of
 * them, so it reads them anew.
 */
export function recordCache<Records>(key: string) {
  const store = localStorageCache(String(userCore.get().ID))
  return {
    async read(): Promise<Records | undefined> {
      const held = await store.getItem<{ version?: string; records: Records }>(key)
      return held?.version === realAppVersion ? held.records : undefined
    },
    keep: (records: Records): void => store.cacheItem(key, { version: realAppVersion, records }),
  }
}
