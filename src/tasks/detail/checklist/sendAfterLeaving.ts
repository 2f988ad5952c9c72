import { nextTick } from 'vue'
import { t } from '@/i18n/lang'
import { rootBus } from '@/lib/rootBus'
import { toast } from '@/ui/toast/toast'
import type { ChecklistApi } from '../../checklist/engine/ChecklistApi'

/**
 * An answer that was under way, or still in its field, can fail after the leave guard has let the member go. They
 * are told, and it is sent when the network returns.
 */
export async function sendAfterLeaving(api: ChecklistApi): Promise<void> {
  // A field gives its answer as it is taken off the screen.
  await nextTick()
  await api.whenTried()
  if (!api.getFailedRequests().length) return

  const stopWaiting = rootBus.on('online', (isOnline) => void (isOnline && retry()))

  function retry(): Promise<void> {
    return api.retrySending().then(stopWaiting, tell)
  }

  function tell(): void {
    const action = { label: t('Retry sending', 'checklist'), run: retry }
    toast.error(t('The answer could not be saved. Please try again.', 'checklist'), { action })
  }

  tell()
}
