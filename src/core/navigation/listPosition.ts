import type { LocationQuery, RouteLocationNormalized } from 'vue-router'

type Route = Pick<RouteLocationNormalized, 'path' | 'query'>

/** Where the member was in a list when they opened an entry: the start of its page, and its anchor. */
export const ENTRY_POSITION_KEYS = ['listPos', 'lastEntry']

/** The same, with the end of the period past which they have gone on. */
export const POSITION_KEYS = [...ENTRY_POSITION_KEYS, 'passedEnd']

const contentOf = (query: LocationQuery) =>
  JSON.stringify(Object.entries(query).filter(([name]) => !POSITION_KEYS.includes(name)))

/**
 * A route without the list position, which is written into the address just before an item opens: with that alone,
 * nobody has left the screen yet.
 */
export const placeOf = ({ path, query }: Route): string => path + contentOf(query)
