/*
 * Checks the arithmetic of column spans and picture widths on plain numbers, without any layout.
 */
import { expect, it } from 'vitest'
import { gridSpans } from './gridSpans'
import { displayWidth } from './useImageInfo'

// Three columns of 100: 150 needs two. After 90 and 90 one is free, and the second takes it: [1,
// 2, 2].
it.each([
  ['widens the later of equals where the next does not fit', [90, 90, 150], {}, [1, 2, 2]],
  ['leaves a full row and the last row alone', [90, 150, 90], {}, [1, 2, 1]],
  ['never spans more than a row', [90, 900], {}, [3, 3]],
  ['has fewer columns when they would be too narrow', [10, 10, 200], { minWidth: 120 }, [1, 1, 2]],
])('the grid %s', (_rule, widths, grid, spans) => {
  expect(gridSpans(widths, 300, { cols: 3, margin: 0, padding: 0, minWidth: 0, ...grid })).toEqual(spans)
})

// 400 is not above 0.8 * 1000, so the height decides: 400 / 1000 * 400 = 160.
it.each([
  [1000, 500, 500],
  [400, 1000, 160],
  [300, 300, undefined],
])('a picture of %i x %i is shown %s wide', (width, height, shown) => {
  expect(displayWidth(width, height)).toBe(shown)
})
