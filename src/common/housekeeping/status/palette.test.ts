import { expect, it } from 'vitest'
import { buildPalette } from './palette'
import { setColorCss } from './statusStyles'

it('lets the zub override the defaults, but only with colours', () => {
  const defaults = { open: '#111', failed: '#222' }
  const palette = buildPalette(
    [defaults, { open: 'rgba(1, 2, 3, 0.5)', failed: '#fff } body { display: none' }],
    true,
  )
  expect(palette).toMatchObject({ open: 'rgba(1, 2, 3, 0.5)', failed: '#222', done: '#dff0d8' })
  expect(buildPalette([], false).done).toBe('#faebcc')
})

it('keeps one sheet, with white text on dark colours', () => {
  const room = document.body.appendChild(document.createElement('span'))
  room.className = 'qv-s-dirty'
  setColorCss(buildPalette([], true))
  setColorCss(buildPalette([{ open: '#400' }], true))

  const { backgroundColor, color } = getComputedStyle(room)
  expect([backgroundColor, color]).toEqual(['rgb(68, 0, 0)', 'rgb(255, 255, 255)'])
  expect(document.head.querySelectorAll('style')).toHaveLength(1)
})
