/*
 * Checks which candidates `suggest` finds and in which order.
 */
import { expect, it } from 'vitest'
import { suggest } from './suggest'

const people = (...names: string[]) => names.map((name) => ({ name }))
const places = (...names: string[]) => names.map((name) => ({ name, shortName: '' }))

// In the first case "and" starts at 0 in Andy, 1 in Sandra and 3 in Roland. In the second, words
// found apart have place -1, which sorts before 0.
it.each([
  [
    'by the place of the text',
    people('Roland', 'Sandra', 'Andy', 'Eve'),
    'AND',
    ['Andy', 'Sandra', 'Roland'],
  ],
  [
    'tree entries by words apart, once each',
    places('Room 12 > Bathroom 1', 'Floor 1 > Room A', 'Room B'),
    'room 1',
    ['Floor 1 > Room A', 'Room 12 > Bathroom 1'],
  ],
  ['no member by words apart', people('Anna Maria Berg'), 'anna berg', []],
])('suggests %s', (_what, candidates, text, names) => {
  expect(suggest(candidates, text).map(({ name }) => name)).toEqual(names)
})
