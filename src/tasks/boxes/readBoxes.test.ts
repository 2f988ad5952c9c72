/*
 * Checks which buttons readBoxes leaves to a member, and how parseTreeJson puts a stored tree
 * value into words.
 */
import { expect, it } from 'vitest'
import { toTask } from '../item/toTask'
import { parseTreeJson, readBoxes } from './readBoxes'

it("binds buttons to the member's own action first, and gives new items the location", () => {
  const additionalFields = [{ name: 'link', type: 'post' }]
  const item = toTask({
    locationID: 204,
    actions: {
      elements: {
        7: [{ action: 'do', text: 'Mine' }],
        global: [
          { action: 'do', text: 'All' },
          { action: 'link', additionalFields },
        ],
      },
    },
    boxes: [
      {
        buttons: [
          { action: 'do' },
          { action: 'gone' },
          { text: 'Add', options: [{ action: 'link' }, { action: { action: 'own', additionalFields } }] },
        ],
      },
      { buttons: [{ action: 'gone' }], values: [{ type: 'number', value: null }] },
    ],
  })
  // Both choices of "Add" get location 204, the one named by a string and the one written out as
  // an object. The unknown "gone" yields no button, and the second box, left with only a null
  // value, drops out.
  const located = { actionObj: { additionalFields: [{ meta: { locationID: 204 } }] } }
  expect(readBoxes(item, 7)).toMatchObject([
    {
      buttons: [
        { text: 'Mine', choices: [{ actionObj: { userID: 7 } }] },
        { text: 'Add', choices: [located, located] },
      ],
    },
  ])
})

// The string "4" reaches the lookup as a number. ID 5 has no path, so only the free text remains,
// and null is no record.
it.each([
  ['{"key":"k","ID":"4","freetext":"loud"}', 'Noise > Bar loud'],
  ['[{"key":"k","ID":5},{"freetext":"loud"}]', 'loud'],
  ['not json', ''],
  ['null', ''],
])('reads the tree value %s as "%s"', (json, text) => {
  expect(parseTreeJson(json, (_key, ID) => (ID === 4 ? 'Noise > Bar' : undefined))).toBe(text)
})
