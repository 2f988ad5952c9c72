/*
 * Starts one demo server for all checks here and tests that the seeded entries, hidden and
 * calendar ones aside, carry what the edit form insists on. lacksOf names each gap with the item's
 * title, so a failure shows which sketch to complete.
 */
import { afterAll, expect, it } from 'vitest'
import { pathTo } from '../../reference/tree'
import { startDemoServer } from '../../server'
import { dataTypesOf } from '../../types/dataTypes'
import { categoryForest, dataTypeOf } from '../names'
import { tasksOf } from '../store'
import { isHidden, isToolItem, TASK_KINDS, type DemoTask } from '../task'

const server = await startDemoServer({
  client: () => (_request, _response, next) => next(),
  onProblem: (problem) => console.error(problem),
})
afterAll(() => server.close())
const { demo } = server

/** What the form asks for before it saves an edit, also one that changes nothing. */
function lacksOf(task: DemoTask): string[] {
  const { realRecipients, dispatcher, categoryID, additionalFields, eventID } = task
  const type = pathTo(categoryForest(demo, task), categoryID)
  const { types, fields, values } = dataTypesOf(demo)
  const required =
    types.get(Number(dataTypeOf(demo, task)))?.fieldIDs.filter((ID) => fields.get(ID)?.isRequired === 'Y') ??
    []
  // Splitting at 'customFieldID' gives one part more than there are stored values, so "<=" means
  // fewer values than required fields: one value against two required gives 2 <= 2, a gap, while
  // none against none gives 1 <= 0.
  const missing = {
    recipients: !realRecipients.user.length && !realRecipients.group.length && !dispatcher,
    type: !TASK_KINDS.includes(task.type) && type.length < 2,
    guest: isToolItem(task) && !additionalFields.guestName,
    values: JSON.stringify(values.get(eventID) ?? []).split('customFieldID').length <= required.length,
  }
  return Object.entries(missing).flatMap(([name, isMissing]) => (isMissing ? `${task.title}: ${name}` : []))
}

it('has no entry that cannot be edited as it stands', () => {
  const entries = tasksOf(demo).filter((task) => !isHidden(task) && task.type !== 'CALENDAR')
  // Without this, an empty store would pass the next check.
  expect(new Set(entries.map(({ type }) => type)).size).toBeGreaterThan(5)
  expect(entries.flatMap(lacksOf)).toEqual([])
})
