import { nextTick } from 'vue'
import { t } from '@/i18n/lang'
import { rootBus } from '@/lib/rootBus'
import { toast } from '@/ui/toast/toast'
import type { ChecklistApi } from '../../checklist/engine/ChecklistApi'

function tell(retry?: () => unknown): void {
  const action = retry && { label: t('Retry sending', 'checklist'), run: retry }
  toast.error(t('The answer could not be saved. Please try again.', 'checklist'), { action })
}

/**
 * An answer that was under way, or still in its field, can fail after the leave guard has let the member go. They
 * are told, and one that only lacked the network is sent when that returns.
 */
export async function sendAfterLeaving(api: ChecklistApi): Promise<void> {
  // A field gives its answer as it is taken off the screen.
  await nextTick()

  api.$on('refused', (quest) => {
    const { unsaved } = quest
    tell(unsaved && (() => watchOver(api.respond(unsaved, quest))))
  })

  async function watchOver(sending: Promise<unknown>): Promise<void> {
    await Promise.allSettled([sending])
    if (!api.getFailedRequests().length) return

    const retry = (): Promise<void> => api.retrySending().then(stopWaiting, () => tell(retry))
    // Every answer of the server says "online", so a failure of these tries is not told again and again.
    const stopWaiting = rootBus.on('online', (isOnline) => {
      if (isOnline) api.retrySending().then(stopWaiting, () => undefined)
    })
    tell(retry)
  }

  await watchOver(api.whenTried())
}
