import { createEventBus, type Cancellable } from './eventBus'

/**
 * The app-wide events, by name, each with the arguments that it carries. The module that raises an event
 * declares it:
 *
 *     declare module '@/lib/rootBus' {
 *       interface AppEvents { cacheUpdated: [keys: string[]] }
 *     }
 */
export interface AppEvents {
  /**
   * What is on show may be out of date: the app came back to the foreground, the member asked for a refresh ("forced"), or
   * an action has failed, which shows that the server knows more ("outdated").
   */
  readAnew: [reason?: 'forced' | 'outdated']
  /** The bell has something new, which lists that are on show may lack. `since` is when the server was asked for it. */
  newsArrived: [since: number]
  /** A back step is about to leave the screen. Whatever lies on top closes itself and prevents it. */
  beforeGoBack: [event: Cancellable, urls: { curUrl: string | null; prevUrl: string | null }]
}

export const rootBus = createEventBus<AppEvents>()
