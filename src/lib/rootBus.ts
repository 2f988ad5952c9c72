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
  /** The app came back to the foreground, or the member asked for a refresh ("forced"). */
  resumeApp: [reason?: 'forced']
  /** A back step is about to leave the screen. Whatever lies on top closes itself and prevents it. */
  beforeGoBack: [event: Cancellable, urls: { curUrl: string | null; prevUrl: string | null }]
}

export const rootBus = createEventBus<AppEvents>()
