/*
 * These tests cover the pure helpers behind the category dialog and the ideas export. Drafts are
 * compared with their stored names to give a save request, names that an unanswered save has
 * already stored are merged back in, and a list's filters are joined with the dialog's period.
 */
import { expect, it } from 'vitest'
import { changesOf, hasSameName, toDrafts, withArrived } from './categories/categoryChanges'
import { exportRequest } from './export/ideasExport'

it('saves only what has changed, and never deletes a category that holds ideas', () => {
  const stored = ['Guests', 'Team', 'Green', 'Savings'].map((name, index) => ({ ID: index + 1, name }))
  // The third argument gives the idea counts by category ID, as strings or numbers: Guests holds 3
  // ideas, Team none.
  const [guests, team, green, savings] = toDrafts(1, stored, { 1: '3', 2: 0 })
  if (!guests || !team || !green || !savings) throw new Error('A category is missing')
  const added = { key: -1, zubID: 2, storedName: '', ideaCount: 0 }
  // An emptied name deletes Team but leaves Guests alone, because of its 3 ideas. A new draft with
  // a blank name is dropped.
  const drafts = [
    { ...guests, name: '' },
    { ...team, name: ' ' },
    { ...green, name: 'Nature' },
    { ...added, name: 'Beach' },
    { ...added, name: ' ' },
  ]
  expect(changesOf(drafts, [savings])).toEqual({
    editedCategories: [{ ID: 3, newName: 'Nature' }],
    deletedCategories: [
      { ID: 4, name: 'Savings' },
      { ID: 2, name: 'Team' },
    ],
    newCategories: [{ zubID: 2, name: 'Beach' }],
  })
})

it('changes what has arrived without an answer: a new category is not added again, and an old name is taken back', () => {
  const sent = { key: -1, zubID: 1, name: 'Beach', storedName: '', ideaCount: 0 }
  const drafts = [
    { ...sent, name: 'Pool' },
    { ...sent, key: -2, name: 'Garden' },
  ]
  const renamed = { ...sent, key: 5, ID: 5, name: 'Garten', storedName: 'Spa' }
  // The draft with key -1 was sent as "Beach" and is found as ID 9, so its present name "Pool"
  // becomes an edit. Key -2 was never sent and stays new.
  const known = withArrived([...drafts, { ...renamed, name: 'Spa' }], [sent, renamed], () => [
    { ID: 9, name: 'Beach' },
    { ID: 5, name: 'Garten' },
  ])
  expect(changesOf(known, [])).toEqual({
    editedCategories: [
      { ID: 9, newName: 'Pool' },
      { ID: 5, newName: 'Spa' },
    ],
    deletedCategories: [],
    newCategories: [{ zubID: 1, name: 'Garden' }],
  })
})

it('tells of names that one zub has twice', () => {
  const named = (zubID: number, name: string) => ({ zubID, name })
  expect(
    hasSameName([named(1, 'Team'), named(2, 'Team'), named(1, 'team'), named(1, ''), named(1, '')]),
  ).toBe(false)
  expect(hasSameName([named(1, 'Team'), named(1, 'Team')])).toBe(true)
})

it('exports what the list shows, but in the period of the dialog, with the columns in their order', () => {
  const filters = { filter: '/all', state: 'green', periodStart: '01.02.2026', periodEnd: '03.02.2026' }
  // Months count from 0, so this is 4 March in local time, given in seconds.
  const periodStart = new Date(2026, 2, 4).getTime() / 1000
  expect(exportRequest(filters, { periodStart, periodEnd: null }, ['tags', 'title'])).toEqual({
    reportFields: ['title', 'tags'],
    filters: { filter: '/all', state: 'green', periodStart: '04.03.2026' },
  })
})
