import { getCurrentScope, onScopeDispose } from 'vue'

const FIRST_PAUSE_MS = 5000
/** Right after the network is back, the first request often still fails. */
const PAUSE_BACK_ONLINE_MS = 1000
const LONGEST_PAUSE_MS = 60_000

/**
 * Tries what has failed again, with growing pauses, until it goes through or the calling scope ends. While the phone is
 * plainly offline it waits for the network. For reads, and for writes that find out first whether they have arrived.
 */
export function useRetries(retry: () => unknown) {
  let pause = FIRST_PAUSE_MS
  let timer: ReturnType<typeof setTimeout> | undefined
  let isWaiting = false

  function stop(): void {
    isWaiting = false
    clearTimeout(timer)
    window.removeEventListener('online', onOnline)
  }

  function go(): void {
    stop()
    void retry()
  }

  function onOnline(): void {
    pause = PAUSE_BACK_ONLINE_MS
    go()
  }

  onScopeDispose(stop)

  return {
    /** To be told of each failure, also of one that a retry has met. What fails meanwhile shares the pause. */
    hasFailed(): void {
      if (isWaiting) return
      isWaiting = true
      window.addEventListener('online', onOnline)
      if (!navigator.onLine) return
      timer = setTimeout(go, pause)
      pause = Math.min(pause * 2, LONGEST_PAUSE_MS)
    },
    /** Also when somebody else tries again. */
    isOver(): void {
      stop()
      pause = FIRST_PAUSE_MS
    },
  }
}

/** Asks until there is an answer. Never settles if the calling scope ends before that. */
export function untilAnswered<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
  const scope = getCurrentScope()
  return new Promise((resolve) => {
    const retries = useRetries(attempt)
    function attempt(): void {
      ask().then(
        (answer) => scope?.active && resolve(answer),
        () => scope?.active && retries.hasFailed(),
      )
    }
    attempt()
  })
}
