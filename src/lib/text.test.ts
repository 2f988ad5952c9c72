/*
 * Checks cutting and titles at their edges.
 */
import { expect, test } from 'vitest'
import { truncate, urlToTitle } from './text'

// Spaces count towards the cut but not the length: "  abcdef" keeps "  ab", then loses its spaces.
test.each([
  ['  abcdef', 'ab...'],
  [' abcd ', ' abcd '],
  ['abc😀de', 'abc...'],
])('"%s" cut at four', (text, expected) => {
  expect(truncate(text, 4)).toBe(expected)
})

test('makes a title of a web address', () => {
  expect(['https://www.my-hotel.example/a.b', 'intranet', null].map(urlToTitle)).toEqual([
    'My Hotel',
    'Intranet',
    '',
  ])
})
