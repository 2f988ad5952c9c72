export interface Pager {
  itemsPerPage: number
  /** Counts from 0. */
  currentPage: number
}

/** The page numbers to offer, from 1; none when everything fits on one page. */
export function pages(total: number, { itemsPerPage }: Pager): number[] {
  const length = total > itemsPerPage ? Math.ceil(total / itemsPerPage) : 0
  return Array.from({ length }, (_, index) => index + 1)
}

/** The list from the current page on. A page past the end, as after narrowing a filter, is the first. */
export function startFrom<T>(list: readonly T[], { currentPage, itemsPerPage }: Pager): T[] {
  const start = currentPage * itemsPerPage
  return list.slice(start < list.length ? start : 0)
}
