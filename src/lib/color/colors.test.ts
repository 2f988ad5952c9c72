/*
 * Checks shading, the light or dark verdict and edge colours against fixed results.
 */
import { expect, test } from 'vitest'
import { ColorLuminance, lightOrDark } from './colors'
import { edgeOf } from './shades'

// At 0.3, a blue of 204 would become 265.2 and is capped at 255, hence `ff`.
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

// The last two come back unchanged: one is dark enough already, the other cannot be parsed.
test.each([
  ['#fbdcd9', '#d57970'],
  ['#fff', '#949494'],
  ['rgba(255, 255, 0, 0.5)', '#96962c'],
  ['#3b76c4', '#3b76c4'],
  ['var(--color-chart-1)', 'var(--color-chart-1)'],
])('%s is set off from white by %s', (fill, edge) => {
  expect(edgeOf(fill)).toBe(edge)
})
