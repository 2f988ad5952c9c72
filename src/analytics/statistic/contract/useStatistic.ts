import { hasInjectionContext, inject, type InjectionKey } from 'vue'
import { cachedRead } from '@/core/http/ajax'
import { useLoad, type Load } from '@/core/http/useLoad'
import { getToday } from '@/lib/dates/calendar'

/** Provided by what shows the same figures again and again: the name under which the phone keeps the latest ones. */
export const FIGURES_KEPT_AS: InjectionKey<string> = Symbol('figures kept as')

/**
 * The load of every statistic module. It reads anew when what `request` gives has changed and on each new day, and the newest request
 * wins, so that no figures stand under a period that they are not of. `request` gives nothing for what cannot be
 * counted, such as a tool that the zub does not have.
 *
 *     const load = useStatistic(() => ({ type: 'REPAIR', zubID }), (body) => ajax<Answer>(…).post(body).then(toFigures))
 */
export function useStatistic<Request extends object, Figures>(
  request: () => Request | undefined,
  read: (request: Request) => Promise<Figures>,
): Load<Figures | undefined> {
  const name = hasInjectionContext() ? inject(FIGURES_KEPT_AS, undefined) : undefined
  const load = useLoad<Figures | undefined>(
    () => {
      const current = request()
      if (!current) return Promise.resolve(undefined)
      return name ? cachedRead({ name, of: JSON.stringify(current) }, () => read(current)) : read(current)
    },
    () => JSON.stringify([request(), getToday()]),
  )
  return load
}
