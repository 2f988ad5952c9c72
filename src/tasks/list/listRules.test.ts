/*
 * Checks the rules behind the lists in tables of cases: the section of a deadline, the header by
 * priority, the change of owner filters and who is named as in charge. Raw items go through
 * `toTask` first, so a row names just the fields that matter to its case and leaves the others
 * out.
 */
import { expect, it } from 'vitest'
import { applyPatch } from '@/shell/list/filters/filters'
import { recipientStates } from '../item/recipientStates'
import { toTask } from '../item/toTask'
import type { WireTask } from '../item/wireTask'
import { ownerRule } from './ownerRule'
import { assigneeOf } from './row/rowFacts'
import { deadlineSection, prioritySections } from './sections'

// 9 March 2026 is a Monday.
it.each([
  ['10T09:00', '10T08:59', 'Overdue'],
  ['10T09:00', '10T23:59', 'Today'],
  ['10T09:00', '15T23:59', 'This week'],
  ['09T09:00', '16T00:00', 'Later'],
  ['14T09:00', '16T08:00', 'Later'],
  ['15T09:00', '16T08:00', 'Tomorrow'],
  ['15T09:00', '17T08:00', 'Later'],
])('at March %s puts what is due %s under "%s"', (now, due, section) => {
  // Dates without a zone are read as local time; the division turns milliseconds into the seconds
  // of a deadline. From Sunday 15 March, Monday the 16th is 'Tomorrow' although a new week begins,
  // and the 17th is 'Later'.
  expect(deadlineSection(new Date(`2026-03-${due}`).getTime() / 1000, new Date(`2026-03-${now}`))).toBe(
    section,
  )
})

it.each([
  [{ priority: 'high', stateString: 'inDispatch' }, 'priority', 'Dispatchable'],
  [{ priority: 'high' }, 'priority', 'High priority'],
  [{ priority: 'odd' }, 'priority', undefined],
  [{ priority: 'high' }, 'createTime', undefined],
])('groups %o sorted by %s under %s', (item, sort, section) => {
  expect(prioritySections(['priority']).of(toTask(item), { sort })).toBe(section)
})

it.each([
  [{ filter: 'all' }, { filter: 'all', userID: '3' }, { filter: 'my', userID: '3' }],
  [{ filter: 'byMe' }, { filter: 'byMe', userID: '3', groupID: '4' }, { filter: 'byMe', userID: '3' }],
  [{ filter: 'my' }, { filter: 'my', groupID: '4' }, { filter: 'all', groupID: '4' }],
  [{ filter: 'my', userID: '3' }, { filter: 'my' }, {}],
  [{ filter: 'my', userID: '3' }, { filter: 'forMe' }, { filter: 'forMe' }],
])('coming from %o turns %o into %o', (previous, next, result) => {
  // `toEqual` treats a key set to undefined like a missing one, so a cleared filter matches either
  // way.
  expect(applyPatch(next, ownerRule(next, previous, true) ?? {})).toEqual(result)
})

it.each<[WireTask, object]>([
  [
    { stateString: 'pending', realRecipients: { groups: [6], user: [9] } },
    { kind: 'group', ID: 6, others: 1 },
  ],
  [
    { stateString: 'inProcess', realRecipients: { groups: [6] } },
    { kind: 'member', ID: 3, others: 0 },
  ],
  [
    { options: { finishType: 'all' }, realRecipients: { user: [3, 7] } },
    { kind: 'member', ID: 7, others: 1 },
  ],
])('names who is in charge of %o', (wire, assignee) => {
  // Member 3 joined at 20, after the creation at 10, and so can count as having taken the item on;
  // member 7, there since 10, can't.
  const recipients = [
    { recipientID: 7, since: 10 },
    { recipientID: 3, since: 20 },
  ]
  const item = toTask({ createTime: 10, recipients, ...wire })
  expect(assigneeOf({ ...item, ...recipientStates(item, 7) }, 7)).toEqual(assignee)
})
