/*
 * Checks how a palette is put together from layers of colours, and which background and text
 * colour work and rooms then get from it.
 */
import { expect, it } from 'vitest'
import { buildPalette } from './palette'
import { roomColors, workColors } from './statusColors'

it('lets the zub override the defaults, but only with colours', () => {
  const defaults = { open: '#111', failed: '#222' }
  // The second value for `failed` is no colour, so the default stays. `done` is in neither layer
  // and comes from the built-in colours, which depend on the last argument.
  const palette = buildPalette(
    [defaults, { open: 'rgba(1, 2, 3, 0.5)', failed: '#fff } body { display: none' }],
    true,
  )
  expect(palette).toMatchObject({ open: 'rgba(1, 2, 3, 0.5)', failed: '#222', done: '#dff0d8' })
  expect(buildPalette([], false).done).toBe('#faebcc')
})

/**
 * The dark #400 calls for white text, the light #ccc for the normal one.
 */
const palette = buildPalette([{ open: '#400', out_of_order: '#ccc' }], true)

it.each([
  [workColors({ workStatus: 'open' }, palette), '#400', '#fff'],
  [workColors({ workStatus: 'open', routineType: 'inspection' }, palette), '#faebcc', 'var(--color-text)'],
  [workColors({ workStatus: 'waiting' }, palette), '#eeeeee', 'var(--color-text-muted)'],
  [roomColors({ housekeepingStatus: 'dirty' }, palette), '#400', '#fff'],
  [
    roomColors({ housekeepingStatus: 'dirty', frontOfficeStatus: 'out_of_order' }, palette),
    '#ccc',
    'var(--color-text)',
  ],
])('puts a text that suits it on the colour of a status: %j', (style, backgroundColor, color) => {
  expect(style).toEqual({ backgroundColor, color })
})

it('leaves the paused work of other routines without a colour', () => {
  // With `undefined` there is no style at all, not an empty one.
  expect(workColors({ workStatus: 'paused', routineType: 'ppm' }, palette)).toBeUndefined()
})
