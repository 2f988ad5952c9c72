import { expect, it, vi } from 'vitest'
import { outside } from './outside'

// The URL parser drops the leading space and the tab, so the fifth address counts as
// `javascript:`. '/relative' does not parse without a base.
it.each([
  ['https://hotel.example/', 'web', true],
  ['market://details?id=app', 'web', false],
  ['market://details?id=app', 'webOrStore', true],
  ['mailto:desk@hotel.example', 'webOrContact', true],
  [' java\tscript:alert(1)', 'webOrContact', false],
  ['intent://scan#Intent;end', 'webOrStore', false],
  ['/relative', 'web', false],
] as const)('opens %j as "%s": %s', (address, kind, isOpened) => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  expect(outside.open(address, kind)).toBe(isOpened)
  // `window.open` receives `url.href`, so the accepted addresses above are written in already
  // normalised form.
  expect(open.mock.calls).toEqual(isOpened ? [[address, '_blank', 'noopener,noreferrer']] : [])
})
