/*
 * Registers the same four checklist routes for each family. Saving is identical for all of them,
 * while answering passes the family on so that the matching host is asked. A save reads the whole
 * checklist from the request, stores it and can then copy earlier answers to the new quests.
 */
import type { Api } from '../api'
import type { Fields } from '../fields'
import { refuse } from '../refusals'
import type { Demo } from '../state'
import { respond, setIncomplete } from './respond'
import { checklistOf, checklistsOf, storeChecklist, type Checklist, type Mode, type NewQuest } from './store'

const MODES: Mode[] = ['alone', 'each', 'cooperative']
const QUEST_TYPES = ['quest', 'checkpoint', 'status', 'measurement', 'headline'] as const
const RESPONSE_KINDS = ['none', 'optional', 'required', 'number', 'select'] as const

function readQuest(fields: Fields): NewQuest {
  // An ID marks the quest as a successor of a stored one; storeChecklist turns it into
  // formerQuestID.
  return {
    ID: fields.has('ID') ? fields.number('ID') : undefined,
    quest: fields.text('quest'),
    questType: fields.oneOf('questType', QUEST_TYPES),
    response: fields.oneOf('response', RESPONSE_KINDS),
    meta: fields.record('meta').raw,
  }
}

function save(demo: Demo, body: Fields, former?: Checklist) {
  const quests = body.records('quests').map(readQuest)
  if (!quests.length && !body.flag('allowEmptyQuests')) refuse('NO_QUESTS')

  // Only an explicit `copyList: false` on the route with an ID replaces the former checklist.
  // Otherwise a new one is stored beside it.
  const checklist = storeChecklist(
    demo,
    {
      title: body.text('title', ''),
      mode: body.oneOf('mode', MODES),
      fixedOrder: body.flag('fixedOrder'),
      flags: body.list('flags').map(String),
      quests,
    },
    body.raw.copyList === false ? former?.ID : undefined,
  )

  if (body.flag('transferResponses')) {
    const { answers } = checklistsOf(demo)
    // Quests have new IDs by now. If quest 4 became 9, its answers are copied with questID 9 and
    // the originals stay; a quest without a predecessor has null here and matches none.
    for (const { ID, formerQuestID } of checklist.quests) {
      const given = answers.filter(({ questID }) => questID === formerQuestID)
      answers.push(...given.map((answer) => ({ ...answer, questID: ID })))
    }
  }
  return { success: true, checklist }
}

export function checklistRoutes(api: Api): void {
  const { demo } = api
  for (const family of ['tm2', 'housekeeping', 'handover'] as const) {
    const base = `${family}/checklists`
    api.post(`${base}/save`, ({ body }) => save(demo, body))
    api.post(`${base}/save/:checklistID`, ({ body, params }) =>
      save(demo, body, checklistOf(demo, params.number('checklistID')) ?? refuse('checklist not found')),
    )
    api.post(`${base}/respond`, (call) => respond(demo, family, call))
    api.post(`${base}/setIncomplete`, (call) => setIncomplete(demo, family, call))
  }
}
