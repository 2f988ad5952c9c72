/*
 * Pins down that a heading without words still uses up an index, so that the listed places 0 and 2
 * match the numbers in addresses, where "#h3" means index 2.
 */
import { expect, test } from 'vitest'
import { headingIn, headingsOf } from './headings'

test('lists the headings by their place in the text', () => {
  const html =
    '<h2> First&nbsp;&nbsp;aid </h2><p>Call</p><h3>&nbsp;</h3><div><h3>Until <b>help</b> is there</h3></div>'
  expect(headingsOf(html)).toEqual([
    { index: 0, name: 'First aid', level: 2 },
    { index: 2, name: 'Until help is there', level: 3 },
  ])
  expect(headingsOf('')).toEqual([])
})

test.each([
  ['#h3', 2],
  ['#h12', 11],
  ['#h0', undefined],
  ['#3', undefined],
  ['', undefined],
])('reads the address %s', (hash, index) => expect(headingIn(hash)).toBe(index))
