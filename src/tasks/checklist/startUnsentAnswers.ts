/*
 * Hands over a callback that imports the answer queue only when it runs, then starts it.
 */
import { startUnsent } from '@/common/unsent/startUnsent'

export function startUnsentAnswers(): void {
  startUnsent('checklistAnswers', async () => {
    const { answerQueue } = await import('./engine/answerQueue')
    await answerQueue.start()
  })
}
