import { ref, shallowRef } from 'vue'
import { ajax } from '@/core/http/ajax'
import { isRefusal, RefusedError } from '@/core/http/answers'
import { isFinalRefusal } from '@/core/http/refusals'
import { whenZubsChange } from '@/core/zubs/whenZubsChange'
import { DeferredWithUpdate, type UpdatingPromise } from '@/lib/DeferredWithUpdate'
import { detached, lazy } from '@/lib/detached'
import { rootBus } from '@/lib/rootBus'
import { useRetries } from '@/lib/useRetries'
import { toFlag, type WireFlag } from '@/lib/wire'

/** Data that many screens read and that is loaded once: the stored answer first, then the fresh one. */
export interface Reference<Data> {
  /** Reactive, and empty until the first answer. Reading it, or anything derived from it, starts the load. */
  readonly data: Data
  readonly isResolved: boolean
  /** The first read ended without data; `load` tries again. */
  readonly hasFailed: boolean
  /** Resolves once there is data, and reports every later change as an update. */
  load(): UpdatingPromise<Data>
  /** Asks the server again, and tells whether it has answered. A failure leaves the data as it was. */
  refresh(): Promise<boolean>
}

export interface ReferenceAnswer {
  success?: WireFlag
}

interface Source<Answer, Data> {
  endpoint: string
  /** The key by which the server's cache hint names this data. */
  cacheKey?: string
  /** Holds the first read back. */
  after?: () => Promise<unknown>
  /** The endpoint's answers count even without `success`. */
  acceptsAnyAnswer?: boolean
  /** Also given an answer without any field, for the data shown until the first real one. */
  read: (answer: Partial<Answer>) => Data
}

export function defineReference<Answer extends ReferenceAnswer, Data>(
  source: Source<Answer, Data>,
): Reference<Data> {
  const held = shallowRef<{ data: Data }>()
  const hasFailed = ref(false)
  const empty = lazy(() => source.read({}))
  let deferred = new DeferredWithUpdate<Data>()

  /** A promise that has failed stays so. Those who saw that and still listen recover with the next one. */
  function recover(): void {
    if (!hasFailed.value) return
    hasFailed.value = false
    const earlier = deferred
    deferred = new DeferredWithUpdate()
    const relay = (data: Data) => earlier.resolve(data)
    detached(() => void deferred.promise.each(relay, () => undefined))
  }

  function accept(data: Data): void {
    held.value = { data }
    recover()
    deferred.resolve(data)
  }

  const counts = (answer: Answer | null): answer is Answer =>
    Boolean(answer && (toFlag(answer.success) || source.acceptsAnyAnswer))

  const retries = lazy(() => useRetries(refresh))

  /** What the phone has kept stands in only until the server has answered. */
  function tryAgain(reason: unknown): void {
    if (!isFinalRefusal(reason)) retries().hasFailed()
  }

  function fail(reason: unknown): void {
    hasFailed.value = !held.value
    deferred.reject(reason)
    tryAgain(reason)
  }

  function readThroughStore(): void {
    void ajax<Answer | null>(source.endpoint)
      .getc()
      .map((answer) => {
        if (counts(answer)) return source.read(answer)
        throw new RefusedError(answer)
      })
      .each(accept, fail)
  }

  function read(): void {
    if (source.after) source.after().then(readThroughStore, fail)
    else detached(readThroughStore)
  }

  async function refresh(): Promise<boolean> {
    try {
      const answer = await ajax<Answer | null>(source.endpoint).get()
      retries().isOver()
      if (isRefusal(answer) || !counts(answer)) return false
      accept(source.read(answer))
      return true
    } catch (reason) {
      tryAgain(reason)
      return false
    }
  }

  const start = lazy(() => {
    rootBus.on('cacheUpdated', (keys) => {
      if (source.cacheKey && keys.includes(source.cacheKey)) void refresh()
    })
    whenZubsChange(refresh)
    read()
  })

  return {
    get data() {
      start()
      return held.value ? held.value.data : empty()
    },
    get isResolved() {
      start()
      return held.value !== undefined
    },
    get hasFailed() {
      return hasFailed.value
    },
    load() {
      start()
      if (hasFailed.value) {
        recover()
        read()
      }
      return deferred.promise
    },
    refresh,
  }
}
