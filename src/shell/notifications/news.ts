import { ajax } from '@/core/http/ajax'
import { rootBus } from '@/lib/rootBus'

/** Pushes often come several at once. */
const SHORT_PAUSE_MS = 1000
/** In a busy hotel there is always something new, and a phone that read all of it at once would do nothing else. */
const LONG_PAUSE_MS = 15_000
/** A request may never end. */
const LONGEST_WAIT_MS = 60_000

let timer: ReturnType<typeof setTimeout> | undefined
let latest = 0
let toldAt = -Infinity

/** Tells the screens of what the bell has got, once for all that comes together. */
export const news = {
  /** `askedAt` is when the server was asked for it. */
  arrived(askedAt: number): void {
    latest = askedAt
    if (timer) return
    const arrivedAt = Date.now()
    const tellIn = (pause: number) => void (timer = setTimeout(tell, pause))
    function tell(): void {
      // On a slow line it would overtake whatever is on its way, time and again, and no screen would ever be filled.
      if (ajax.getSync() && Date.now() - arrivedAt < LONGEST_WAIT_MS) {
        tellIn(SHORT_PAUSE_MS)
        return
      }
      timer = undefined
      toldAt = Date.now()
      rootBus.emit('newsArrived', latest)
    }
    tellIn(Math.max(SHORT_PAUSE_MS, toldAt + LONG_PAUSE_MS - arrivedAt))
  },

  clear(): void {
    clearTimeout(timer)
    timer = undefined
    toldAt = -Infinity
  },
}
