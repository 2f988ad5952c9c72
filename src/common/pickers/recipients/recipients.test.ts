/*
 * Runs the recipient search against canned server answers and checks what it lists, finds, keeps
 * and proposes. `server` is rebuilt before each test, so a test may overwrite single answers, but
 * has to do so before the request that reads them. `start` logs in to a fresh app with those
 * answers and only then imports the search. `loaded` makes a search from it and waits for
 * `onFocusInput`, which loads the index. Results are compared as strings of refs, where `/u` marks
 * a member and `/g` a group.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { freshApp, noNetwork } from '@/core/session/testing/freshApp'
import type { RecipientSearchOptions } from './asyncRecipientsSearch'

const member = (ID: number, name: string, position = '') => ({
  ID,
  name,
  position,
  homezubID: 5,
  gender: 'female',
})
const listed = (userID: number, isActivated: number, states = '') => ({
  userID,
  homezubID: 5,
  isActivated,
  states,
})
const group = (ID: number, name: string, isPublic = 1) => ({ ID, zubID: 5, name, isPublic })

/**
 * Member 9 is the inactive one, listed only with `withInactive`. Member 8 carries the states that
 * the exclusion tests rely on.
 */
const staff = [listed(7, 4), listed(8, 1, 'noTasks,external'), listed(9, 0), listed(10, 1)]
let server: Record<string, unknown>

beforeEach(() => {
  localStorage.clear()
  // Groups 2 and 5 differ from the others in `isPublic` and must not turn up in a result, and
  // group 4 has no members. Members 9 and 10 come only with the second page, which `next` names.
  server = {
    'zub2user.json': { success: true, zub2user: { 2: [listed(7, 1)], 5: staff } },
    'group.json': {
      success: true,
      groups: [
        group(1, 'Reception'),
        group(2, 'Admin', 0),
        group(3, 'Contractors'),
        group(4, 'Empty'),
        group(5, 'Gone', 2),
      ],
    },
    'group2user.json': {
      success: true,
      group2user: { 1: [7, 8], 2: [7], 3: [8], 5: [7] },
      user2group: { 7: [1], 8: [1, 3] },
    },
    'user.json': { users: [member(7, 'Anna Adler', 'Concierge'), member(8, 'Bruno Berg')], next: 'page2' },
    page2: { users: [member(9, 'Carla Conti'), member(10, 'Aaron Zell')] },
    'user/absence.json': {
      success: true,
      absence: {
        7: {
          startTime: 1,
          endTime: 4_000_000_000,
          standInList: [
            { type: 'projectUser', standInID: 10 },
            { type: 'group', standInID: 1 },
          ],
        },
      },
    },
  }
})

async function start() {
  const app = await freshApp(server)
  await app.logIn()
  const { asyncRecipientsSearch } = await import('./asyncRecipientsSearch')
  async function loaded(options: RecipientSearchOptions = {}) {
    // The options are spread last, so a case can replace zub 5, even with null.
    const api = asyncRecipientsSearch.get({ zubs: 5, ...options })
    await api.onFocusInput()
    return api
  }
  return { ...app, asyncRecipientsSearch, loaded }
}

const refs = (results: readonly { ref: string }[]) => results.map(({ ref }) => ref).join(' ')

