/*
 * Follows a link in a member's text: what kind of target it has, which address the rendered text
 * keeps, and whether a warning comes before it opens outside. The earlier tests call one function
 * or render one paragraph, while the last logs in to an app with prepared answers, as the link
 * permission arrives there with the zub.
 */
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { h, withDirectives } from 'vue'
import { freshApp, noNetwork } from '@/core/session/testing/freshApp'
import { linkTarget } from './linkTarget'
import { vLinkedText } from './linkedText'
import { warningFor } from './outsideLinks'

// `city.hotels.example` is the one host passed in as the app's own, and having it in the query
// doesn't make an address ours. Some rows rely on how a URL is parsed: `/\` counts as `//` and so
// names another host, and case, leading spaces and line breaks don't hide a `javascript:` scheme.
it.each([
  ['https://city.hotels.example/news/show/5', { kind: 'route', route: '/news/detail/5' }],
  ['https://city.hotels.example/#!/tasks?taskID=3&dayID=4', { kind: 'route', route: '/tasks/detail/3/4' }],
  ['/handbook/show/article-8', { kind: 'route', route: '/handbooks/detail/8' }],
  [
    'https://city.hotels.example/x/uploads/f/a.pdf?title=Plan',
    { kind: 'file', path: '/uploads/f/a.pdf?title=Plan' },
  ],
  ['https://city.hotels.example/imprint', { kind: 'outside' }],
  ['https://evil.test/news/show/5?x=city.hotels.example', { kind: 'outside' }],
  ['//evil.test/news/show/5', { kind: 'outside' }],
  ['/\\evil.test/uploads/f/a.pdf', { kind: 'outside' }],
  ['mailto:desk@hotel.example', { kind: 'outside' }],
  ['tel:+49301234', { kind: 'platform' }],
  ['#!/chat', { kind: 'route', route: '/chat' }],
  ['https://help.quivora.example/news/show/5', { kind: 'outside' }],
  ['/article/delete/501', { kind: 'blocked' }],
  ['https:article/delete/501', { kind: 'blocked' }],
  ['https://other.quivora.example/article/delete/501', { kind: 'blocked' }],
  ['/x?y=/uploads/f/../../article/delete/501', { kind: 'blocked' }],
  ['/proxy.php?q=/article/delete/501', { kind: 'blocked' }],
  [' JaVa\nScript:alert(1)', { kind: 'blocked' }],
  ['data:text/html,x', { kind: 'blocked' }],
])('leads from the link %j', (href, target) => {
  expect(linkTarget(href, ['city.hotels.example'])).toEqual(target)
})

it('leaves no address in a text that could act for whoever opens it in a new tab', () => {
  // The first address fits neither a screen nor an upload and loses its `href`. The next two are
  // replaced by the screen or file found in their query, so the delete path is gone from the link
  // itself. `/imprint` leads outside and stays as written.
  const links = [
    '/article/delete/5',
    '/article/delete/5?x=/news/show/7',
    '/article/delete/5?x=/uploads/f/a.pdf',
    '/imprint',
  ]
  const text = () =>
    withDirectives(h('p', { innerHTML: links.map((link) => `<a href="${link}">a</a>`).join('') }), [
      [vLinkedText],
    ])
  const shown = mount({ render: text }).findAll('a')
  expect(shown.map((link) => link.attributes('href'))).toEqual([
    undefined,
    '#!/news/detail/7',
    '/uploads/f/a.pdf',
    '/imprint',
  ])
})

it.each([
  ['https://a.example.com/x', '', 'always'],
  ['https://evil.test/?x=.quivora.example', 'always-alert', 'always'],
  ['https://evilquivora.example/', 'always-alert', 'always'],
  ['https://help.quivora.example/', 'always-alert', null],
  ['https://a.example.com/', 'alert-once', null],
  ['https://a.example.com/x/y', 'alert-once', 'once'],
  ['https://a.example.co', 'alert-once', 'once'],
  ['https://b.example.com/', 'never', null],
])('warns of %s under the permission "%s": %s', (address, externalLinkClickPermission, warning) => {
  const allowed = ['https://a.example.com/x']
  expect(warningFor(address, { hasExternalLinkFeature: '1', externalLinkClickPermission }, allowed)).toBe(
    warning,
  )
  // With the feature switched off, none of the rows may warn, whatever the permission says.
  expect(
    warningFor(address, { hasExternalLinkFeature: '0', externalLinkClickPermission }, allowed),
  ).toBeNull()
})

it('opens a link after the warning even when it cannot be remembered', async () => {
  const zub = { ID: 5, products: [], hasExternalLinkFeature: 1, externalLinkClickPermission: 'alert-once' }
  const app = await freshApp({
    'zub.json': { success: true, zubs: { 5: zub } },
    'user/saveUserOption': noNetwork,
  })
  await app.logIn()
  const { outside } = await import('@/platform/outside')
  const { dialogs } = await import('@/ui/dialogs/dialogs')
  const { openOutsideLink } = await import('./outsideLinks')
  const open = vi.spyOn(outside, 'open')
  vi.stubGlobal('open', vi.fn())
  const warn = vi.spyOn(console, 'warn').mockReturnValue()

  const opening = openOutsideLink('https://a.example.com/x')
  // Nothing may open until the dialog has been answered.
  expect(open).not.toHaveBeenCalled()
  dialogs.top?.close({ id: 'continue', checkbox: true })
  await opening
  // The failed save is reported by a console warning that may come after `opening` has settled, so
  // the test waits for it before it counts the requests.
  await vi.waitUntil(() => warn.mock.calls.length)
  expect(app.requestsTo('user/saveUserOption')).toHaveLength(1)
  expect(open).toHaveBeenCalledExactlyOnceWith('https://a.example.com/x', 'webOrContact')
})
