import { expect, test } from 'vitest'
import { ColorLuminance, lightOrDark } from './colors'

test.each([
  ['abc', 0, '#aabbcc'],
  ['#aabbcc', 0.3, '#ddf3ff'],
  ['#aabbcc', -0.3, '#77838f'],
])('%s shaded by %f is %s', (color, factor, expected) => {
  expect(ColorLuminance(color, factor)).toBe(expected)
})

test.each([
  ['#fff', 'light'],
  ['#1f5fbf', 'dark'],
  ['rgba(255, 220, 0, 0.5)', 'light'],
])('%s is %s', (color, expected) => {
  expect(lightOrDark(color)).toBe(expected)
})
