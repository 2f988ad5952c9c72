import { afterAll, expect, it } from 'vitest'
import { membersOfGroup } from '../hotel/hotel'
import { GROUP, USER } from '../hotel/ids'
import { momentsOf } from '../moments/store'
import { startDemoServer } from '../server'
import { openSession } from '../session/sessions'

const problems: string[] = []
const server = await startDemoServer({
  client: () => (_request, _response, next) => next(),
  onProblem: (problem) => problems.push(problem),
})
afterAll(() => server.close())

async function post(userID: number, path: string, body: object): Promise<string> {
  const { ID, xsrfToken } = openSession(server.demo, userID)
  const headers = {
    'Content-Type': 'application/json',
    'X-Quivora-App': '1',
    'X-Si': ID,
    'X-XSRF-TOKEN': xsrfToken,
  }
  return (await fetch(server.url + path, { method: 'POST', headers, body: JSON.stringify(body) })).text()
}

it('tells everybody of a comment on a moment, and only those whom it names that it does', async () => {
  const moment = momentsOf(server.demo).list.find(({ createrID }) => createrID === USER.reception)
  const text = `<a href="/user/show/${USER.technician}">@Marek</a> Look here`
  await post(USER.manager, 'moments/comments/create', { subjectID: moment?.ID, text })
  const stream = await post(USER.attendant, 'activities.json', {})
  expect(stream).toContain('Look here')
  expect(stream).not.toContain('mentioned you')
  expect(await post(USER.technician, 'notifications/all', {})).toContain('mentioned you')
  expect(problems).toEqual([])
})

it('counts nobody in a group who has left the hotel', () => {
  const members = membersOfGroup(server.demo, GROUP.frontOffice).map(({ ID }) => ID)
  expect(members).toContain(USER.reception)
  expect(members).not.toContain(USER.former)
})
