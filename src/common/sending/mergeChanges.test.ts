/*
 * Checks the three-way merge by a table of cases: each names what it shows, then gives the
 * member's value, the common starting point, the others' value and the expected result.
 */
import { expect, it } from 'vitest'
import { mergeChanges } from './mergeChanges'

/**
 * `homezubID` marks it as a person, who is compared by ID alone.
 */
const person = (ID: number) => ({ ID, homezubID: 1 })
/**
 * Having a `value`, it is matched by its `name`, so two fields of a list merge separately.
 */
const field = (name: string, value: unknown) => ({ name, value })

// Parts of `now` come first, then those only in `mine`: [1, 2] and [1, 3] from [1] give [1, 3, 2].
// Flags, and records without `value` or `text`, have no key, so their list stands or falls as a
// whole.
it.each<[string, mine: unknown, before: unknown, now: unknown, merged: unknown]>([
  ['a word that only a colleague has changed', 'a', 'a', 'b', 'b'],
  ['a word that both have changed', 'b', 'a', 'c', 'b'],
  ['a line below, from each', '<p>a</p><p>b</p>', '<p>a</p>', '<p>a</p><p>c</p>', '<p>a</p><p>c</p><p>b</p>'],
  ['two points of a list', '<li>A</li><li>b</li>', '<li>a</li><li>b</li>', '<li>a</li>', '<li>A</li>'],
  [
    'a paragraph that both have changed',
    '<p>a</p><p>B</p>',
    '<p>a</p><p>b</p>',
    '<p>c</p>',
    '<p>a</p><p>B</p>',
  ],
  ['the same line, from both', '<p>a</p><p>b</p>', '<p>a</p>', '<p>a</p><p>b</p>', '<p>a</p><p>b</p>'],
  ['additions', [1, 2], [1], [1, 3], [1, 3, 2]],
  ['removals', [1], [1, 2, 3], [1, 2], [1]],
  ['people', [person(1), person(2)], [person(1)], [person(3)], [person(3), person(2)]],
  [
    'an answer that both have reworded',
    [{ ID: 1, text: 'b' }],
    [{ ID: 1, text: 'a' }],
    [{ ID: 1, text: 'c' }],
    [{ ID: 1, text: 'b' }],
  ],
  ['tags', [{ text: 'a' }], [], [{ text: 'b' }], [{ text: 'b' }, { text: 'a' }]],
  [
    'fields',
    [field('a', 1), field('b', 0)],
    [field('a', 0), field('b', 0)],
    [field('a', 0), field('b', 2)],
    [field('a', 1), field('b', 2)],
  ],
  [
    'a switch that was turned on by each',
    { a: true, b: false },
    { a: false, b: false },
    { a: false, b: true },
    { a: true, b: true },
  ],
  ['weekdays, which are one choice', [true, false], [false, false], [false, true], [true, false]],
  [
    'a place, which is one choice',
    [{ ID: 1, name: 'Bar' }],
    [],
    [{ ID: 2, name: 'Spa' }],
    [{ ID: 1, name: 'Bar' }],
  ],
])('keeps what both have done: %s', (_, mine, before, now, merged) => {
  expect(mergeChanges(mine, before, now)).toEqual(merged)
})
