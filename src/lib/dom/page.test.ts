/*
 * Feeds the browser check and the scroll measures through stubbed globals.
 */
import { expect, it, vi } from 'vitest'
import { detectEdge, getMaxScrollY, getWindowScrollY } from './page'

// The pattern needs a character before "Edge", so a text that begins with it gives false.
it.each([
  ['Mozilla/5.0 Chrome/70.0 Safari/537.36 Edge/18.19041', 18],
  ['Mozilla/5.0 Chrome/120.0 Safari/537.36 Edg/120.0', false],
  ['Edge/18.1', false],
])('detects the old Edge in "%s"', (userAgent, version) => {
  vi.stubGlobal('navigator', { userAgent })
  expect(detectEdge()).toBe(version)
})

it('measures a page on which the body scrolls', () => {
  vi.stubGlobal('innerHeight', 800)
  vi.spyOn(document.body, 'scrollHeight', 'get').mockReturnValue(2000)
  document.body.scrollTop = 300
  // The tallest height less the window's: 2000 - 800 = 1200.
  expect([getWindowScrollY(), getMaxScrollY()]).toEqual([300, 1200])
})
