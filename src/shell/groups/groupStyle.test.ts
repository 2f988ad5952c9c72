/*
 * Pins the exact hex pairs of the chip colours for plain strings, an object with a colour, and
 * input that falls back to black.
 */
import { expect, test } from 'vitest'
import { groupStyle, groupStyleOrig, legible } from './groupStyle'

test.each([
  ['#ff0000', '#990000', '#ffcccc'],
  [{ color: '#999' }, '#4d4d4d', '#e6e6e6'],
  ['#204060', '#204060', '#d4e6f7'],
  [undefined, '#000000', '#e6e6e6'],
  ['red; position: fixed', '#000000', '#e6e6e6'],
])('the chip for %o', (input, color, background) => {
  expect(groupStyle(input)).toEqual({ color, background })
})

test('the soft pair has a fixed luminance', () => {
  expect(groupStyleOrig('#000')).toEqual({ color: '#cbcbcb', background: '#ededed' })
})

test('only text that is too bright is darkened', () => {
  expect(legible(groupStyle('#ff0000')).color).toBe('#990000')
  // The lightness cap of 0.3 turns #ffff00 into #999900, still too bright for its ground, so it
  // goes down to #777700.
  expect(legible(groupStyle('#ffff00')).color).toBe('#777700')
})
