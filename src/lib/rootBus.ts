import { createEventBus } from './eventBus'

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
}

export const rootBus = createEventBus<AppEvents>()
