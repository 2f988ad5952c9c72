/*
 * Runs the recipient helpers and the two components that show recipients against one small zub,
 * filled once before the tests. The tests only read it, so their expected numbers all rest on the
 * same three members and two groups.
 */
import { mount } from '@vue/test-utils'
import { beforeAll, expect, test, vi } from 'vitest'
import { zubs } from '@/core/zubs/zubs'
import { compareRecipientSurNames } from './recipientEntry'
import RecipientCount from './RecipientCount.vue'
import RecipientList from './RecipientList.vue'
import { jsonToRecipients, recipientsToJson } from './recipientSet'
import { userCount } from './userCount'

const member = (ID: number, surName: string, isActivated: number) => ({
  ID,
  name: surName,
  surName,
  homezubID: 1,
  isActivated,
})
const counts = { userCount: 0, externalUserCount: 0, userStatesCount: {} }
const group = (ID: number, name: string, isPublic: number) => ({ ID, name, isPublic, zubID: 1, ...counts })
const entry = (recipientType: string, recipientID: string) => ({ recipientType, recipientID })

// Member 8 is the inactive one and group 5 the deleted one. Group 6 also lists 99, which has no
// user record.
beforeAll(() => {
  const users = { 7: member(7, 'Zeller', 1), 8: member(8, 'Örn', 2), 9: member(9, 'Abel', 4) }
  const groups = { 5: group(5, 'Bar', 2), 6: group(6, 'Spa', 1) }
  zubs.set({ 1: { ID: 1, name: 'City', products: [], users, groups } })
  zubs.setGroup2User({ 6: [7, 8, 9, 99] })
})

// Group 5 is deleted, 8 inactive and 99 unknown, which leaves one group and one member, the group
// first.
test('reading a set drops deleted groups, and inactive members on request', () => {
  const onAll = vi.fn()
  const records = jsonToRecipients(
    { groups: [5, '6'], user: [7, 8, 99], all: true },
    { onAll, activeOnly: true },
  )
  expect(records.map(({ name }) => name)).toEqual(['Spa', 'Zeller'])
  expect(onAll).toHaveBeenCalledOnce()
})

test('writing a set tells groups from members', () => {
  const records = [{ ID: '12', meta: {} }, { ID: '3' }, group(6, 'Spa', 1)]
  expect(recipientsToJson(records)).toEqual({ user: [3], group: [12, 6] })
  expect(recipientsToJson(records, true)).toEqual({ user: [], group: [], all: true })
})

// Group 6 stands for 7 and 9. Naming 7 as well adds nobody, naming the inactive 8 makes three, and
// the unknown group 77 has no members.
test.each([
  [['7/u', '6/g'], 2],
  [['8/u', '6/g'], 3],
  [['77/g'], 0],
])('the members behind %j', (references, count) => {
  expect(userCount.getUserCount(references)).toBe(count)
})

test.each([
  [{ selectedRecipientIds: ['7/u'] }, '1 recipient'],
  [{ selectedRecipientIds: [{ ref: '8/u' }, { ref: '6/g' }], refKey: 'ref' }, '3 recipients'],
  [{ selectedRecipientIds: [{}, {}], refKey: 'Noref' }, '2 recipients'],
  [{ isAllUsers: true, zubId: 1 }, '2 recipients'],
])('the count for %j', (props, text) => {
  expect(mount(RecipientCount, { props }).text()).toBe(text)
})

// Plain code unit order would put "Örn" after "Zeller". The group's ID 7 is also a member's, yet
// no surname is looked up for it.
test('entries sort by surname; a group has none', () => {
  expect(compareRecipientSurNames(entry('projectUser', '8'), entry('projectUser', '7'))).toBeLessThan(0)
  expect(compareRecipientSurNames(entry('group', '7'), entry('projectUser', '9'))).toBe(0)
})

// The member comes before the groups, and groups 5 and 77 leave a single "Deleted group" between
// them.
test.each([
  [[], 'All'],
  [
    [entry('group', '6'), entry('group', '5'), entry('group', '77'), entry('projectUser', '7')],
    'Zeller, Spa, Deleted group',
  ],
])('the list for %j', (recipients, text) => {
  expect(mount(RecipientList, { props: { recipients } }).text()).toBe(text)
})
