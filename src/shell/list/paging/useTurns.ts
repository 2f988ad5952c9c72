import { getCurrentScope, onScopeDispose, ref } from 'vue'
import { within } from '@/lib/within'

/** A request may never end, and must not hold up those that the member asks for next. */
const LONGEST_TURN_MS = 10_000

type Turn = 'reload' | 'more'

/** Has a list read one thing at a time, and tells what it is reading and what has failed. */
export function useTurns() {
  const loading = ref<Turn | null>(null)
  const failed = ref<Turn | null>(null)
  let running: Promise<unknown> | undefined
  let latest = 0
  /** What is under way, or waits for its turn, counts no more. */
  const takeOver = () => {
    latest++
  }
  if (getCurrentScope()) onScopeDispose(takeOver)

  /** Runs once what is running has ended, either way. Rejects if it fails, unless another one has taken over. */
  async function take(
    turn: Turn,
    work: (isOver: () => boolean) => Promise<void>,
    failure: Turn = turn,
  ): Promise<void> {
    const own = latest
    const isOver = () => own !== latest
    const begin = async () => {
      if (!isOver()) await work(isOver)
    }
    loading.value = turn
    if (turn === 'more') failed.value = null
    const result = running ? within(LONGEST_TURN_MS, running).then(begin) : begin()
    const settled = result.catch(() => undefined)
    running = settled
    try {
      await result
    } catch (error) {
      if (isOver()) return
      failed.value = failure
      throw error
    } finally {
      if (running === settled) running = undefined
      if (!isOver()) loading.value = null
    }
  }

  return { loading, failed, takeOver, take }
}
