/*
 * Checks that an address is judged by the host it parses to, with lookalikes that carry our domain
 * in the query, the user part or a longer name.
 */
import { expect, test } from 'vitest'
import { isOwnAddress } from './ownAddress'

test.each([
  ['uploads/a.jpg', true],
  ['https://app.quivora.example/uploads/a.jpg', true],
  ['https://grand.quivora.example/', true],
  ['https://intranet.grand.example/', true],
  ['//evil.test/a.jpg', false],
  ['/\\evil.test/a.jpg', false],
  ['https:evil.test/a.jpg', false],
  ['https://evil.test/?x=https://app.quivora.example/', false],
  ['https://app.quivora.example@evil.test/', false],
  ['https://notquivora.example/', false],
  ['javascript://app.quivora.example/%0Aalert(1)', false],
])('%s is ours: %s', (address, expected) => {
  // The further host given here is what makes the intranet row ours.
  expect(isOwnAddress(address, ['intranet.grand.example'])).toBe(expected)
})
