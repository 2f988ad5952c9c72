/*
 * Checks which entries the menu offers, how they are grouped and titled, and which entry a
 * screen's path belongs to. Each menu test sets the zub, its products and the member's states,
 * waits for the refresh, and then reads the sections afresh.
 */
import { beforeAll, expect, it } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { router } from '@/core/navigation/router'
import { rights } from '@/core/rights/rights'
import { userCore } from '@/core/session/userCore'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { zubs } from '@/core/zubs/zubs'
import { localeLoader } from '@/i18n/localeLoader'
import { activeUrl } from './activeUrl'
import { menuSections } from './menuEntries'

const member = { ID: 1, name: 'Anna', homezubID: 1 }

/**
 * One word serves as key, name and product name, so a tool matches a product of the same spelling
 * whichever of them is compared.
 */
const tool = (key: string) => ({
  key,
  name: key,
  productName: key,
  titleDetail: '',
  titleListing: '',
  v2_tasks_type: '',
  baseCtrl: '',
  accessedType: '',
})

// The router gets empty screens for these paths; the single `tmTool/:name` route covers every
// tool.
beforeAll(() => {
  for (const path of [
    'handovers',
    'news',
    'tasks',
    'chat',
    'moments',
    'user',
    'settings',
    'housekeeping',
    'ppm',
    'tmTool/:name',
    'memorized',
  ]) {
    router.addRoute({ path: `/${path}`, component: { render: () => null } })
  }
})

it('offers the modules of the member’s products that they are not kept from, in the zub’s words', async () => {
  const products = ['handovers', 'news', 'tasks2', 'chat', 'moments', 'housekeeping', 'ppm', 'Complaints']
  const zub = { ID: 1, name: 'City', products, wording: { handovers: 'shift notes' } }
  fakeServer(() => ({
    success: true,
    zub,
    rights: { 1: { chat: { accessChat: true }, ppm: { read: true } } },
  }))
  const users = { 1: { ...member, isActivated: 1, states: ['external', 'noNews'] } }
  // "Finds" is a tool of the zub but not among its products, and the expected menu lacks it.
  // "Complaints" is in both lists and appears.
  zubs.set({ 1: { ...zub, users, groups: {}, tmTools: [tool('Complaints'), tool('Finds')] } })
  userCore.update(member)
  await Promise.all([zubGlobals.refresh(), rights.promise])

  // The comparison covers the grouping and order as well as the titles. News is absent although it
  // is a product, as the member has the state `noNews`, and the wording "shift notes" appears with
  // a capital.
  expect(menuSections().map(({ entries }) => entries.map(({ title }) => title))).toEqual([
    ['Chat'],
    ['Shift notes', 'Tasks', 'Preventive maintenance', 'Housekeeping', 'Complaints'],
    ['Memorized', 'Bookmarks', 'Settings'],
  ])
})

it("has the names of tools and members in the member's language", async () => {
  const products = ['memberlist', 'Complaints', 'Glitch']
  const zub = { ID: 1, name: 'City', products, wording: { members: 'employees' } }
  fakeServer(() => ({ success: true, zub }))
  const users = { 1: { ...member, isActivated: 1 } }
  zubs.set({ 1: { ...zub, users, groups: {}, tmTools: [tool('Complaints'), tool('Glitch')] } })
  await zubGlobals.refresh()
  // The language changes before the sections are read, so the titles are built in German. Even the
  // zub's own word "employees" is expected as "Mitarbeiter".
  await localeLoader.activate('de_DE.utf8.quivora')
  const titles = menuSections().flatMap(({ entries }) => entries.map(({ title }) => title))
  expect(titles).toEqual(expect.arrayContaining(['Beschwerden', 'Beschwerden', 'Mitarbeiter']))
  expect(titles).not.toContain('Glitch')
})

// A path's first segment usually names the entry. "handover" is mapped to its list, a tool needs
// its second segment too, and the favourites are recognised by the query, not the path.
it.each([
  ['/tasks/detail/5/0', {}, 'tasks'],
  ['/handover/detail/5', {}, 'handovers'],
  ['/tmTool/complaints/detail/5/0', {}, 'tmTool/complaints'],
  ['/memorized', { listType: 'favList' }, 'memorized?listType=favList'],
])('%s belongs to its entry', (path, query, url) => {
  expect(activeUrl({ path, query })).toBe(url)
})
