import { computed, onScopeDispose, shallowRef } from 'vue'
import { isNavigationFailure, NavigationFailureType, type LocationQuery } from 'vue-router'
import { appHistory } from '@/core/navigation/appHistory'
import { paramsOf } from '@/core/navigation/routeParams'
import { router } from '@/core/navigation/router'
import { signatureOf, type Filters } from './filters'

interface AddressRules {
  path: string
  /** The parameters to start with, given those that the screen was opened with. */
  enter: (params: Filters) => Filters
  /** Tidies the parameters of an address that came from elsewhere: a link, the menu, a step back. */
  follow: (params: Filters, previous: Filters) => Filters
  /** The address shown was asked for again. */
  onRepeat: () => void
}

const toParams = (query: LocationQuery): Filters => paramsOf({ params: {}, query })

/** The query of a list screen's address, as its one source of state. */
export function useListAddress({ path, enter, follow, onRepeat }: AddressRules) {
  const inAddress = () => toParams(router.currentRoute.value.query)
  const params = shallowRef(enter(inAddress()))
  /** What the newest write asks for, until the router has answered. */
  let pending: Filters | undefined

  /** Resolves with false when a guard kept the old address. */
  async function write(next: Filters, { asStep = false } = {}): Promise<boolean> {
    if (router.currentRoute.value.path !== path) return false
    if (!pending && signatureOf(next) === signatureOf(inAddress())) return true
    pending = next
    const replaced = appHistory.present().fullPath
    try {
      const failure = await router.push({ path, query: next, replace: !asStep })
      if (!failure && !asStep) appHistory.forgetReplaced(replaced)
      return !failure || isNavigationFailure(failure, NavigationFailureType.duplicated)
    } finally {
      if (pending === next) pending = undefined
    }
  }

  onScopeDispose(
    router.afterEach((to, _from, failure) => {
      if (to.path !== path) return
      const asked = toParams(to.query)
      const isOwn = pending !== undefined && signatureOf(pending) === signatureOf(asked)
      if (failure) {
        if (!isOwn && isNavigationFailure(failure, NavigationFailureType.duplicated)) onRepeat()
        return
      }
      params.value = isOwn ? asked : follow(asked, params.value)
      if (signatureOf(params.value) !== signatureOf(asked)) void write(params.value)
    }),
  )
  void write(params.value)

  return {
    params: computed(() => params.value),
    /** The base for the next write, so that two changes in quick succession add up. */
    latest: () => pending ?? params.value,
    write,
  }
}
