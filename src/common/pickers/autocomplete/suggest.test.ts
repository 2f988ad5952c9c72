import { expect, it } from 'vitest'
import { suggest } from './suggest'

const people = (...names: string[]) => names.map((name) => ({ name }))
const places = (...names: string[]) => names.map((name) => ({ name, shortName: '' }))

it.each([
  [
    'by the place of the text',
    people('Roland', 'Sandra', 'Andy', 'Eve'),
    'AND',
    10,
    ['Andy', 'Sandra', 'Roland'],
    false,
  ],
  ['the first it meets for a short text', people('Jan', 'Ian', 'Dan', 'Ann'), 'an', 2, ['Jan', 'Ian'], true],
  [
    'the best of all for a longer text',
    people('Joann', 'Hanna', 'Janne', 'Ann'),
    'ann',
    2,
    ['Ann', 'Hanna'],
    true,
  ],
  [
    'tree entries by words apart, once each',
    places('Room 12 > Bathroom 1', 'Floor 1 > Room A', 'Room B'),
    'room 1',
    10,
    ['Floor 1 > Room A', 'Room 12 > Bathroom 1'],
    false,
  ],
  ['no member by words apart', people('Anna Maria Berg'), 'anna berg', 10, [], false],
])('suggests %s', (_what, candidates, text, limit, names, moreResults) => {
  const found = suggest(candidates, text, limit)
  expect([found.entries.map(({ name }) => name), found.moreResults]).toEqual([names, moreResults])
})
