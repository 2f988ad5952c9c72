/*
 * Checks sorting by several fields with values missing, and sorting by key.
 */
import { expect, test } from 'vitest'
import { orderObjectBy, orderObjectByKey } from './orderObjectBy'

const repairs = [
  { name: 'lamp', priority: 1, places: [{ name: 'Room 10' }] },
  { name: 'Door', places: [] },
  { name: 'Tap', priority: 3, places: [{ name: 'room 2' }] },
  { name: 'Écran', priority: 1, places: [{ name: 'Bar' }] },
]

// For `-priority|name`, 3 comes first, the two 1s are settled by name, and Door, without a
// priority, goes last because descending turns the missing value round too.
test.each([
  ['', ['lamp', 'Door', 'Tap', 'Écran']],
  ['-priority|name', ['Tap', 'Écran', 'lamp', 'Door']],
  ['places.0.name', ['Door', 'Écran', 'Tap', 'lamp']],
])('orders by "%s" and leaves the input alone', (fields, expected) => {
  expect(orderObjectBy(repairs, fields).map(({ name }) => name)).toEqual(expected)
  expect(repairs[0]?.name).toBe('lamp')
})

test('keys are compared as text', () => {
  // As text "10" comes before "2", since "1" is less than "2".
  expect(orderObjectByKey({ 2: 'two', 10: 'ten', a: 'letter' })).toEqual(['ten', 'two', 'letter'])
  expect(orderObjectByKey({ 2: 'two', 10: 'ten' }, true)).toEqual(['two', 'ten'])
})
