/*
 * Pins that entries match by ID and kind together, never by ID alone.
 */
import { expect, test } from 'vitest'
import { userOrGroupListHelper as helper } from './userOrGroupListHelper'

const member = { ID: 5, gender: 'female' }
const group = { ID: 5, meta: {} }

test('a member and a group with one ID are different entries', () => {
  expect(helper.getGroupOrUserListDiff([member, group], [group])).toEqual([member])
  // The placeholder counts as a member, so the group with ID 5 is passed over and one of the two
  // equal members goes.
  expect(helper.removeUserOrGroupFromList({ ID: 5, isDummy: true }, [group, member, member])).toEqual([
    group,
    member,
  ])
  expect(helper.userOrGroupInList({ ID: 5 }, [member, group, { ID: 5 }])).toBe(false)
})
