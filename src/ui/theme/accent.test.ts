/*
 * Measures the palette with a contrast formula of its own, so that a mistake in the one under test
 * cannot hide itself.
 */
import { expect, it } from 'vitest'
import { accentPalette } from './accent'

/**
 * Takes colours as "#rrggbb" only. The sum starts at 0.05, the offset that the ratio adds to both
 * luminances: white against black gives 1.05 / 0.05 = 21.
 */
function contrast(...colors: [string, string]): number {
  const [one = 0, other = 0] = colors.map((color) =>
    [0.2126, 0.7152, 0.0722].reduce((sum, weight, index) => {
      const part = parseInt(color.slice(1 + index * 2, 3 + index * 2), 16) / 255
      return sum + weight * (part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4)
    }, 0.05),
  )
  return Math.max(one / other, other / one)
}

it('gives readable pairs for every three-digit colour', () => {
  // 16 * 16 * 16 colours, padded so that 10 becomes "00a". The filter keeps the failures, so a
  // broken rule lists its colours.
  const unreadable = Array.from({ length: 4096 }, (_, value) => value.toString(16).padStart(3, '0')).filter(
    (color) => {
      const palette = accentPalette(color)
      // A valid colour that is refused counts as a failure too.
      if (!palette) return true
      const { accent, pressed, onAccent, text, soft } = palette
      const pairs: [string, string][] = [
        [onAccent, accent],
        [onAccent, pressed],
        [text, soft],
        [text, '#eceef2'],
      ]
      return pairs.some((pair) => contrast(...pair) < 4.5)
    },
  )
  expect(unreadable).toEqual([])
})

it('leaves a colour that is readable already as it is', () => {
  expect(accentPalette('#7A1236')).toMatchObject({ accent: '#7a1236', text: '#7a1236', onAccent: '#ffffff' })
})

it.each(['', 'red', '12345', 'fff;}body{display:none'])('refuses "%s"', (color) => {
  expect(accentPalette(color)).toBeUndefined()
})
