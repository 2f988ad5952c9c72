/*
 * Checks `isNestedSetDescendant` against one floor, and how `pathString` shortens and joins names.
 */
import { expect, test } from 'vitest'
import { isNestedSetDescendant, pathString } from './nestedSet'

const floor = { treeID: 1, l: 2, r: 9 }

// A room at 3 to 4 lies within 2 to 9. The same bounds in tree 2 do not count.
test.each([
  ['a room of the floor', { treeID: 1, l: 3, r: 4 }, false, true],
  ['the floor itself', floor, false, false],
  ['the floor itself, when that counts', floor, true, true],
  ['the building around it', { treeID: 1, l: 1, r: 20 }, true, false],
  ['nested bounds in another tree', { treeID: 2, l: 3, r: 4 }, true, false],
  ['no node', null, true, false],
])('inside the floor: %s', (_name, node, includeSelf, expected) => {
  expect(isNestedSetDescendant(node, floor, includeSelf)).toBe(expected)
})

test('a path shows its last names', () => {
  const path = [{ name: 'A' }, { name: 'B' }, { name: 'C' }]
  expect(pathString(path)).toBe('B > C')
  // A depth beyond the length of the path gives all of it.
  expect(pathString(path, 5, '/')).toBe('A/B/C')
  expect(pathString([undefined, { name: 'A' }])).toBe('A')
  expect(pathString([])).toBe('')
})
