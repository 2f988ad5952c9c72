/*
 * Checks rounded tag sizes. For 300 and 500 the lower bound is 200, so 100 / 301 * 115 + 75 gives
 * 113.
 */
import { expect, test } from 'vitest'
import { tagSizes } from './tagSizes'

test.each([
  [{ spa: 1, pool: 4 }, [75, 161]],
  [{ spa: 300, pool: 500 }, [113, 190]],
  [{ spa: 3, pool: 3 }, [75, 75]],
])('sizes for %o', (counts, expected) => {
  expect(tagSizes(counts).map(({ percent }) => Math.round(percent))).toEqual(expected)
})
