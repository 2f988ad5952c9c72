import { ref } from 'vue'
import { abortedWith } from '@/lib/abortedWith'
import { DeferredWithUpdate, type UpdatingPromise } from '@/lib/DeferredWithUpdate'
import { afterPaint } from '@/lib/dom/afterPaint'
import { localStorageCache } from '../store/localStorageCache'
import { memoryCache } from '../store/memoryCache'
import { isWorthStoring } from './answers'
import { apiBase } from './apiBase'
import type { HttpAnswer, HttpRequest, RequestOptions } from './request'
import { sessionValues } from './sessionHeaders'
import { transport } from './transport'

/**
 * A place in the store that several reads share, such as a list with its many filters. It holds the latest answer only,
 * so that what is stored stays small. `of` tells what that answer is about.
 */
export interface StoredPlace {
  name: string
  of: string
  /** Kept only while the app runs: for the way back to where the member was. */
  isPassing?: boolean
}

const ENTRIES_KEPT = 100

/**
 * The place of an entry that the member has opened. Those whose IDs lie a hundred apart share one: each kind keeps about the
 * last hundred, and the store does not fill up over the months.
 */
export const placeOfEntry = (kind: string, ID: number, of: unknown = ID): StoredPlace => ({
  name: `${kind}/${ID % ENTRIES_KEPT}`,
  of: JSON.stringify(of),
})

interface CheckedPlace<Answer> extends StoredPlace {
  /** Passes over a stored answer that has nothing to show. */
  isWorthShowing?: (answer: Answer) => boolean
}

interface HandleOptions<Answer> extends RequestOptions {
  /** Where cached reads keep their answer. By itself, each path and body has a place of its own. */
  place?: CheckedPlace<Answer>
}

/** `showSync` false keeps a request out of the header's activity indicator. */
export interface RequestHandle<Answer> {
  get(showSync?: boolean): Promise<Answer>
  post(data?: object, showSync?: boolean): Promise<Answer>
  put(data?: object, showSync?: boolean): Promise<Answer>
  patch(data?: object, showSync?: boolean): Promise<Answer>
  delete(data?: object, showSync?: boolean): Promise<Answer>
  /** A cached read: the stored answer first, when there is one, then the fresh one. `params` are not in its key. */
  getc(showSync?: boolean): UpdatingPromise<Answer>
  postc(data?: object, showSync?: boolean): UpdatingPromise<Answer>
  /** As `postc`, but without the stored answer, which it replaces. */
  repostc(data?: object, showSync?: boolean): UpdatingPromise<Answer>
  /** A GET that passes over the stored answer and replaces it. */
  recache(showSync?: boolean): Promise<Answer>
  /** What a cached GET has stored, without asking the server; null when there is nothing. */
  stored(): Promise<Answer | null>
  /** The whole answer, for the callers that need its headers. */
  send(method: HttpRequest['method'], data?: object, showSync?: boolean): Promise<HttpAnswer<Answer>>
  /** Cancels the requests made through this handle; they fail. */
  abort(): void
}

let answerCache = localStorageCache('')
let passingAnswers = memoryCache()
/** When the answers that this run of the app has kept were asked for, by their keys. */
let askingTimes = new Map<string, number>()

const runningRequests = ref(0)
let running = 0

/** Counts beside the ref: reading it here would make every effect that sends a request depend on it. */
function countRunning(change: number): void {
  runningRequests.value = running += change
}

function createHandle<Answer = unknown>(
  path: string,
  { place, ...options }: HandleOptions<Answer> = {},
): RequestHandle<Answer> {
  const controller = abortedWith(options.signal)

  async function send(method: HttpRequest['method'], data?: object, showSync = true) {
    const base = apiBase.get()
    const url = path.startsWith(base) ? path : base + path
    if (showSync) countRunning(1)
    try {
      // The edge of the wire: from here on, the answer has the type that its endpoint's module declares.
      return (await transport.send({
        ...options,
        method,
        url,
        data,
        signal: controller.signal,
      })) as HttpAnswer<Answer>
    } finally {
      if (showSync) countRunning(-1)
    }
  }

  const body = async (...args: Parameters<typeof send>) => (await send(...args)).data

  const cachedPost =
    (useStored: boolean): RequestHandle<Answer>['postc'] =>
    (data, showSync) =>
      cachedRead(
        place ?? path + (data ? JSON.stringify(data) : ''),
        () => body('POST', data ?? {}, showSync),
        useStored,
      )

  return {
    send,
    get: (showSync) => body('GET', undefined, showSync),
    post: (data = {}, showSync) => body('POST', data, showSync),
    put: (data = {}, showSync) => body('PUT', data, showSync),
    patch: (data = {}, showSync) => body('PATCH', data, showSync),
    delete: (data, showSync) => body('DELETE', data, showSync),
    getc: (showSync) => cachedRead(place ?? path, () => body('GET', undefined, showSync)),
    postc: cachedPost(true),
    repostc: cachedPost(false),
    stored: () => answerCache.getItem<Answer>(path),
    async recache(showSync) {
      const cache = answerCache
      const answer = await body('GET', undefined, showSync)
      if (isWorthStoring(answer)) await cache.setItem(path, answer)
      return answer
    },
    abort: () => controller.abort(),
  }
}

