/*
 * Pins down how file addresses are built, signed and judged. `getFileLink` composes the address
 * and appends what `getFileValidationParams` returns, while `withSafeOpening` and `mayLoad` deal
 * with addresses that others wrote. The session hash `s9` and the single zub at `city.hotel.test`
 * are set before each test, and the expected signatures depend on both.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { ajax } from '@/core/http/ajax'
import { zubs } from '@/core/zubs/zubs'
import { mayLoad } from './fileAddress'
import { getFileLink, getFileValidationParams, withSafeOpening } from './fileLinks'

const base = 'https://app.quivora.example/'
const pdf = { ID: 7, hash: 'abc1', mimeType: 'application/pdf' }

beforeEach(() => {
  ajax.setSIHash('s9')
  zubs.set({
    5: { ID: 5, name: '', products: [], users: {}, groups: {}, subDomain: 'city', domain: 'hotel.test' },
  })
})

// In the first case the old `h=0ff&i=7` goes because its `i` equals the file's ID, and `&SI=old1`
// goes too. The bare `?` they leave explains the `?&noDownload`. Without a `hash` nothing is
// signed, and the foreign host gets no signature although the file has one.
it.each([
  [
    { ...pdf, title: 'T', fileName: 'uploads/f/a b.pdf?h=0ff&i=7&SI=old1' },
    false,
    `${base}uploads/f/a%20b.pdf?&noDownload&title=T&h=abc1&i=7&SI=s9`,
  ],
  [
    { ...pdf, title: 'R&D', file_name: 'uploads/f/a.pdf' },
    true,
    `${base}uploads/f/a.pdf?title=R%26D&h=abc1&i=7&SI=s9`,
  ],
  [{ ID: 7, fileName: 'uploads/f/a.txt' }, false, `${base}uploads/f/a.txt`],
  [{ ID: 7, fileName: 'uploads/f/a.svg', mimeType: 'image/svg+xml' }, false, `${base}uploads/f/a.svg`],
  [{ ...pdf, fileName: 'https://evil.test/a.pdf' }, true, 'https://evil.test/a.pdf'],
])('links the file %j', (file, forDownload, link) => {
  expect(getFileLink(file, forDownload)).toBe(link)
})

// A given MIME type outranks the extension, so the last `.pdf` loses its flag. `%6eoDownload`
// decodes to `noDownload` and is dropped as well.
it.each([
  ['uploads/f/a.pdf?noDownload&h=1', undefined, true],
  ['uploads/f/a.html?noDownload&h=1', undefined, false],
  ['uploads/f/a.html?h=1&noDownload=1', 'text/html', false],
  ['uploads/f/a.svg?%6eoDownload&h=1', 'image/svg+xml', false],
  ['uploads/f/a.pdf?noDownload&h=1', 'application/xhtml+xml', false],
])('a link to %s of the type %s may open in place: %s', (address, mimeType, may) => {
  expect(/\bno|%6eo/.test(withSafeOpening(address, { mimeType }))).toBe(may)
  expect(withSafeOpening(address, { mimeType })).toContain('h=1')
})

// An encoded `%3F` already counts as the start of a query, hence `&`. A zub is signed on https at
// the default port, where `URL.port` is empty, so 8443 and plain http get nothing.
it.each([
  ['uploads/f/a.pdf', '?h=abc1&i=7&SI=s9'],
  ['fitImage.php%3Ffile=a.jpg', '&h=abc1&i=7&SI=s9'],
  ['//evil.test/a.pdf', ''],
  [`https://evil.test/?x=${base}`, ''],
  ['uploads/f/100%.pdf', ''],
  ['https://city.hotel.test/uploads/a.pdf', '?h=abc1&i=7&SI=s9'],
  ['http://city.hotel.test/uploads/a.pdf', ''],
  ['https://city.hotel.test:8443/uploads/a.pdf', ''],
  ['http://app.quivora.example/uploads/a.pdf', ''],
])('signs the address %s with "%s"', (address, signature) => {
  // `100%.pdf` cannot be decoded, which is logged before the signature is withheld; the mock keeps
  // that out of the test output.
  vi.spyOn(console, 'error').mockReturnValue()
  expect(getFileValidationParams(pdf, address)).toBe(signature)
})

const RESIZED = `${base}components/default/ressourceServer/fitImage.php?width=5&file=`
// The URL parser resolves `/uploads/../article` to `/article`, but keeps `..%2f` as text, so
// encoded slashes are refused separately. For the resizer and the proxy, the nested address is put
// through `mayLoad` again.
it.each([
  ['/uploads/f/a.jpg?h=1&i=2', true],
  ['images/tw-emoticons/20/1f600.png', true],
  ['/dist/builds/12/img/a.png', true],
  ['/placeholder.php?src=https://plans.test/', true],
  [`${RESIZED}/uploads/a.jpg&h=1`, true],
  ['https://far.test/article/delete/10', true],
  ['blob:https://app.quivora.example/1', true],
  ['/article/delete/10', false],
  [`${base}article/delete/10?x=/uploads/`, false],
  ['https://city.hotel.test/article/delete/10', false],
  ['/uploads/../article/delete/10', false],
  ['/uploads/..%2farticle/delete/10', false],
  [`${RESIZED}/article/delete/10`, false],
  [`/proxy.php?q=${base}article/delete/10`, false],
  ['https:article/delete/10', false],
  ['https:uploads/f/a.jpg', true],
  ['https://app.quivora.example:8443/article/delete/10', false],
])('a text may load %s by itself: %s', (address, may) => {
  expect(mayLoad(address)).toBe(may)
})
