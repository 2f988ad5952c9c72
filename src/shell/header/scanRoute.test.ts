/*
 * Pins the route that each kind of scanned text leads to.
 */
import { expect, it } from 'vitest'
import { scanRoute } from './scanRoute'

// A URL that names no item ends in the search, and so does a bare path, which is not tried as a
// URL.
it.each([
  ['mobileTagMultiCreate', '/mobileTagMultiCreate'],
  ['https://tag.vessup.example/a:1/b', '/mobileTag/vessup/code/a%3A1%2Fb'],
  ['tag.vessup.example/42', '/mobileTag/vessup/code/42'],
  ['https://hotel.test/#!/news?ID=8', '/news/detail/8'],
  ['https://hotel.test/#!/profile', '/search?q=https%3A%2F%2Fhotel.test%2F%23!%2Fprofile'],
  ['/news?ID=8', '/search?q=%2Fnews%3FID%3D8'],
  ['R&D 204', '/search?q=R%26D%20204'],
])('a scan of %s leads to %s', (text, route) => {
  expect(scanRoute(text)).toBe(route)
})
