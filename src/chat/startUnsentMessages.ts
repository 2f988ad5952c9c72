/*
 * Registers the message queue with `startUnsent`, importing it only when the callback runs.
 */
import { startUnsent } from '@/common/unsent/startUnsent'

export function startUnsentMessages(): void {
  startUnsent('messageQueue', async () => {
    const { messageQueue } = await import('./conversation/queue/messageQueue')
    messageQueue.start()
  })
}
