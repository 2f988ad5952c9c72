/*
 * Puts each swipe through both rules at once, with cases on either side of the edge, length and
 * slope limits.
 */
import { expect, it } from 'vitest'
import { closesMenu, opensMenu } from './menuSwipe'

// With a length of 100, a height of 30 passes (3 × 30 = 90), but 34 does not (3 × 34 = 102).
it.each([
  { startX: 40, deltaX: 100, deltaY: 30, opens: true, closes: false },
  { startX: 41, deltaX: 100, deltaY: 30, opens: false, closes: false },
  { startX: 40, deltaX: 100, deltaY: -34, opens: false, closes: false },
  { startX: 0, deltaX: 99, deltaY: 0, opens: false, closes: false },
  { startX: 300, deltaX: -100, deltaY: 30, opens: false, closes: true },
  { startX: 300, deltaX: -100, deltaY: 34, opens: false, closes: false },
])('a swipe from $startX by $deltaX, $deltaY', ({ opens, closes, ...swipe }) => {
  expect([opensMenu(swipe), closesMenu(swipe)]).toEqual([opens, closes])
})
