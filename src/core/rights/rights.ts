import { shallowRef } from 'vue'
import { ajax } from '@/core/http/ajax'
import { isSame } from '@/lib/collections/keepSame'
import { DeferredWithUpdate, type UpdatingPromise } from '@/lib/DeferredWithUpdate'
import { lazy } from '@/lib/detached'
import { whenZubsChange } from '@/core/zubs/whenZubsChange'
import { rootBus } from '@/lib/rootBus'
import { useRetries } from '@/lib/useRetries'
import { toFlag, type WireFlag } from '@/lib/wire'
import { isRefusal } from '../http/answers'
import { isFinalRefusal } from '../http/refusals'

/** By zub ID, area and action. */
export type RightsTable = Record<number, Record<string, Record<string, WireFlag> | undefined> | undefined>

interface RightsAnswer {
  success?: WireFlag
  rights?: RightsTable
}

const table = shallowRef<RightsTable>()
const deferred = new DeferredWithUpdate<RightsTable>()
let runningRefresh: Promise<void> | undefined

const request = () => ajax<RightsAnswer | null>('user/rightInfo.json')

function accept(answer: RightsAnswer | null): void {
  // A refusal must not take away what an earlier answer granted.
  const latest = (isRefusal(answer) ? undefined : answer?.rights) ?? table.value ?? {}
  if (!isSame(latest, table.value)) table.value = latest
  deferred.resolve(latest)
}

const retries = lazy(() => useRetries(() => rights.refresh()))

function fail(failure: unknown): void {
  if (isFinalRefusal(failure)) {
    accept(null)
    return
  }
  // Screens go on without rights instead of waiting for ever, and get them once they can be read.
  if (!deferred.isResolved) deferred.resolve({})
  retries().hasFailed()
}

const start = lazy(() => {
  void request().getc().each(accept, fail)
  rootBus.on('cacheUpdated', (keys) => {
    if (keys.includes('rights')) void rights.refresh()
  })
  whenZubsChange(() => rights.refresh())
})

function currentTable(): RightsTable {
  start()
  return table.value ?? {}
}

/**
 * What the member may do in which zub. The first question starts the load; the answers are reactive, and are
 * "no" until the table is there.
 */
export const rights = {
  /** For code that has to wait for the rights, or run again when they change. It never fails. */
  get promise(): UpdatingPromise<RightsTable> {
    start()
    return deferred.promise
  },

  /** Whether the server has told them. Until then, a "no" means only that nobody knows. */
  get isResolved(): boolean {
    start()
    return table.value !== undefined
  },

  /** The whole table, which stays the same object while nothing in it changes. Reactive. */
  get table(): RightsTable | undefined {
    start()
    return table.value
  },

  hasAccess: (zubID: number, area: string, action: string): boolean =>
    toFlag(currentTable()[zubID]?.[area]?.[action]),

  hasSomeAccess: (area: string, action: string): boolean =>
    Object.values(currentTable()).some((areas) => toFlag(areas?.[area]?.[action])),

  /** One at a time. A failure leaves the table as it is until another try goes through. */
  refresh(): Promise<void> {
    runningRefresh ??= request()
      .get()
      .then((answer) => {
        retries().isOver()
        accept(answer)
      }, fail)
      .finally(() => (runningRefresh = undefined))
    return runningRefresh
  },
}
