/*
 * Checks that `keepSame` matches by key and compares by content, and where `isSame` must say no.
 */
import { expect, test } from 'vitest'
import { isSame, keepSame } from './keepSame'

test('only the entries that say something else are new objects', () => {
  // Each call makes a new map and date, so a room can only be kept by comparing contents.
  const room = (ID: number, title: string) => ({ ID, title, labels: new Map([[1, { due: new Date(5) }]]) })
  const held = [room(1, 'Lift'), room(2, 'Door')]
  const kept = keepSame([room(2, 'Door, urgent'), room(1, 'Lift')], held, ({ ID }) => ID)
  expect(kept[1]).toBe(held[0])
  expect(kept[0]?.title).toBe('Door, urgent')
})

// In the third pair both sides read `undefined` under either key; only the `key in b` check tells
// them apart.
test.each([
  [new Map([[1, 'a']]), new Map([[1, 'b']])],
  [new Date(1), new Date(2)],
  [{ a: undefined }, { b: undefined }],
  [[1], { 0: 1, length: 1 }],
  [() => 1, () => 1],
])('%o is not %o', (a, b) => expect(isSame(a, b)).toBe(false))
