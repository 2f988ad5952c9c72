/*
 * Follows what views show of a member, from session data through loading to removal, lost
 * connection and remembered names. A fake server answers the requests, and lookups are repeated
 * until the reactive state has settled. The tests share the zubs and the session filled along the
 * way, so their order matters.
 */
import { mount } from '@vue/test-utils'
import { beforeAll, expect, test, vi } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { user } from '@/core/session/user'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { zubs } from '@/core/zubs/zubs'
import { recordCache } from '@/core/store/recordCache'
import { rootBus } from '@/lib/rootBus'
import { getUserHomeZub, isUser } from './memberFacts'
import { fitUserImage, userValueFromId } from './memberLookup'
import { getExternalUserLabelHtml } from './outsideMembers'
import UserName from './UserName.vue'

const outsider = { name: 'Ralf', homezubID: 1, isActivated: 1, isExternal: true }

beforeAll(async () => {
  const zub = { ID: 1, name: 'City', products: [], groups: {} }
  // Member 10 is external in zub 1, which the refresh makes the current one. Member 11 is external
  // in zub 2 alone, and their home zub 3 is not in the session.
  zubs.set({
    1: { ...zub, users: { 10: { ...outsider, ID: 10, states: ['noMembers', 'noHandovers'] } } },
    2: { ...zub, ID: 2, users: { 11: { ...outsider, ID: 11, homezubID: 3 } } },
  })
  fakeServer(() => ({ success: true, zub: { ...zub, wording: { handovers: '"><b>Log' } } }))
  await zubGlobals.refresh()
})

test('the outside label lists the locked areas in order, escaped, and only in the current zub', () => {
  // The states name members first, yet the label starts with the handovers: the order comes from
  // `restrictionsIn`, not from the member's states.
  expect(getExternalUserLabelHtml(10)).toContain(
    'title="Locked tools/areas: &quot;&gt;&lt;b&gt;Log, Members"',
  )
  expect(getExternalUserLabelHtml(11)).toBe('')
})

test('a home zub outside the session is known by name', () => {
  zubs.setNames({ 3: 'Head office' })
  expect([10, 11, 99].map((ID) => getUserHomeZub(ID).name)).toEqual(['City', 'Head office', ''])
})

test('a missing ID is not the current member, even before the login', () => {
  // This has to run before the session gets its ID, since it covers the time when nobody is logged
  // in.
  expect(isUser(undefined)).toBe(false)
  user.update({ ID: 42 })
  expect(isUser('42')).toBe(true)
})

test('values are empty until the member has arrived, which takes one request', async () => {
  const requests = fakeServer(() => ({ users: [{ ID: 20, homezubID: 1, name: 'Mia', gender: 'female' }] }))
  // The first lookup starts the load and marks ID 20 as loading, so the picture lookup and the
  // repeated ones below join it instead of sending their own request.
  expect([userValueFromId(20), fitUserImage(20, 30, 30), userValueFromId('A guest')]).toEqual([
    '',
    '',
    'A guest',
  ])
  await vi.waitFor(() => expect(userValueFromId('20')).toBe('Mia'))
  expect(fitUserImage(20, 30, 30)).toContain('file=images/user/female.png')
  expect(requests.filter(({ path }) => path === 'user/multiple.json')).toHaveLength(1)
})

test('a member whom the server does not know shows as removed', async () => {
  // The server answers but leaves the member out, which counts as removed; a failed connection is
  // told apart by the error's `cause`.
  fakeServer(() => ({ users: [] }))
  const name = mount(UserName, { props: { userId: 21 } })
  await vi.waitFor(() => expect(name.text()).toBe('Removed user'))
})

test('a name that could not be fetched is not called removed, and comes with the connection', async () => {
  fakeServer(() => Promise.reject(new TypeError('offline')))
  const name = mount(UserName, { props: { userId: 22 } })
  await vi.waitFor(() => expect(name.text()).toBe('Unknown user'))

  fakeServer(() => ({ users: [{ ID: 22, homezubID: 1, name: 'Emre' }] }))
  // The new answer has to be in place first, because this event forgets the unreachable IDs and
  // the mounted view then asks again.
  rootBus.emit('online', true)
  await vi.waitFor(() => expect(name.text()).toBe('Emre'))
})

test('who has been seen before shows by name at once, and without a network', async () => {
  const stored = [{ ID: 23, homezubID: 1, name: 'Noor', gender: 'female' }]
  recordCache('members').keep(stored)
  // Later imports get fresh modules with nothing loaded, so the name can come only from the store.
  // The server, session and bus are imported anew as well, since the copies at the top of the file
  // no longer reach the new lookup.
  vi.resetModules()
  const { fakeServer: server } = await import('@/core/http/fakeServer')
  const { userCore } = await import('@/core/session/userCore')
  const lookup = await import('./memberLookup')
  // With the tests run in order, this is the 42 set earlier on the first copy of the session.
  userCore.update({ ID: user.get().ID })

  server(() => Promise.reject(new TypeError('offline')))
  await vi.waitFor(() => expect(lookup.userValueFromId(23)).toBe('Noor'))
  // Once loaded, the server's record takes precedence over the remembered one, so the longer name
  // replaces "Noor".
  server(() => ({ users: [{ ID: 23, homezubID: 1, name: 'Noor Haddad' }] }))
  const { rootBus: bus } = await import('@/lib/rootBus')
  bus.emit('online', true)
  await vi.waitFor(() => expect(lookup.userValueFromId(23)).toBe('Noor Haddad'))
})
