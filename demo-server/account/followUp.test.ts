/*
 * Sends requests as two different members to one running server, whose state both tests share, and
 * looks for JSON fragments in the raw answers.
 */
import { afterAll, expect, it } from 'vitest'
import { DAY, now } from '../clock'
import { memberOf } from '../hotel/hotel'
import { USER, ZUB } from '../hotel/ids'
import { requestAs } from '../requestAs'
import { startDemoServer } from '../server'

const server = await startDemoServer({
  client: () => (_request, _response, next) => next(),
  onProblem: console.error,
})
afterAll(() => server.close())

it('lets members put off the privacy agreement, but not for ever', async () => {
  const settings = () => requestAs(server, USER.privacy, 'user/importantSettings.json')
  const home = () => requestAs(server, USER.privacy, 'notification/first-page?count=1')
  expect(await settings()).toContain('"allowSkip":true')
  expect(await home()).toContain('"success":true')
  // The deadline moves to a day ago directly in the server's state, since the test holds the same
  // demo object. The same two requests must then give the opposite answers.
  memberOf(server.demo, USER.privacy).skipEnd = now() - DAY
  expect(await settings()).toContain('"allowSkip":false')
  expect(await home()).toContain('"reason":"reconfirmPrivacy"')
})

it('keeps the time that the first settings give the daily summary', async () => {
  const agreed = { [ZUB.city]: true }
  const person = { gender: 'female', chosenGender: 'female', email1: 'lina@hotel.example' }
  const settings = { ...person, agb: agreed, acceptpa: agreed, sendEMailNotification: true }
  await requestAs(server, USER.newcomer, 'user/setImportantSettings', {
    ...settings,
    notificationTime: '09:30',
  })
  // The time is stored as a number and turned back into text, so this checks both ways; a lost
  // time would read 8:00.
  const kept = await requestAs(server, USER.newcomer, 'user/importantSettings.json')
  expect(kept).toContain('"notificationSummarize":"09:30"')
})
