import { getCurrentScope, onScopeDispose } from 'vue'
import { detached } from './detached'

type Listener<T> = (value: T) => void

/**
 * A promise whose source may answer again: the first value settles it, later values reach `update` and later
 * failures `mistake`. Awaiting it gives the first value only.
 *
 * Callbacks registered while a component or effect scope is being set up end with that scope.
 */
export interface UpdatingPromise<T> extends Promise<T> {
  /** A callback that comes after an update is given the latest one. */
  update(callback: Listener<T>): this
  mistake(callback: Listener<unknown>): this
  release(callback: Listener<T>): void
  /** Calls back with every value, the first included, and with every failure. */
  each(onValue: Listener<T>, onFailure: Listener<unknown>): this
  /** Whether the latest value only stands in until the source has answered, as one from the store does. */
  isProvisional(): boolean
  /** When the latest value was asked for, in milliseconds; 0 for one that is older than this run of the app. */
  askedAt(): number
  /** The same deliveries, converted, whoever has asked for them. What `convert` throws is delivered as a failure. */
  map<Result>(convert: (value: T) => Result): UpdatingPromise<Result>
}

export class DeferredWithUpdate<T> {
  readonly promise: UpdatingPromise<T>
  /** Whether a value has been delivered. */
  isResolved = false
  isProvisional = () => false
  askedAt = () => this.createdAt

  private readonly createdAt = Date.now()
  private settle?: { resolve: Listener<T>; reject: Listener<unknown> }
  private latestUpdate?: { value: T }
  private readonly updates = new Set<Listener<T>>()
  private readonly mistakes = new Set<Listener<unknown>>()

  constructor() {
    const first = new Promise<T>((resolve, reject) => (this.settle = { resolve, reject }))
    // A shared deferred may fail before anybody asks for it; those who ask later still see the failure.
    first.catch(() => undefined)

    this.promise = Object.assign(first, {
      update: (callback: Listener<T>) => {
        subscribe(this.updates, callback)
        const missed = this.latestUpdate
        if (missed) {
          queueMicrotask(() => {
            if (this.updates.has(callback)) callback(missed.value)
          })
        }
        return this.promise
      },
      mistake: (callback: Listener<unknown>) => {
        subscribe(this.mistakes, callback)
        return this.promise
      },
      release: (callback: Listener<T>) => void this.updates.delete(callback),
      each: (onValue: Listener<T>, onFailure: Listener<unknown>) => {
        first.then(
          (value) => {
            if (this.updates.has(onValue)) onValue(value)
          },
          (reason: unknown) => {
            if (this.mistakes.has(onFailure)) onFailure(reason)
          },
        )
        return this.promise.update(onValue).mistake(onFailure)
      },
      isProvisional: () => this.isProvisional(),
      askedAt: () => this.askedAt(),
      map: <Result>(convert: (value: T) => Result) => {
        const mapped = new DeferredWithUpdate<Result>()
        mapped.isProvisional = this.isProvisional
        mapped.askedAt = this.askedAt
        const deliverConverted = (value: T) => {
          try {
            mapped.resolve(convert(value))
          } catch (error) {
            mapped.reject(error)
          }
        }
        // Others may wait for it, too, when the screen that has asked first is left.
        detached(() => void this.promise.each(deliverConverted, (reason) => mapped.reject(reason)))
        return mapped.promise
      },
    })
  }

  /** A value after a failure counts as an update, so that listeners recover when the source does. */
  resolve(value: T): void {
    this.isResolved = true
    const settle = this.takeSettle()
    if (settle) {
      settle.resolve(value)
    } else {
      this.latestUpdate = { value }
      deliver(this.updates, value)
    }
  }

  reject(reason: unknown): void {
    const settle = this.takeSettle()
    if (settle) settle.reject(reason)
    else deliver(this.mistakes, reason)
  }

  private takeSettle() {
    const { settle } = this
    this.settle = undefined
    return settle
  }
}

function subscribe<T>(listeners: Set<T>, listener: T): void {
  listeners.add(listener)
  if (getCurrentScope()) onScopeDispose(() => listeners.delete(listener))
}

/** Asynchronous like a promise's own callbacks, so that an update never overtakes the first value. */
function deliver<T>(listeners: Set<Listener<T>>, value: T): void {
  for (const listener of listeners) {
    queueMicrotask(() => {
      if (listeners.has(listener)) listener(value)
    })
  }
}
