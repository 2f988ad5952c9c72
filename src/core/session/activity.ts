import { appEvents } from '@/platform/appEvents'

export const activity = {
  /** When the member last tapped or typed anywhere, in milliseconds. */
  lastActive: Date.now(),
  inBackground: false,
}

function updateLastActive(): void {
  activity.lastActive = Date.now()
}

export function trackActivity(): void {
  // On-screen keyboards raise "input" without a key press.
  for (const type of ['click', 'keypress', 'touchend', 'input']) {
    document.addEventListener(type, updateLastActive, { capture: true, passive: true })
  }
  appEvents.on('pause', () => (activity.inBackground = true))
  appEvents.on('resume', () => (activity.inBackground = false))
}
