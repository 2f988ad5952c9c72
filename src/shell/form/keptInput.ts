import type { RouteLocation } from 'vue-router'
import { appHistory } from '@/core/navigation/appHistory'
import { router } from '@/core/navigation/router'

interface Kept {
  input: object
  onTaken: () => void
}

/** By the form's place. */
const kept = new Map<string, Kept>()

const placeOf = ({ path, query }: Pick<RouteLocation, 'path' | 'query'>) =>
  [path, query.intentID, query.reopened].join()

/** Gives whether the member returns to it before they go on to a screen that no form has asked for. */
function keep(place: string, input: object): Promise<boolean> {
  return new Promise((resolve) => {
    function end(isTaken: boolean): void {
      stop()
      kept.delete(place)
      resolve(isTaken)
    }
    kept.set(place, { input, onTaken: () => end(true) })
    const stop = router.afterEach((to, _from, failure) => {
      if (!failure && placeOf(to) !== place && !to.query.intentID) end(false)
    })
  })
}

/**
 * What has been entered in the calling screen's form, with its files. It can outlive the screen, which then takes it up
 * again.
 */
export function useKeptInput<Input extends object>(create: () => Input) {
  const { path, query } = router.currentRoute.value
  const before = appHistory.get(-2)
  const place = placeOf({ path, query })
  const resumed = kept.get(place)
  resumed?.onTaken()
  // Only the screen of that address keeps anything there.
  const input = (resumed?.input as Input | undefined) ?? create()

  return {
    input,
    isResumed: resumed !== undefined,
    keep: () => keep(place, input),

    /**
     * Leads back to the form, wherever the member is by now. They may first finish what they are writing there: false if
     * that leads them elsewhere.
     */
    reopen: async (): Promise<boolean> => {
      // A form of the same address may be on show.
      const address = { path, query: { ...query, reopened: String(Date.now()) } }
      const returning = keep(placeOf(address), input)
      await router.push(address)
      const isThere = await returning
      if (isThere && before) appHistory.insert(before, -2)
      return isThere
    },
  }
}
