import { nextTick } from 'vue'
import { t } from '@/i18n/lang'
import { rootBus } from '@/lib/rootBus'
import { toast } from '@/ui/toast/toast'
import type { ChecklistApi } from '../../checklist/engine/ChecklistApi'

/** Checklists whose screen was left with answers unsent, by a key that names each from one visit to the next. */
const left = new Map<string, ChecklistApi>()
const takenBack = new WeakSet<ChecklistApi>()

function tell(retry?: () => unknown): void {
  const action = retry && { label: t('Retry sending', 'checklist'), run: retry }
  toast.error(t('The answer could not be saved. Please try again.', 'checklist'), { action })
}

/**
 * An answer that is queued, under way or still in its field can fail after the member has left. They are told, and
 * one that only lacked the network is sent when that returns.
 */
export async function sendAfterLeaving(api: ChecklistApi, key: string): Promise<void> {
  // A field gives its answer as it is taken off the screen.
  await nextTick()

  api.$on('refused', (quest) => {
    const { unsaved } = quest
    tell(unsaved && (() => watchOver(api.respond(unsaved, quest))))
  })

  async function watchOver(sending: Promise<unknown>): Promise<void> {
    left.set(key, api)
    await Promise.allSettled([sending])
    if (takenBack.has(api)) return
    if (!api.getFailedRequests().length) return void left.delete(key)

    const retry = (): Promise<void> => api.retrySending().then(stopWaiting, () => tell(retry))
    // Every answer of the server says "online", so a failure of these tries is not told again and again.
    const stopWaiting = rootBus.on('online', (isOnline) => {
      if (takenBack.has(api)) stopWaiting()
      else if (isOnline) api.retrySending().then(stopWaiting, () => undefined)
    })
    tell(retry)
  }

  await watchOver(api.whenTried())
}

/** For a screen that shows the checklist again: what was left unsent is its business from now on. */
export function takeBack(key: string): ChecklistApi | undefined {
  const api = left.get(key)
  left.delete(key)
  if (api) takenBack.add(api)
  return api
}
