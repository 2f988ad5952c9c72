import type { RouteLocationNormalized } from 'vue-router'
import { appHistory } from '@/core/navigation/appHistory'
import { router } from '@/core/navigation/router'
import { leaving } from './leaving'

/** By the form's place. */
const kept = new Map<string, object>()

const placeOf = ({ path, query }: RouteLocationNormalized) => [path, query.intentID].join()

/** Until the member returns to it, or goes on to a screen that no form has asked for. */
function keep(place: string, input: object): void {
  kept.set(place, input)
  const stop = router.afterEach((to, _from, failure) => {
    if (failure) return
    if (placeOf(to) === place) stop()
    else if (!to.query.intentID) {
      stop()
      kept.delete(place)
    }
  })
}

/**
 * What has been entered in the calling screen's form, with its files. It can outlive the screen, which then takes it up
 * again.
 */
export function useKeptInput<Input extends object>(create: () => Input) {
  const route = router.currentRoute.value
  const before = appHistory.get(-2)
  const place = placeOf(route)
  // Only the screen of that address keeps anything there.
  const resumed = kept.get(place) as Input | undefined
  kept.delete(place)
  const input = resumed ?? create()

  return {
    input,
    isResumed: resumed !== undefined,
    keep: () => keep(place, input),

    /** Leads back to the form, wherever the member is by now. False if they would rather stay there. */
    reopen: async (): Promise<boolean> => {
      keep(place, input)
      // A form of the same address may be on show.
      const query = { ...route.query, reopened: String(Date.now()) }
      await router.push({ path: route.path, query })
      await leaving.whenDecided()
      const isThere = router.currentRoute.value.query.reopened === query.reopened
      if (!isThere) kept.delete(place)
      else if (before) appHistory.insert(before, -2)
      return isThere
    },
  }
}