describe('the recipient search', { timeout: 30_000 }, () => {
  it('lists groups, then members, by name and within its scope', async () => {
    const { loaded } = await start()
    // By name, the order is Contractors (3), Reception (1), then Aaron (10), Anna (7), Bruno (8).
    // Excluding `noTasks` drops member 8 and with that group 3, which has no other member, while
    // group 1 stays because of member 7.
    const cases: [RecipientSearchOptions, string][] = [
      [{}, '3/g 1/g 10/u 7/u 8/u'],
      [{ withGroups: false, withInactive: true }, '10/u 7/u 8/u 9/u'],
      [{ withMembers: false, withEmptyGroups: true }, '3/g 4/g 1/g'],
      [{ exclusionCriteria: ['noTasks'] }, '1/g 10/u 7/u'],
      [{ memberIDs: [8], groupIDs: [] }, '8/u'],
      [{ zubs: 2 }, '7/u'],
      [{ zubs: null, withGroups: false }, '10/u 7/u 8/u'],
    ]
    for (const [options, expected] of cases) expect(refs((await loaded(options)).getAll())).toBe(expected)
  })

  it('finds by the inside of a word, by position and by group, the name first', async () => {
    const api = await (await start()).loaded()
    expect(refs(api.query('cept'))).toBe('1/g')
    expect(refs(api.query('conc'))).toBe('7/u')
    // Group 3 matches by its own name and so precedes member 8, who matches only by belonging to
    // it.
    expect(refs(api.query('contr'))).toBe('3/g 8/u')
    // Punctuation and the star are not taken as search operators and do not keep Anna Adler from
    // being found.
    expect(refs(api.query('-anna: ad*'))).toBe('7/u')
  })

  it('finds the members of a large zub by the beginning of their name only', async () => {
    // With the four of `staff` this makes 500 members, enough for the search to stop looking
    // inside words and at positions.
    const crowd = Array.from({ length: 496 }, (_, index) => listed(100 + index, 0))
    server['zub2user.json'] = { success: true, zub2user: { 5: [...staff, ...crowd] } }
    const api = await (await start()).loaded()
    // "adl" begins the second word of Anna Adler, so the start of a surname counts too.
    expect(['adl', 'dler', 'conc'].map((text) => refs(api.query(text)))).toEqual(['7/u', '', ''])
  })

  it('tries again after a failed page, and shares its index until the base data change', async () => {
    const { page2 } = server
    // The first page still arrives, but one failed page is enough for the whole index to count as
    // failed.
    server.page2 = noNetwork
    const { loaded, rootBus } = await start()
    const api = await loaded()
    expect([api.hasFailed, api.isLoadingIndex]).toEqual([true, false])

    server.page2 = page2
    await api.onFocusInput()
    expect(refs(api.query('aaron'))).toBe('10/u')
    // Compared by identity: equal options must give the very same index, not one built again.
    expect((await loaded()).index).toBe(api.index)

    rootBus.emit('baseDataRefreshed')
    expect((await loaded()).index).not.toBe(api.index)
  })

  it('does not bring back a recipient who was removed while it loaded', async () => {
    const api = (await start()).asyncRecipientsSearch.get()
    // Not awaited yet, so that the selection and the removal below happen while the index is
    // loading.
    const loading = api.onFocusInput()
    api.selectList([{ ref: '7/u' }, { ref: '8/u' }])
    api.removeSelected({ ref: '7/u' })
    await loading
    expect(refs(api.list)).toBe('8/u')
  })

  it('drops the oldest beyond its maximum, and counts outside members and empty groups', async () => {
    const api = await (await start()).loaded({ exclusionCriteria: ['noNews'] })
    // Four picks against a maximum of three push out the first, 10/u.
    api.max(3).selectList(['10/u', '8/u', '1/g', '4/g'].map((ref) => ({ ref })))
    expect(refs(api.list)).toBe('8/u 1/g 4/g')
    // Member 8 counts twice, once as picked directly and once within group 1. Group 4 is the one
    // without members.
    expect([api.externalUsersSelected, api.zeroMembersGroupSelected]).toEqual([2, 1])

    api.exclusionCriteria = ['noTasks']
    // The one outside member of group 1 is also the one with `noTasks`, so the group now adds
    // nothing, and only 8/u as picked directly is left.
    expect(api.externalUsersSelected).toBe(1)
  })

  it("leaves the service's staff and unloadable members out of 'Select all'", async () => {
    server['user/multiple.json'] = {
      users: [member(7, 'Anna Adler'), { ...member(8, 'Bruno Berg'), support: '1' }],
    }
    const api = await (await start()).loaded()
    // Member 10 falls out because the answer above has no record for that ID, and member 8 because
    // of `support`. Groups pass without a member record.
    expect(refs(await api.selectable(api.getAll()))).toBe('3/g 1/g 7/u')
  })

  it('still writes to whoever was being picked when the form was opened to all', async () => {
    const searchApi = await (await start()).loaded()
    const { default: RecipientsOrAll } = await import('./RecipientsOrAll.vue')
    const update = { 'onUpdate:modelValue': vi.fn(), 'onUpdate:all': vi.fn() }
    const fields = { modelValue: [], all: false, label: '', offersAll: true, searchApi }
    const field = mount(RecipientsOrAll, { props: { ...fields, ...update } })
    // The order matters: `all` is already true when the selection arrives, so the field has to
    // take `all` back and pass the member on.
    await field.setProps({ all: true })
    searchApi.selectList([{ ref: '8/u' }])
    await flushPromises()
    expect(update['onUpdate:all']).toHaveBeenCalledExactlyOnceWith(false)
    expect(update['onUpdate:modelValue']).toHaveBeenCalledExactlyOnceWith([
      expect.objectContaining({ ID: 8 }),
    ])
  })

  it('proposes the substitutes of an absent member once', async () => {
    const { loaded } = await start()
    const api = await loaded()
    // A proposal is made from the absences held at that moment, so they are fetched before the
    // pick.
    await (await import('@/core/reference/absenceInfo')).absenceInfo.refresh()
    api.selectResult({ ref: '7/u' })
    await vi.waitFor(() => expect(api.standInUserOrGroup).toHaveLength(1))
    expect(api.standInUserOrGroup[0]?.absentInformation).toContain('substitutes, Aaron Zell, Reception,')

    // Taking a proposal adds the substitutes behind the absent member, who stays selected.
    for (const proposal of api.standInUserOrGroup) api.swapStandIn(proposal)
    expect(refs(api.list)).toBe('7/u 10/u 1/g')
    // Clearing the list does not make the search forget that it has proposed for member 7 already.
    api.clearList()
    api.selectResult({ ref: '7/u' })
    expect(api.standInUserOrGroup).toEqual([])
  })
})
