/*
 * Runs the editing operations on an api built by `makeApi` and checks what they leave in its
 * state, or what they send. Where a test saves or loads, `fakeServer` is set up first: its handler
 * supplies the reply, and the list it returns collects the requests. `clone` is tested directly on
 * wire data, without an api.
 */
import { expect, test } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { makeApi, questOf } from '../testing'
import type { WireQuest } from '../wire'
import { clone } from './clone'

// Markup without text counts as empty, while a measurement or a checkpoint needs no text. A select
// option that occurs twice yields its error twice.
test.each<[WireQuest, string[]]>([
  [{ quest: '<P class="a"><br /></p>' }, ['NO_QUESTS']],
  [{ questType: 'measurement' }, []],
  [{ questType: 'checkpoint', meta: { location: 5 } }, []],
  [
    { quest: 'x', response: 'select', meta: { selectOptions: ['A', 'B', 'A'] } },
    ['DOUBLE_SELECT_ENTRY', 'DOUBLE_SELECT_ENTRY'],
  ],
  [{ quest: 'x', response: 'number', meta: { numberMin: 'few' } }, ['MIN_MAX_ERR']],
])('a checklist of %j has the errors %j', (quest, errors) => {
  const api = makeApi([quest], { title: 'Round' })
  api.validateChecklist()
  expect(api.checklistErrors).toEqual(errors)
})

test('a quest added behind a checkpoint ends its section, with the buttons that the others use', () => {
  const api = makeApi([
    { questType: 'checkpoint' },
    { questType: 'status', meta: { statusOption: 'o/n/a' } },
    { questType: 'checkpoint' },
  ])
  // Behind the first checkpoint stand one status quest and the next checkpoint, so the offset is 1
  // and the new index 0 + 1 + 1 = 2. The last status quest supplies 'o/n/a' in place of the
  // default 'y/n'.
  const added = api.insertQuestAfterCheckpoint(questOf(api, 1), 'status')
  expect([api.checklist.quests.indexOf(added), added.meta.statusOption]).toEqual([2, 'o/n/a'])
})

test('saving sends only stored fields and takes over the new IDs', async () => {
  const seen = fakeServer(() => ({
    checklist: { ID: '10', quests: [{ ID: '21', checklistID: '10', formerQuestID: '1' }] },
  }))
  const api = makeApi([{ quest: 'Pressure', response: 'number', meta: { numberMin: '1,5' } }], {
    subject: { title: 'Boiler' },
  })
  api.validateChecklist()
  await api.submit({ keepList: true, allowEmptyQuests: true })

  expect(seen[0]?.path).toBe('tm2/checklists/save/9')
  expect(seen[0]?.body).toEqual({
    taskID: 1,
    dayID: 0,
    title: 'Boiler',
    ID: 9,
    mode: 'alone',
    transferResponses: true,
    copyList: false,
    allowEmptyQuests: true,
    quests: [
      { ID: 1, quest: 'Pressure', questType: 'quest', response: 'number', meta: { numberMin: '1.5' } },
    ],
  })
  // The reply's `formerQuestID` '1' is read as a number and matched to quest 1, which thereby
  // becomes 21.
  expect(api.checklist).toMatchObject({ ID: 10, quests: [{ ID: 21, formerQuestID: 1 }] })
})

// Quest 2 is blank too, but its ID keeps it in the save. The added row has neither ID nor text, so
// only a draft sends it.
test.each([
  [{}, [{ quest: 'Lights off' }, { ID: 2 }]],
  [{ isDraft: true }, [{ quest: 'Lights off' }, { ID: 2 }, { quest: '' }]],
])('new rows that nobody has filled are not saved, except in a draft (%j)', async (options, quests) => {
  const seen = fakeServer(() => ({ checklist: { ID: 10, quests: [] } }))
  const api = makeApi([{ quest: 'Lights off' }, { quest: '<p><br></p>' }])
  api.addQuest()
  await api.submit(options)
  // Arrays must match in length here, so a surplus row would fail the first case.
  expect(seen).toMatchObject([{ body: { quests } }])
})

test('a clean copy has no IDs or bindings, and leaves its source alone', () => {
  const meta = { nfcRequired: true, nfcID: 'a', smartTagID: 'b', location: 5 }
  const copy = clone({ ID: 3, quests: [{ ID: 4, meta }] }, { cleanCopy: true })
  expect([copy.ID, copy.quests[0]?.ID]).toEqual([undefined, undefined])
  expect(copy.quests[0]?.meta).toEqual({ nfcRequired: true, locationOption: 'none' })
  expect(meta.nfcID).toBe('a')
})

test('stored options become picker values once, and stay as they are where their tree is missing', async () => {
  const bar = { ID: 5, name: 'Bar', level: 2 }
  // Only the location tree loads; any other request fails, which is why `type` stays 77.
  fakeServer(({ path }) =>
    path.startsWith('roomLocation')
      ? { success: true, locations: { 1: { ID: 1, name: 'Hotel', level: 1, children: [bar] } } }
      : new Response('', { status: 500 }),
  )
  const api = makeApi([{ meta: { location: '5', locExtra: 'Counter', createRepair: '1', type: 77 } }])
  await api.extendChecklistInfos({ locationID: 5 })
  // The second run must neither convert the picker values again nor lose the default location,
  // although it names none.
  await api.extendChecklistInfos({})

  expect(questOf(api, 1).meta).toMatchObject({
    createEntry: 'repair',
    type: 77,
    location: [
      { ID: 5, name: 'Bar' },
      { type: 'tag', name: 'Counter' },
    ],
  })
  expect(api.defaultLocation?.ID).toBe(5)
})
