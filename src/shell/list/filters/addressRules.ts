import { toValue } from 'vue'
import { POSITION_KEYS } from '@/core/navigation/listPosition'
import { idHelper } from '../idHelper'
import type { ListConfig } from '../listConfig'
import { applyPatch, signatureOf, without, withoutDefaults, type FilterPatch, type Filters } from './filters'
import { isFromToday, PERIOD_KEYS, withDates } from './period'
import { soundParams } from './soundParams'

type RulesConfig = Pick<ListConfig<never, never>, 'idKeys' | 'defaults' | 'adjust' | 'search' | 'periodForm'>

/** How a list's address parameters and its filters follow from each other. */
export function addressRules({ idKeys = ['ID'], defaults = {}, adjust, search, periodForm }: RulesConfig) {
  const ids = idHelper(idKeys)
  const itemKeys = [...idKeys, 'singleItem']
  const endsWithOtherFilters = search !== undefined && 'type' in search

  const filtersOf = (params: Filters): Filters =>
    applyPatch(toValue(defaults), withDates(without(params, [...itemKeys, ...POSITION_KEYS]), periodForm))

  /** Applies the list's own rule and leaves the defaults out. */
  function tidy(asked: Filters, previous: Filters): Filters {
    const params = soundParams(asked, periodForm)
    const adjusted = applyPatch(params, adjust?.(filtersOf(params), filtersOf(previous)) ?? {})
    const kept = ids.hasId(adjusted) ? adjusted : without(adjusted, ['singleItem'])
    const usual = withoutDefaults(withDates(kept, periodForm), toValue(defaults))
    return without(
      kept,
      Object.keys(kept).filter((key) => !(key in usual)),
    )
  }

  return {
    ids,
    itemKeys,
    filtersOf,
    tidy,

    /** A full-text search lasts for one visit, which goes on when the member comes back from one of its hits. */
    withoutOldSearch: (params: Filters): Filters =>
      endsWithOtherFilters && params.search && !params.lastEntry
        ? without(params, ['search', ...POSITION_KEYS])
        : params,

    /**
     * The parameters after a change of filters: a new list, from its start. Nothing if no filter changes. If only the period of
     * a saved filter takes the place of today's dates, the list stays, and follows the days from now on.
     */
    change: (params: Filters, patch: FilterPatch): Filters | undefined => {
      const next = tidy(applyPatch(without(params, [...itemKeys, ...POSITION_KEYS]), patch), params)
      if (signatureOf(filtersOf(next)) === signatureOf(filtersOf(params))) {
        const following = PERIOD_KEYS.filter(
          (key) => next[key] !== params[key] && isFromToday(next[key] ?? ''),
        )
        if (!following.length) return undefined
        return applyPatch(params, Object.fromEntries(following.map((key) => [key, next[key]])))
      }
      return endsWithOtherFilters && next.search === params.search ? without(next, ['search']) : next
    },
  }
}
