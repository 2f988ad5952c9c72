/*
 * Pins the plain rules of the detail screen in tables: the edit route, the opening time for early
 * completion, the text on who must finish, who may change states, and which notifications name the
 * item. Each row feeds simple values into the functions and compares the result, with no server or
 * screen involved.
 */
import { expect, test } from 'vitest'
import { toTask } from '../item/toTask'
import type { WireTask } from '../item/wireTask'
import { editRoute } from './actions/editItem'
import { detailKindOf } from './detailKind'
import { namesItem, showsChangeStatus, taskOpensFrom, todoInfo } from './itemFacts'

// The mode 'future' leads even a repair order to the task form, while a walk with 'onlyMe' keeps
// its own path and carries its type in the query. The tool's key 'a/b' has to be encoded, or its
// slash would split the path.
test.each([
  ['REPAIR', undefined, '/repair/edit/4/9/REPAIR'],
  ['REPAIR', 'future', '/tasks/edit/4/9/future'],
  ['GUEST', undefined, '/guest/edit/4/9/GUEST'],
  ['INSPECTION', undefined, '/walk/edit/4/9?type=INSPECTION'],
  ['WALK', 'onlyMe', '/walk/edit/4/9/onlyMe?type=WALK'],
  ['TODO', undefined, '/tasks/edit/4/9'],
  ['TOOL1', undefined, '/tmTool/a%2Fb/edit/4/9?type=TOOL1'],
  ['TOOL1', 'future', '/tmTool/a%2Fb/edit/4/9'],
] as const)('%s with the mode %s is edited at %s', (type, mode, route) => {
  expect(editRoute({ taskID: 4, dayID: 9, type }, type === 'TOOL1' ? { key: 'a/b' } : undefined, mode)).toBe(
    route,
  )
})

// Two hours are 7,200 seconds before the deadline, two months 2 × 2,592,000. 'years' is not among
// the known units and counts as 0 seconds, which leaves the deadline itself.
test.each([
  [true, 'hours', 9_992_800],
  [true, 'months', 4_816_000],
  [true, 'years', 10_000_000],
  [false, 'hours', 0],
])('early completion (%s) by two %s opens at %i', (completeEarly, completeEarlyType, time) => {
  expect(
    taskOpensFrom({ deadline: 10_000_000, completeEarly, completeEarlyStep: 2, completeEarlyType }),
  ).toBe(time)
})

test.each<[number, WireTask['options'], string, boolean]>([
  [1, { finishType: 'all' }, '', false],
  [2, { finishType: 'one' }, 'One of 2 recipients has to fulfil the repair order', true],
  [2, { finishType: 'all' }, 'All recipients have to fulfil the repair order', true],
  [2, { finishType: 'coop' }, 'The recipients can complete the task cooperatively.', false],
])('the completion rule for %i recipients with %o', (totalRecipients, options, text, creatorMayChange) => {
  // Member 7 is the creator and member 8 has no part in the item. Neither is an administrator, so
  // only the creator's right can make a difference.
  const item = toTask({ type: 'REPAIR', createrID: 7, totalRecipients, options })
  expect(todoInfo(item, detailKindOf(item))).toBe(text)
  expect(showsChangeStatus(item, 7, false)).toBe(creatorMayChange)
  expect(showsChangeStatus(item, 8, false)).toBe(false)
})

// IDs come as text or as numbers. The second entry has the right task but another day; the last
// has the right event ID, but a type that does not stand for an item.
test.each([
  [{ itemType: 'taskEvent', info: { taskID: '4', dayID: '9' } }, true],
  [{ itemType: 'taskEvent', info: { taskID: 4, dayID: 10 } }, false],
  [{ itemType: 'tmTool1Event', itemID: '55' }, true],
  [{ itemType: 'news', itemID: 55 }, false],
])('whether %o names the item: %s', (entry, isNamed) => {
  expect(namesItem(entry, { taskID: 4, dayID: 9, eventID: 55 }, 'tmTool1Event')).toBe(isNamed)
})
