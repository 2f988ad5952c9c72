import type { Fields } from './fields'

const PAGE_SIZE = 20

/** The page of a list that the request's `first` asks for, with the paging fields of its answer. */
export function pageOf<Entry>(all: Entry[], body: Fields, pageSize = PAGE_SIZE) {
  const first = body.number('first', 0)
  const next = Math.min(first + pageSize, all.length)
  return { entries: all.slice(first, next), next, showMore: next < all.length }
}
