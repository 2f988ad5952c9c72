import { expect, test } from 'vitest'
import { truncate } from './text'

test.each([
  ['  abcdef', 'ab...'],
  [' abcd ', ' abcd '],
  ['abc😀de', 'abc...'],
])('"%s" cut at four', (text, expected) => {
  expect(truncate(text, 4)).toBe(expected)
})
