/*
 * Checks what becomes of the special blocks in rich text: embedded pages, and tables that are
 * written as pictures. For a page, `embedOf` works out the address and the decision from the rules
 * of the zub, and `EmbeddedPage` sets the sandbox. For a table, the configuration is read from the
 * source of its picture, and `cellOf` sorts its values into images, links and plain text.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { mayLoad } from '@/core/files/fileAddress'
import { zubs } from '@/core/zubs/zubs'
import { setLoadRule } from '@/ui/markup/loadRule'
import { sanitizeToFragment } from '@/ui/markup/sanitize'
import { richText } from '../filters/richText'
import { cellOf, readConfig } from './datatable'
import EmbeddedPage from './EmbeddedPage.vue'
import { embedOf, type Embed } from './embedPolicy'
import { placeBlocks } from './placeholders'

/**
 * The list of domains is an object with index keys here, not an array.
 */
const selected = {
  iframeEmbedPermissionType: 'selected-domain',
  iframeEmbedWhiteList: { 0: 'https://listed.test' },
}

test.each([
  ['https://a.test/x', { iframeEmbedPermission: 'always-allow' }, 'frame'],
  ['javascript:alert(1)', { iframeEmbedPermission: 'always-allow' }, 'blocked'],
  ['data:text/html,x', { iframeEmbedPermission: 'always-allow' }, 'blocked'],
  ['https://mine.test:8443/x', { iframeEmbedPermission: 'user-confirmation' }, 'frame'],
  ['https://mine.test@a.test/', { iframeEmbedPermission: 'user-confirmation' }, 'confirm'],
  ['https://listed.test/x', { ...selected, iframeEmbedPermission: 'never-allow' }, 'frame'],
  ['https://a.test/x', { ...selected, iframeEmbedPermission: 'always-allow' }, 'blocked'],
  ['https://a.test/x', {}, 'blocked'],
  ['https://a.test/x', { iframeEmbedPermission: 'other' }, undefined],
  ['https://a.test/x', { hasIframePermissionFeature: '0', iframeEmbedPermission: 'always-allow' }, undefined],
])('embedding %s under %o gives %s', (address, rules, decision) => {
  const zub = { hasIframePermissionFeature: true, ...rules }
  expect(embedOf(`/placeholder.php?src=${address}`, zub, ['https://mine.test'])?.decision).toBe(decision)
})

// The parameters that follow the embedded address are cut off, but its own query and the fragment
// stay. In the second row `i=7` is the address's own query, so it is kept. The placeholder has to
// be the path of the source itself; inside another file's query it embeds nothing.
test.each([
  ['/placeholder.php?src=https://a.test/x?b=1&h=0f&i=7&SI=s3cret#c', 'https://a.test/x?b=1#c'],
  ['/placeholder.php?src=https://a.test/x?i=7', 'https://a.test/x?i=7'],
  ['/uploads/a.jpg?x=/placeholder.php?src=https://a.test/', undefined],
])('%s embeds %s', (source, address) => {
  const zub = { hasIframePermissionFeature: true, iframeEmbedPermission: 'always-allow' }
  expect(embedOf(source, zub, [])?.address).toBe(address)
})

// A sandboxed frame that keeps the app's own origin and may run scripts could reach into the app.
// The zub set below makes `city.hotel.test` such an own address, from its subdomain and domain.
test.each([
  ['https://far.test/x', true],
  ['https://app.quivora.example/', false],
  ['https://grand.quivora.example/', false],
  ['https://city.hotel.test/uploads/a.html', false],
])('the embedded page %s keeps its origin: %s', (address, keepsOrigin) => {
  zubs.set({
    5: { ID: 5, name: '', products: [], users: {}, groups: {}, subDomain: 'city', domain: 'hotel.test' },
  })
  const embed: Embed = { address, origin: '', decision: 'frame' }
  const sandbox = mount(EmbeddedPage, { props: { embed } }).attributes('sandbox')
  expect(sandbox?.includes('allow-same-origin')).toBe(keepsOrigin)
})

// Escapes are decoded, so `%25title` becomes `%title`. A bare `%title` is no valid escape and is
// taken as it stands instead of throwing. `toEqual` passes over undefined keys, so the second
// source merely has no value for the headers and the limit.
test("a datatable's configuration is read from its source", () => {
  expect(readConfig('/t.png?c|%25title,4&h|Name,Fr%C3%BCh&f|4:2|x&o|4&m|3&l')).toEqual({
    columns: ['%title', '4'],
    headers: ['Name', 'Früh'],
    filter: ['4:2'],
    limit: 3,
    isList: true,
  })
  expect(readConfig('/t.png?c|%title')).toEqual({ columns: ['%title'], filter: [], isList: false })
})

// The picture only carries the configuration in its query. The table must come out even where the
// load rule or the filter for HTTP images would keep the picture from loading.
test.each([
  ['although its picture may not load', '/table?c|4'],
  ['whatever way its picture takes', 'http://far.test/table.png?c|4'],
])('a table is built %s', (_, source) => {
  setLoadRule(mayLoad)
  const root = document.createElement('div')
  const text = `<img class="datatable" src="${source}" width="200">`
  // The same order as for real text: filter first, then sanitize, then look for the blocks in what
  // is left.
  root.append(sanitizeToFragment(richText(text, [], { hasHTTPImageFeature: true })))
  expect(placeBlocks(root)).toMatchObject([{ config: { columns: ['4'] } }])
})

// Of an image tag only the address is kept, made absolute, and its other attributes are gone. A
// file is named by its `title`, or else by the last part of its path. Other markup stays text,
// tags included.
test.each([
  ['<img src="/uploads/a.png" onerror="x">', { image: 'https://app.quivora.example/uploads/a.png' }],
  ['/uploads/a.pdf?title=Plan', { text: 'Plan', href: '/uploads/a.pdf?title=Plan' }],
  ['/uploads/a.pdf', { text: 'a.pdf', href: '/uploads/a.pdf' }],
  ['<b>x</b>', { text: '<b>x</b>' }],
])('the value %s', (value, cell) => {
  expect(cellOf(value)).toEqual(cell)
})
