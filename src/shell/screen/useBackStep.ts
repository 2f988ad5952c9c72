import { rootBus } from '@/lib/rootBus'

/** While `isOpen`, a back step calls `close` in place of leaving the screen, unless something on top took it. */
export function useBackStep(isOpen: () => boolean, close: () => void): void {
  rootBus.on('beforeGoBack', (event) => {
    if (event.defaultPrevented || !isOpen()) return
    event.preventDefault()
    close()
  })
}
