import type { Ref } from 'vue'

/** What `LoadState` shows of a read. */
export interface ShownLoad {
  isLoading: Ref<boolean>
  failure: Ref<unknown>
  isOffline: Readonly<Ref<boolean>>
  /** For the member. What is on its way already goes on. */
  askAgain: () => unknown
  /** Otherwise the view of it tries again after a failure. */
  retriesItself?: boolean
}
