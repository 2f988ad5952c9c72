/*
 * Checks which stream the home screen opens on, and what is saved when a new default is chosen.
 * The table combines the default of the zub, the member's own saved values and whether the zub has
 * the stream product.
 */
import { expect, test } from 'vitest'
import { defaultStreamOf, defaultStreamSettings } from './streams'

const record = (ID: number, settings: unknown, title = '') => ({
  ID,
  userID: 1,
  zubID: null,
  module: 'home',
  isDefault: true,
  title,
  settings,
})

// In the fourth row the member's Moments overrules the zub's Notifications, and then opens as
// Activitystream. In the fifth the later choice holds over the earlier one. In the last the
// missing product overrules the member.
test.each([
  ['Moments', [], true, 'Activitystream'],
  ['Notifications', [], true, 'Notifications'],
  ['Activitystream', ['Notifications'], true, 'Notifications'],
  ['Notifications', ['Moments'], true, 'Activitystream'],
  [undefined, ['Activitystream', 'Notifications', ''], true, 'Notifications'],
  ['Activitystream', ['Activitystream'], false, 'Notifications'],
])('zub %s, member %j, stream product %s: opens on %s', (defaultStreamType, own, hasStream, expected) => {
  const zub = { defaultStreamType, products: hasStream ? ['activityStream'] : [] }
  const saved = own.map((defaultStream, ID) => record(ID, { defaultStream }))
  expect(defaultStreamOf(zub, saved)).toBe(expected)
})

test('a new default goes into every untitled record, or else into a new one', () => {
  // Record 5 has a title and is left alone, while record 4 keeps its `columns` beside the new
  // default.
  const saved = [record(4, { columns: 2 }), record(5, {}, 'Mine')]
  expect(defaultStreamSettings('Notifications', saved)).toMatchObject([
    { settingID: 4, settings: { columns: 2, defaultStream: 'Notifications' } },
  ])
  expect(defaultStreamSettings('Notifications', [])).toMatchObject([
    { settingID: undefined, settings: { defaultStream: 'Notifications' }, default: true },
  ])
})
