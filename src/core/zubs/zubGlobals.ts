import { shallowRef } from 'vue'
import { ajax } from '@/core/http/ajax'
import { apiBase } from '@/core/http/apiBase'
import { localStorageCache } from '@/core/store/localStorageCache'
import { DeferredWithUpdate } from '@/lib/DeferredWithUpdate'
import { rootBus } from '@/lib/rootBus'
import type { CurrentZubAnswer } from './api'
import { toZubGlobals, type ZubGlobalsRecord } from './records'

declare module '@/lib/rootBus' {
  interface AppEvents {
    zubGlobalsUpdated: [zub: ZubGlobalsRecord]
  }
}

const current = shallowRef<ZubGlobalsRecord>()
const deferred = new DeferredWithUpdate<ZubGlobalsRecord>()
let latestLoad = Promise.resolve()

const request = () => ajax<CurrentZubAnswer | null>('zub/current.json')

/** What `current` was made from. A start hears the same settings several times. */
let applied = ''

function keep(wireZub: NonNullable<CurrentZubAnswer['zub']>): void {
  const json = JSON.stringify(wireZub)
  if (json === applied) return
  applied = json
  const zub = toZubGlobals(wireZub)
  // The login screens show the last zub before anybody is logged in. Compressing it would hold up each start.
  void localStorageCache('login').setItem('zub', zub, { protect: true, compress: 'never' })
  if (zub.countryCode) apiBase.setCountryCode(zub.countryCode)
  current.value = { ...zub, image: zub.image && `${zub.image}?&v=${zub.lastChange ?? ''}` }
}

/** An answer without a zub changes nothing: losing the settings would also switch the PIN lock off. */
function apply(answer: CurrentZubAnswer | null): void {
  if (answer?.zub) keep(answer.zub)
  if (!answer?.zub || !current.value) return
  rootBus.emit('zubGlobalsUpdated', current.value)
  deferred.resolve(current.value)
}

/** The settings of the member's current zub. */
export const zubGlobals = {
  /** Reactive; nothing until the first login. */
  get zub(): ZubGlobalsRecord | undefined {
    return current.value
  },

  /** Gives the first value and every later one. It never fails: without a login it just waits. */
  promise: deferred.promise,

  /** Reads the settings for a session that has just been activated: the cached answer, then the fresh one. */
  load(): void {
    const answers = request().getc()
    void answers.update(apply)
    latestLoad = answers.then(apply, () => undefined)
  },

  /** Waits for the running load, and asks once more if that brought nothing. Rejects when there still is nothing. */
  async ensureLoaded(): Promise<void> {
    await latestLoad
    if (!current.value) await zubGlobals.refresh()
    if (!current.value) throw new Error('The server did not name the current zub')
  },

  async refresh(): Promise<void> {
    const answer = await request().get()
    if (answer?.success) apply(answer)
  },
}
