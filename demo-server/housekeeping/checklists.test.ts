/*
 * Runs a demo server and checks that an answer is accepted for a checklist reached through a
 * label, whether the label carries it itself or only for stays under routine 11. Each case saves a
 * checklist, saves a label that points to it, puts the label on an entry and then answers the
 * first quest.
 */
import { afterAll, expect, it } from 'vitest'
import { checklistOf } from '../checklists/store'
import { USER, ZUB } from '../hotel/ids'
import { requestAs } from '../requestAs'
import { startDemoServer } from '../server'
import { housekeepingOf } from './state'

const server = await startDemoServer({
  client: () => (_request, _response, next) => next(),
  onProblem: console.error,
})
afterAll(() => server.close())

/**
 * The greedy middle part runs on to the last ID that directly closes an object, so IDs followed by
 * further fields are passed over.
 */
const CREATED = /"checklist":\{.*"ID":(\d+)\}/

it.each([
  ['everywhere', (checklistID: number) => ({ checklistID })],
  [
    'for one kind of stay',
    (checklistID: number) => ({
      activeRoutines: { 11: { stay: { settingCondition: 'stay', checklistID } } },
    }),
  ],
])('takes answers to the checklist that a new label has %s', async (_, withChecklist) => {
  const quest = { quest: 'Wash the blanket', questType: 'quest', response: 'none' }
  const list = { mode: 'alone', quests: [quest] }
  const created = await requestAs(server, USER.manager, 'housekeeping/checklists/save', list)
  const checklistID = Number(CREATED.exec(created)?.[1])
  await requestAs(server, USER.manager, 'housekeeping/labels/save', {
    zubID: ZUB.city,
    name: 'Dog bed',
    color: '#112233',
    defaultCredits: 0,
    ...withChecklist(checklistID),
  })

  const { labels, works } = housekeepingOf(server.demo)
  const labelID = labels.at(-1)?.ID ?? 0
  const work = works.find(({ routine, entries }) => routine.ID === 11 && entries[0]?.condition === 'stay')
  // An answer about a label finds a checklist only if the entry lists that label, so it has to be
  // put there first.
  work?.entries[0]?.labelIDs.push(labelID)
  const answer = await requestAs(server, USER.manager, 'housekeeping/checklists/respond', {
    item: { workGroupID: work?.ID, workID: work?.entries[0]?.ID, labelID },
    checklistID,
    questID: checklistOf(server.demo, checklistID)?.quests[0]?.ID,
    state: 'done',
  })
  expect(answer).toContain('"success":true')
})
