/*
 * Checks the accent colour and the custom style sheet link through the real document, which both
 * tests change. Neither test resets it.
 */
import { expect, it, vi } from 'vitest'
import { apiBase } from '@/core/http/apiBase'
import { fakeServer } from '@/core/http/fakeServer'
import { setZubColorCss, setZubCss } from './zubLook'
import { zubs } from './zubs'

it('keeps the colour in force when the next one is not hex', () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  setZubColorCss('0f5c63')
  setZubColorCss('fff;}body{display:none')
  expect(document.documentElement.style.getPropertyValue('--color-accent')).toBe('#0f5c63')
  expect(warn).toHaveBeenCalledExactlyOnceWith('Bad Hex:', 'fff;}body{display:none')
})

it('links the custom style sheet once, with its name as one path segment', () => {
  fakeServer(() => '')
  // The slashes and the question mark must arrive encoded as %2F and %3F, or the name could lead
  // to another path or start the query.
  zubs.set({ 1: { ID: 1, name: 'City', products: [], groups: {}, users: {}, customCss: '/../x?y' } })
  setZubCss({ ID: 7, homezubID: 1 })
  // Finds the `custom_css` link of the first call and returns.
  setZubCss({ ID: 7, homezubID: 1 })
  const links = [...document.querySelectorAll('link')].map((link) => link.getAttribute('href'))
  expect(links).toEqual([`${apiBase.get()}css/custom/mobile.%2F..%2Fx%3Fy?1`])
})
