import { Capacitor, type PluginListenerHandle } from '@capacitor/core'

/** Whether the page runs in the phone app's own web view. False in a browser and inside a native host. */
export const hasPhoneBridge = Capacitor.isNativePlatform()

/** Asked without loading the plugin's code, which every adapter imports on first use. */
export function hasPlugin(name: string): boolean {
  return hasPhoneBridge && Capacitor.isPluginAvailable(name)
}

/** Rejects an operation of a facility that this device lacks. Callers ask `isAvailable` first. */
export function absent(facility: string): Promise<never> {
  return Promise.reject(new Error(`No ${facility} available`))
}

/** For a call whose outcome changes nothing for the caller. */
export function unawaited(work: Promise<unknown>): void {
  work.catch((error: unknown) => console.warn('A phone facility failed', error))
}

/** Turns a plugin subscription, which is set up asynchronously, into a function that ends it. */
export function toRemover(subscription: Promise<PluginListenerHandle>): () => void {
  unawaited(subscription)
  return () => unawaited(subscription.then((handle) => handle.remove()))
}

/** The `code` that a plugin put on its failure. */
export function failureCode(error: unknown): unknown {
  return typeof error === 'object' && error !== null && 'code' in error ? error.code : undefined
}
