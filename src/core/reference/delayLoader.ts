import { DeferredWithUpdate, type UpdatingPromise } from '@/lib/DeferredWithUpdate'

const started = new WeakSet<object>()

/** Puts off the first load of reference data, so that a list's own request goes first. Later calls do not wait. */
export function delayLoader<Data>(
  service: { load(): UpdatingPromise<Data> },
  delayMs: number,
): UpdatingPromise<Data> {
  const deferred = new DeferredWithUpdate<Data>()
  setTimeout(
    () => {
      started.add(service)
      void service.load().each(
        (data) => deferred.resolve(data),
        (failure) => deferred.reject(failure),
      )
    },
    started.has(service) ? 0 : delayMs,
  )
  return deferred.promise
}
