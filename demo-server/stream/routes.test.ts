/*
 * Checks who is told of comments, mentions and reminders, and who counts as a member of a group.
 * One demo server serves the whole run, so what one test writes is still there for the next. The
 * tests pick records straight from the server's state, act through requests as a certain member,
 * and search the answers for telling words.
 */
import { afterAll, expect, it } from 'vitest'
import { membersOfGroup } from '../hotel/hotel'
import { GROUP, USER, ZUB } from '../hotel/ids'
import type { DemoWork } from '../housekeeping/model'
import { housekeepingOf } from '../housekeeping/state'
import { momentsOf } from '../moments/store'
import { requestAs } from '../requestAs'
import { startDemoServer } from '../server'
import { tasksOf } from '../tasks/store'

/**
 * Collects what the server reports, so that a test can also fail on a problem that its answers do
 * not show.
 */
const problems: string[] = []
const server = await startDemoServer({
  // Stands in for the app's pages by passing each request on.
  client: () => (_request, _response, next) => next(),
  onProblem: (problem) => problems.push(problem),
})
afterAll(() => server.close())

const post = (userID: number, path: string, body: object) => requestAs(server, userID, path, body)

it('tells everybody of a comment on a moment, and only those whom it names that it does', async () => {
  const moment = momentsOf(server.demo).list.find(({ createrID }) => createrID === USER.reception)
  // The mention is the link to the member's page within the text, and it names the technician
  // alone.
  const text = `<a href="/user/show/${USER.technician}">@Marek</a> Look here`
  await post(USER.manager, 'moments/comments/create', { subjectID: moment?.ID, text })
  // The attendant is not named, so the comment must appear here without a mention.
  const stream = await post(USER.attendant, 'activities.json', {})
  expect(stream).toContain('Look here')
  expect(stream).not.toContain('mentioned you')
  expect(await post(USER.technician, 'notifications/all', {})).toContain('mentioned you')
  expect(problems).toEqual([])
})

it('tells of an appointment only whoever may have its calendar, and its participants', async () => {
  const dentist = tasksOf(server.demo).find(({ title }) => title === 'Dentist')
  if (!dentist) throw new Error('There is none')
  // Changed directly in the store. The attendant and the supervisor must still see nothing, which
  // shows that being public is not enough, while the technician gets in as a participant.
  dentist.isPublic = true
  dentist.recipients.push({ userID: USER.technician, state: 'pending', since: 0 })
  const { taskID, dayID } = dentist
  await post(USER.manager, 'calendar/comments/create', { taskID, dayID, text: 'Back by five' })
  const readers = [USER.manager, USER.technician, USER.attendant, USER.supervisor]
  const streams = await Promise.all(readers.map((userID) => post(userID, 'activities.json', {})))
  // Promise.all keeps the order of the readers, so each value belongs to the member at the same
  // place.
  expect(streams.map((stream) => stream.includes('Back by five'))).toEqual([true, true, false, false])
  expect(problems).toEqual([])
})

it('lets whoever is mentioned in a room read it', async () => {
  const { works } = housekeepingOf(server.demo)
  // Work that nobody has been given is passed over as well as the attendant's own.
  const isOthers = ({ userID }: DemoWork) => userID && userID !== USER.attendant
  const work = works.find((one) => one.routine.zubID === ZUB.city && isOthers(one))
  const read = () => post(USER.attendant, 'housekeeping/work/details', { workID: work?.ID })
  // Without this first refusal, the later success would not prove that the mention opened the
  // room.
  expect(await read()).toContain('work not found')
  const text = `<a href="/user/show/${USER.attendant}">@Ana</a> Can you help here?`
  await post(USER.manager, 'housekeeping/comments/create', { subjectID: work?.ID, text })
  expect(await read()).toContain('Can you help here?')
  expect(await post(USER.attendant, 'notifications/all', {})).toContain('mentioned you')
})

it('tells only those who are reminded of it', async () => {
  const title = 'Read the new fire safety instructions'
  const task = tasksOf(server.demo).find((one) => one.title === title)
  await post(USER.manager, 'tasks2/remindAll', { taskID: task?.taskID, dayID: task?.dayID })
  expect(await post(USER.technician, 'notifications/all', {})).toContain('reminds you of this')
  expect(await post(USER.attendant, 'activities.json', {})).not.toContain('reminds you')
  expect(problems).toEqual([])
})

it('counts nobody in a group who has left the hotel', () => {
  const members = membersOfGroup(server.demo, GROUP.frontOffice).map(({ ID }) => ID)
  // Makes sure that the list is not simply empty, which would satisfy the next line too.
  expect(members).toContain(USER.reception)
  expect(members).not.toContain(USER.former)
})
