import { ref } from 'vue'

const isOn = ref(false)
const waiting: (() => void)[] = []

/**
 * Whether something hides the app, such as the PIN lock. The dialog stack says so. What comes from outside meanwhile, be
 * it a push, a link or an NFC tag, waits here.
 */
export const appLock = {
  /** Reactive. */
  get isOn(): boolean {
    return isOn.value
  },

  set(isLocked: boolean): void {
    isOn.value = isLocked
    while (!isOn.value && waiting.length) waiting.shift()?.()
  },

  /** Does it at once, or else as soon as the lock is gone. */
  afterwards(work: () => void): void {
    if (isOn.value) waiting.push(work)
    else work()
  },

  /** Resolves then. */
  gone: (): Promise<void> => new Promise((resolve) => appLock.afterwards(resolve)),

  /**
   * For what the phone itself shows, which lies above every page. It waits for the lock to go; whoever answers it under a
   * lock that came later need not be the member, and has chosen nothing.
   */
  ask<Answer>(show: () => Promise<Answer>, nothing: Answer): Promise<Answer> {
    return new Promise((resolve, reject) => {
      appLock.afterwards(() => {
        show().then((answer) => resolve(isOn.value ? nothing : answer), reject)
      })
    })
  },
}
