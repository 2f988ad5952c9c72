import { rootBus } from '@/lib/rootBus'

/**
 * What "Refresh" in the header reads anew, and an action that has failed, for a screen that stays as it is when the
 * app merely comes back.
 */
export function useRefresh(reload: () => unknown): void {
  rootBus.on('readAnew', (reason) => {
    if (reason) void reload()
  })
}
