import { hasPhoneBridge } from './bridge'
import { loadDeviceInfo } from './device'

let isDone = false
const waiting: (() => void)[] = []

function documentEvent(name: string): Promise<unknown> {
  return new Promise((resolve) => document.addEventListener(name, resolve, { once: true }))
}

async function platformReady(): Promise<void> {
  if (hasPhoneBridge) await Promise.all([documentEvent('deviceready'), loadDeviceInfo()])
  else if (document.readyState === 'loading') await documentEvent('DOMContentLoaded')
}

/** The ready queue: whatever needs the phone, or its device facts, waits here. */
export const onInit = {
  prepare(): void {
    void platformReady().then(() => onInit.initDone())
  },

  /** Calls back at once when the phone is ready, else in order of arrival as soon as it is. */
  ready(callback: () => void): void {
    if (isDone) callback()
    else waiting.push(callback)
  },

  initDone(): void {
    isDone = true
    for (const callback of waiting.splice(0)) {
      try {
        callback()
      } catch (error) {
        // Reported as uncaught, without keeping the rest of the app from starting.
        setTimeout(() => {
          throw error
        })
      }
    }
  },
}
