/*
 * Pins how counts and sizes are shortened and how texts are joined into one phrase.
 */
import { expect, it } from 'vitest'
import { getListAsText } from './getListAsText'
import { countShort, getSize } from './quantities'

it('shortens counts and sizes only above each step, downwards', () => {
  // A step must be exceeded: 1000 stays whole and 1,000,000 is still "1000k". The rest is cut off,
  // so 2,500,000 gives "2M".
  expect([1000, 1999, 1_000_000, 2_500_000].map(countShort)).toEqual(['1000', '1k', '1000k', '2M'])
  expect([1024, 1025, 5_500_000, 2 ** 31].map(getSize)).toEqual(['1024B', '1kB', '5MB', '2GB'])
})

it.each([
  [[], ''],
  [['a'], 'a'],
  [['a', 7, 'b'], 'a and b'],
  [['a', 'b', 'c', '', 'd'], 'a, b and c'],
])('joins %j as "%s"', (texts, joined) => {
  expect(getListAsText(texts)).toBe(joined)
})
