/*
 * Pins down the search helpers that need no server: which types are offered and in what order, how
 * overdue days are rounded, how result keys stay distinct, and how matches are cut out of a text.
 */
import { expect, test } from 'vitest'
import { daysOverdue, splitAtMatches, toResult } from './searchResult'
import { searchTypes } from './searchTypes'

test('the types follow the modules, the tools and the zub’s words, with the members last', () => {
  const tools = [
    { name: 'Complaints', v2_tasks_type: 'TOOL1', searchType: 'Glitch' },
    { name: 'Lost property', v2_tasks_type: 'TOOL2', searchType: '15' },
  ]
  // Handbook comes before Repair although the modules were passed the other way round, and assets
  // has no search type. The TOOL1 entry gets 14 whatever its searchType says.
  expect(searchTypes(['repairTool', 'handbook', 'assets'], tools, { members: 'crew' })).toEqual([
    { value: '4', label: 'Handbook' },
    { value: '10', label: 'Repair' },
    { value: '14', label: 'Complaints' },
    { value: '15', label: 'Lost property' },
    { value: '5', label: 'Crew' },
  ])
})

test.each([
  [-2.5, 2],
  [0.5, 0],
  [1.5, -1],
])('a deadline %f days from midnight is %i days overdue', (days, expected) => {
  // Half a day ahead truncates to -0, which toBe tells apart from 0, so the helper has to
  // normalise it.
  expect(daysOverdue(1_000_000 + days * 86_400, 1_000_000)).toBe(expected)
})

test('items of different kinds with one ID stay apart', () => {
  expect(toResult({ type: 'news', ID: 3 }).resultKey).not.toBe(toResult({ type: 'user', ID: 3 }).resultKey)
})

test.each([
  ['LIFT door', ['Service ', 'lift', ' ', 'door', '']],
  ['(lift*', ['Service ', 'lift', ' door']],
  ['.*', ['Service lift door']],
])('marks the words of %s', (query, expected) => {
  // A match at the very end leaves an empty last piece, which keeps the matches at odd positions.
  expect(splitAtMatches('Service lift door', query)).toEqual(expected)
})