/** Gives the stored answer first, when there is one, then that of `readFresh`, which takes its place in the store. */
export function cachedRead<Answer>(
  place: string | CheckedPlace<Answer>,
  readFresh: () => Promise<Answer>,
  useStored = true,
): UpdatingPromise<Answer> {
  // Fixed now, so that a late answer cannot land in the cache of a member who logged in meanwhile.
  const cache = typeof place === 'string' ? answersByKey<Answer>(place) : latestAnswer<Answer>(place)
  const key = typeof place === 'string' ? place : place.name
  const times = askingTimes
  const storedAt = times.get(key) ?? 0
  const askedAt = Date.now()
  const deferred = new DeferredWithUpdate<Answer>()
  let hasAnswered = false
  deferred.isProvisional = () => !hasAnswered
  deferred.askedAt = () => (hasAnswered ? askedAt : storedAt)

  async function deliver(fresh: Promise<Answer>) {
    const stored = useStored ? await cache.get() : null
    if (stored !== null) deferred.resolve(stored)
    const answer = await fresh
    hasAnswered = true
    deferred.resolve(answer)
    await afterPaint()
    if (!isWorthStoring(answer) || askedAt < (times.get(key) ?? 0)) return
    cache.set(answer)
    times.set(key, askedAt)
  }

  deliver(readFresh()).catch((failure: unknown) => deferred.reject(failure))
  return deferred.promise
}

/** Whether the phone keeps an answer of the member's at this place. */
export const isKept = async (place: StoredPlace['name']): Promise<boolean> =>
  (await answerCache.getItem(place)) !== null

function answersByKey<Answer>(key: string) {
  const cache = answerCache
  return {
    get: () => cache.getItem<Answer>(key),
    set: (answer: Answer) => cache.cacheItem(key, answer),
  }
}

function latestAnswer<Answer>({ name, of, isPassing, isWorthShowing }: CheckedPlace<Answer>) {
  const cache = isPassing ? passingAnswers : answerCache
  const subject = `${ajax.getCurrentZub()}/${of}`
  return {
    async get() {
      const held = await cache.getItem<{ of: string; answer: Answer }>(name)
      return held?.of === subject && isWorthShowing?.(held.answer) !== false ? held.answer : null
    },
    set: (answer: Answer) => cache.cacheItem(name, { of: subject, answer }),
  }
}

/** The client of the server's JSON API: `ajax<Answer>('zub.json').get()`. */
export const ajax = Object.assign(createHandle, {
  getCurrentZub: (): number => sessionValues.zub || 0,
  setCurrentZub: (zubID: number | ''): void => {
    sessionValues.zub = zubID
  },
  getSI: (): string => sessionValues.sessionID ?? '',
  setSI: (sessionID: string): void => {
    sessionValues.sessionID = sessionID
  },
  getSIHash: (): string => sessionValues.hash ?? '',
  setSIHash: (hash: string): void => {
    sessionValues.hash = hash
  },
  getXSRF: (): string => sessionValues.xsrfToken ?? '',
  setXSRF: (token: string): void => {
    sessionValues.xsrfToken = token
  },

  /** Switches to the member's own cached answers; without a member, to those of a visitor. */
  setUID: (memberID?: number | null): void => {
    answerCache = localStorageCache(String(memberID || ''))
    passingAnswers = memoryCache()
    askingTimes = new Map()
  },

  /** What the member has seen, kept while the app runs: for the way back to where they were. */
  passing: (): typeof passingAnswers => passingAnswers,

  /** How many counted requests are running. Reactive. */
  getSync: (): number => runningRequests.value,
})
