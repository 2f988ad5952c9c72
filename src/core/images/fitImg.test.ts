/*
 * Checks the address from which a picture is loaded, and the size it gets within its container,
 * against tables of cases.
 */
import { expect, it, vi } from 'vitest'
import { apiBase } from '@/core/http/apiBase'
import { fitImg, fittedSize } from './fitImg'

const FIT = '~/components/default/ressourceServer/fitImage.php?'

it.each([
  [
    'images/user/male.png',
    { width: 30, height: 30 },
    `${FIT}width=60&height=60&border=0&cut=1&file=images/user/male.png`,
  ],
  ['uploads/a.jpg?h=1&i=2', { width: 30 }, `${FIT}width=60&border=0&cut=1&file=uploads/a.jpg&h=1&i=2`],
  ['uploads/a.gif?h=1', { width: 30 }, '~/uploads/a.gif?h=1'],
  ['uploads/a.jpg', {}, '~/uploads/a.jpg'],
  ['logo.svg', { width: 30 }, 'logo.svg'],
  ['https://other.test/a.jpg', { width: 30 }, 'https://other.test/a.jpg'],
])('finds %s', (file, size, address) => {
  // Doubles the sides in the address: 30 CSS pixels are asked for as 60.
  vi.stubGlobal('devicePixelRatio', 2)
  expect(fitImg(file, size).replace(apiBase.get(), '~/')).toBe(address)
})

it.each([
  [{ width: '50%' }, { width: 150 }],
  [
    { width: 900, maxWidth: 400, height: 50 },
    { width: 400, height: 50 },
  ],
  [
    { autoSize: true, maxWidth: 600, maxHeight: 200 },
    { width: 300, height: 100 },
  ],
  [
    { autoSize: true, maxWidth: 100, maxHeight: 400 },
    { width: 50, height: 200 },
  ],
  [
    { autoSize: true, maxWidth: 100, maxHeight: 100 },
    { width: 100, height: 100 },
  ],
])('fits %j into 300 x 200', (request, size) => {
  expect(fittedSize(request, { width: 300, height: 200 })).toEqual(size)
})
