import { getCurrentInstance, onActivated, onDeactivated, onUnmounted } from 'vue'
import { placeOfComponent } from '@/lib/dom/placeOfComponent'
import { turnsApart } from '@/lib/dom/turns'
import { rootBus, type AppEvents } from '@/lib/rootBus'
import { onceInView } from '@/ui/lazy/onceInView'
import { activity } from '../session/activity'

/** Reads that are due together go out so far apart, in the order of the screen, and don't come as a burst. */
const HEAD_START_MS = 80
const turnToRead = turnsApart(HEAD_START_MS)

type Reason = AppEvents['readAnew'][0] | 'news'

export interface OutdatedOptions {
  /** Coming back into view after a shorter pause does not read anew. */
  staleAfterMs?: number
  /** The caller finds out by itself which notifications concern it. */
  ignoresNews?: boolean
}

/**
 * Has `renew` called when what the caller shows may be out of date: with the app or with its tab it comes back into view,
 * the member asks for a refresh, an action has failed, or a notification has arrived ("news", which nobody has asked for).
 * `since` is when that was. Nothing is read out of sight: what a component further down shows waits until the member gets there.
 */
export function whenOutdated(
  renew: (reason: Reason, since: number) => unknown,
  { staleAfterMs = 0, ignoresNews }: OutdatedOptions = {},
): void {
  let isInView = true
  let lastRead = Date.now()
  const isSeen = () => isInView && !activity.inBackground

  const component = getCurrentInstance()
  let stopWaiting = () => {}
  /** Of several calls only the latest goes on. */
  const comesIntoView = () =>
    new Promise<void>((resolve) => {
      const element = placeOfComponent(component)
      stopWaiting()
      if (element) stopWaiting = onceInView(element, resolve)
      else resolve()
    })

  async function onOutdated(reason?: Reason, since = Date.now()): Promise<void> {
    const isUrgent = reason === 'forced' || reason === 'outdated'
    if (!isInView || (!isUrgent && since - lastRead <= staleAfterMs)) return
    if (!isUrgent) await comesIntoView()
    // The member does not wait for a turn.
    if (reason !== 'forced') await turnToRead()
    if (!isSeen()) return
    lastRead = since
    renew(reason, since)
  }

  rootBus.on('readAnew', (reason) => void onOutdated(reason))
  if (!ignoresNews) rootBus.on('newsArrived', (since) => void onOutdated('news', since))
  if (!component) return
  onUnmounted(() => stopWaiting())
  onDeactivated(() => (isInView = false))
  onActivated(() => {
    if (isInView) return
    isInView = true
    void onOutdated()
  })
}
