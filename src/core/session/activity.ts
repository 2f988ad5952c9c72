import { stopwatch } from '@/lib/stopwatch'
import { appEvents } from '@/platform/appEvents'

let sinceActive = stopwatch()

export const activity = {
  /** When the member last tapped or typed anywhere, in milliseconds. */
  lastActive: Date.now(),
  inBackground: false,

  /** For how many milliseconds the member has done nothing. */
  idleTime: (): number => sinceActive(),
}

function updateLastActive(): void {
  // The first tap after a return may come before the word of the return, and must not hide how long that took.
  if (activity.inBackground) return
  activity.lastActive = Date.now()
  sinceActive = stopwatch()
}

export function trackActivity(): void {
  // On-screen keyboards raise "input" without a key press.
  for (const type of ['click', 'keypress', 'touchend', 'input']) {
    document.addEventListener(type, updateLastActive, { capture: true, passive: true })
  }
  appEvents.on('pause', () => (activity.inBackground = true))
  appEvents.on('resume', () => (activity.inBackground = false))
}
