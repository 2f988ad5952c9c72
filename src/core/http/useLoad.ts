import { onScopeDispose, shallowRef, watch, type Ref, type WatchSource } from 'vue'
import { isSame } from '@/lib/collections/keepSame'
import type { UpdatingPromise } from '@/lib/DeferredWithUpdate'
import { useRetries } from '@/lib/useRetries'
import { is_offline } from '../session/connection'
import { isFinalRefusal } from './refusals'

export interface Load<T> {
  /** The latest value. It stays during a reload and after a failed one. */
  data: Ref<T | undefined>
  /** Why the latest attempt failed; undefined when it did not. */
  failure: Ref<unknown>
  /** True until the latest attempt has given its first value or failed. */
  isLoading: Ref<boolean>
  /** Whether the app is without a connection, which then explains a failure. */
  isOffline: Readonly<Ref<boolean>>
  /** Never rejects: a failure shows in `failure`. */
  reload: () => Promise<void>
  /** A read that has failed for a passing reason is tried again until it goes through. */
  retriesItself: true
}

/**
 * A screen's read, started at once. Of overlapping reads the latest wins, and both answers of a cached read
 * arrive. When `subject` changes, what was shown is dropped and read anew. A read that fails for a passing reason is
 * tried again until it goes through; meanwhile the failure stays on show.
 */
export function useLoad<T>(read: () => Promise<T> | UpdatingPromise<T>, subject?: WatchSource): Load<T> {
  const data = shallowRef<T>()
  const failure = shallowRef<unknown>()
  const isLoading = shallowRef(false)
  const retries = useRetries(() => attempt({ isRetry: true }))
  let latest = 0

  async function attempt({ isRetry = false } = {}) {
    const own = ++latest
    const settle = (value: T | undefined, reason?: unknown) => {
      if (own !== latest) return
      // What is unchanged is not drawn anew.
      if (!isSame(data.value, value)) data.value = value
      failure.value = reason
      isLoading.value = false
    }
    const fail = (reason: unknown) => {
      settle(data.value, reason ?? new Error('Loading failed'))
      if (own === latest && !isFinalRefusal(reason)) retries.hasFailed()
    }

    if (!isRetry) {
      retries.isOver()
      isLoading.value = true
      failure.value = undefined
    }
    try {
      const reading = read()
      // A retry shows what is stored already.
      const take = (value: T) => {
        if (isRetry && 'each' in reading && reading.isProvisional()) return
        settle(value)
        if (own === latest) retries.isOver()
      }
      if ('each' in reading) await reading.each(take, fail).catch(() => undefined)
      else take(await reading)
    } catch (reason) {
      fail(reason)
    }
  }

  const reload = () => attempt()

  if (subject) {
    watch(subject, () => {
      data.value = undefined
      void reload()
    })
  }
  onScopeDispose(() => latest++)
  void reload()

  return { data, failure, isLoading, isOffline: is_offline, reload, retriesItself: true }
}
