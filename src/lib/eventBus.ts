import { getCurrentScope, onScopeDispose } from 'vue'

/** Passed along with an event that listeners may veto. */
export class Cancellable {
  defaultPrevented = false

  preventDefault(): void {
    this.defaultPrevented = true
  }
}

type EventMap<Events> = Record<keyof Events, unknown[]>
type Handler<Args extends unknown[]> = (...args: Args) => void

export interface EventBus<Events extends EventMap<Events>> {
  /**
   * Returns the function that unsubscribes. Called while a component or effect scope is being set up, the
   * subscription also ends with that scope; a service that must outlive it wraps the call in `detached`.
   */
  on<Name extends keyof Events>(name: Name, handler: Handler<Events[Name]>): () => void
  once<Name extends keyof Events>(name: Name, handler: Handler<Events[Name]>): () => void
  /** Calls the handlers at once, in the order in which they subscribed. */
  emit<Name extends keyof Events>(name: Name, ...args: Events[Name]): void
}

export function createEventBus<Events extends EventMap<Events>>(): EventBus<Events> {
  const subscriptions: { [Name in keyof Events]?: Set<{ handler: Handler<Events[Name]> }> } = {}

  const bus: EventBus<Events> = {
    on(name, handler) {
      const subscription = { handler }
      const list = (subscriptions[name] ??= new Set())
      list.add(subscription)
      const off = () => void list.delete(subscription)
      if (getCurrentScope()) onScopeDispose(off)
      return off
    },

    once(name, handler) {
      const off = bus.on(name, (...args) => {
        off()
        handler(...args)
      })
      return off
    },

    emit(name, ...args) {
      const list = subscriptions[name]
      if (!list) return
      for (const subscription of [...list]) {
        if (list.has(subscription)) subscription.handler(...args)
      }
    },
  }
  return bus
}
