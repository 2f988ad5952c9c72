/*
 * Checks which texts `fieldWalk` finds for each kind of record, in which order, and where a slot
 * writes. The order matters because translations are matched to the slots by position.
 */
import { expect, test } from 'vitest'
import { fieldWalk } from './fieldWalk'

const poll = { title: 'When?', text: null, answers: [{ text: 'Mon' }, { text: 'Tue' }] }

// An empty title or text of the record itself is left out, but a poll or an article's version
// keeps its place with an empty string, even for `null`. A comment's poll is ignored, and so is an
// article's own title.
test.each([
  [
    'news',
    { title: '', text: 'Body', tagList: [{ text: 'Spa' }], poll },
    ['Body', 'Spa', 'When?', '', 'Mon', 'Tue'],
  ],
  ['comment', { text: 'Body', poll }, ['Body']],
  ['article', { title: 'Unused', showVersion: { title: 'Fire', text: '' } }, ['Fire', '']],
  ['moment', { text: 'Raw', displayText: 'Shown' }, ['Raw', 'Shown']],
  [
    'amAsset',
    { name: 'Pump', model: '', make: 'Acme', displayStatus: { 1: 'Active' }, assetType: [{ name: 'Pool' }] },
    ['Pump', 'Acme', 'Active', 'Pool'],
  ],
  [
    'taskDbObject',
    {
      title: 'Tap',
      catName: 'Water',
      locName: '204',
      location: [{ name: 'Floor' }],
      category: [{ name: 'Bath' }],
    },
    ['Tap', 'Water', '204', 'Floor', 'Bath'],
  ],
])('the texts of a %s', (itemType, record, expected) => {
  expect(fieldWalk(record, itemType).map(({ text }) => text)).toEqual(expected)
})

test('quests are read from the item and written to the checklist on screen', () => {
  const item = { checklist: { item: { quests: [{ quest: 'Towels' }] } } }
  const checklistData = { quests: [{ quest: 'Towels' }] }
  // The item has no titles, so the first slot is the quest. Its text comes from the item, but it
  // writes to the entry with the same index in `checklistData`.
  fieldWalk(item, 'taskDbObject', { checklistData })[0]?.write('Handtücher')
  expect([item.checklist.item.quests, checklistData.quests]).toEqual([
    [{ quest: 'Towels' }],
    [{ quest: 'Handtücher' }],
  ])
})

test('a work group adds its descriptions and both checklists', () => {
  // The record is empty, so all the texts come from the extras. The empty follow-up description is
  // dropped.
  const slots = fieldWalk({}, 'qvWorkGroup', {
    work: { workDescription: 'Clean', workDescriptionFollowup: '' },
    checklistData: { quests: [{ quest: 'Bed' }] },
    checklistFollowup: { quests: [{ quest: 'Dust' }] },
  })
  expect(slots.map(({ text }) => text)).toEqual(['Clean', 'Bed', 'Dust'])
})
