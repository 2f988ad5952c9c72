import { computed, onScopeDispose, shallowRef, watch, type Ref, type WatchSource } from 'vue'
import { isSame } from '@/lib/collections/keepSame'
import type { UpdatingPromise } from '@/lib/DeferredWithUpdate'
import { useRetries } from '@/lib/useRetries'
import { activity } from '../session/activity'
import { is_offline } from '../session/connection'
import { whenOutdated, type OutdatedOptions } from './whenOutdated'
import { isFinalRefusal } from './refusals'

/** Within this time, what a tap has changed reaches the reads that follow it. */
const LONGEST_TAP_MS = 5000

export type Reading<T> = Promise<T> | UpdatingPromise<T>

/** In the `background` the member has not asked for it, so it does not count as read. */
type Read<T> = (options: { background?: true }) => Reading<T>

export interface Load<T> {
  /**
   * The latest value. It stays during a reload and after a failed one. It can be set to what a change has made of it or, until
   * the server has answered, to what stands in for it.
   */
  data: Ref<T | undefined>
  /** Why the latest attempt failed; undefined when it did not. */
  failure: Ref<unknown>
  /** True until the latest attempt has given its first value or failed. */
  isLoading: Ref<boolean>
  /** Whether the app is without a connection, which then explains a failure. */
  isOffline: Readonly<Ref<boolean>>
  /** Never rejects: a failure shows in `failure`. What was asked for before is out of date. */
  reload: () => Promise<void>
  /** As `reload`, but everything stays as it is shown until the answer is there. */
  refresh: () => Promise<void>
  /** For the member: a `reload`, unless one is still on its way. Then the first answer counts. */
  askAgain: () => Promise<void>
  /** A read that has failed for a passing reason is tried again until it goes through. */
  retriesItself: true
}

interface OwnLoad<T> extends Load<T> {
  /** `ask` stands in for the usual read, this once. */
  refresh: (ask?: () => Reading<T>) => Promise<void>
  /** Shows what a change has made of the value. What was asked for before that is out of date. */
  show: (value: T | undefined) => void
}

export interface LoadOptions<T> extends OutdatedOptions {
  /** Gives what follows `shown` on the screen. `storedAt` is for an answer that the phone has kept. */
  take?: (answer: T, shown?: T, storedAt?: number) => T
  /**
   * Told once, and only of what the member has asked for: in the background nobody may be there to hear it.
   */
  onFailure?: (reason: unknown) => void
}

/**
 * A screen's read, started at once. Both answers of a cached read arrive, and no answer gives way to an older
 * one. When `subject` changes, what was shown is dropped and read anew. A read that fails for a passing
 * reason is tried again until it goes through; meanwhile the failure stays on show.
 *
 * What may be out of date is read anew by itself, as when the app or a tab comes back into view, or when the
 * bell has something new. What is on show stays meanwhile.
 */
export function useLoad<T>(read: Read<T>, subject?: WatchSource, options: LoadOptions<T> = {}): OwnLoad<T> {
  const { load, askedAt } = createLoad(read, subject, options)
  whenOutdated((reason, since) => {
    if (askedAt() >= since) return
    if (reason === 'forced') void load.askAgain()
    else void load.refresh(reason === 'news' ? () => read({ background: true }) : undefined)
  }, options)
  return load
}

/** The same for what is not read anew by itself: what a form is filled with, and what hardly ever changes. */
export const useLoadOnce = <T>(
  read: Read<T>,
  subject?: WatchSource,
  options: LoadOptions<T> = {},
): OwnLoad<T> => createLoad(read, subject, options).load

/** What is unchanged is not drawn anew. */
const keepUnchanged = <T>(value: T, shown?: T): T =>
  shown !== undefined && isSame(shown, value) ? shown : value

function createLoad<T>(
  read: Read<T>,
  subject: WatchSource | undefined,
  { take = keepUnchanged, onFailure }: LoadOptions<T>,
) {
  const shown = shallowRef<T>()
  const failure = shallowRef<unknown>()
  const isLoading = shallowRef(false)
  const askAnew = () => read({})
  /** What a retry repeats: in the background it stays there. */
  let lastAsked: () => Reading<T> = askAnew
  const retries = useRetries(() => refresh(lastAsked))
  let latest = 0
  /** Earlier reads are out of date: a later one has been answered, or things have changed since. */
  let oldest = 0
  let askedAt = 0
  /** What is on show is the server's answer to the latest `reload`. */
  let isComplete = false
  /** The member has asked, and knows of no answer and no failure yet. */
  let isAwaited = false
  let isGone = false

  function accept(value: T | undefined): void {
    shown.value = value
    failure.value = undefined
    isLoading.value = false
    retries.isOver()
  }

  /** `isAgain`: the same was asked before, and the first answer counts. */
  async function refresh(ask = askAnew, isAgain = false): Promise<void> {
    if (isGone) return
    const own = ++latest
    const isLate = () => own < oldest || (isAgain && isComplete)
    lastAsked = ask
    askedAt = Date.now()
    try {
      const reading = ask()
      const onValue = (value: T) => {
        const isStored = 'each' in reading && reading.isProvisional()
        // What is on show, if only a failure, says more than what is stored.
        if (isLate() || (isStored && (shown.value ?? failure.value) !== undefined)) return
        isComplete = !isStored
        if (isComplete) {
          oldest = own
          isAwaited = false
        }
        accept(take(value, shown.value, isStored ? reading.askedAt() : undefined))
      }
      if ('each' in reading) await reading.each(onValue, onMistake).catch(() => undefined)
      else onValue(await reading)
    } catch (reason) {
      onMistake(reason)
    }

    function onMistake(reason: unknown): void {
      if (own !== latest || isLate()) return
      failure.value = reason ?? new Error('Loading failed')
      isLoading.value = false
      if (isFinalRefusal(reason)) oldest = own
      else retries.hasFailed()
      if (isAwaited) onFailure?.(reason)
      isAwaited = false
    }
  }

  /** Whatever is on its way does not know of what has happened now. */
  const outdate = () => (oldest = latest + 1)

  function startOver(isAsked: boolean): Promise<void> {
    retries.isOver()
    outdate()
    isComplete = false
    isAwaited = isAsked
    isLoading.value = true
    failure.value = undefined
    return refresh()
  }

  function show(value: T | undefined): void {
    outdate()
    accept(value)
  }

  if (subject) {
    watch(subject, () => {
      shown.value = undefined
      // The clock changes it, too.
      void startOver(activity.idleTime() < LONGEST_TAP_MS)
    })
  }
  onScopeDispose(() => {
    isGone = true
    outdate()
  })
  void startOver(true)

  const reload = () => startOver(true)
  const data = computed({
    get: () => shown.value,
    set(value) {
      if (isComplete) show(value)
      else shown.value = value
    },
  })
  const load: OwnLoad<T> = {
    data,
    failure,
    isLoading,
    isOffline: is_offline,
    reload,
    refresh,
    askAgain: () => (isLoading.value ? refresh(askAnew, true) : reload()),
    show,
    retriesItself: true,
  }
  return { load, askedAt: () => askedAt }
}
