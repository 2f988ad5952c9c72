import { shallowRef } from 'vue'
import { createTapGuard } from '../header/tapGuard'

const PANEL_GUARD_MS = 200

const showNotifications = shallowRef(false)
const guard = createTapGuard()

/** The panel that drops down from the header's bell. */
export const notificationPanel = {
  get isOpen(): boolean {
    return showNotifications.value
  },

  /** The panel has only just appeared: a tap on it is the rest of a double tap on the bell. */
  get isSettling(): boolean {
    return guard.isRunning()
  },

  toggle(): void {
    if (guard.pass(PANEL_GUARD_MS)) showNotifications.value = !showNotifications.value
  },

  close(): void {
    showNotifications.value = false
  },
}
