/*
 * Checks hex to HSL conversion along with its text form: each channel as the largest, grey, and a
 * hue below zero.
 */
import { expect, it } from 'vitest'
import { convertHexToHsl, hslObjToString } from './colorHelper'

it.each([
  ['#ff0000', 'hsl(0, 100%, 50%)'],
  ['808080', 'hsl(0, 0%, 50%)'],
  ['#1F5FBF', 'hsl(216, 72%, 44%)'],
  ['#cc3366', 'hsl(340, 60%, 50%)'],
  ['#66cc33', 'hsl(100, 60%, 50%)'],
])('writes %s as %s', (hex, hsl) => {
  expect(hslObjToString(convertHexToHsl(hex))).toBe(hsl)
})
