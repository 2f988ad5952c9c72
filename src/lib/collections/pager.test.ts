/*
 * Checks the page numbers on offer and where the list starts.
 */
import { expect, test } from 'vitest'
import { pages, startFrom } from './pager'

test.each([
  [10, []],
  [11, [1, 2]],
  [30, [1, 2, 3]],
])('%i items at ten a page', (total, expected) => {
  expect(pages(total, { itemsPerPage: 10, currentPage: 0 })).toEqual(expected)
})

test('a page past the end falls back to the first', () => {
  expect(startFrom(['a', 'b', 'c'], { itemsPerPage: 2, currentPage: 1 })).toEqual(['c'])
  // Page 1 would start at index 2, the length of the list, so it starts at 0.
  expect(startFrom(['a', 'b'], { itemsPerPage: 2, currentPage: 1 })).toEqual(['a', 'b'])
})
