/*
 * Starts one demo server and checks, through requests made as different members, when an entry
 * shows up in somebody's notifications and when it leaves them. The tests share that server, so
 * what one of them changes is still there for the next. Most notices are put in directly with
 * `notify`, after which a request does what a phone would do, and the bell is searched for the
 * item's title.
 */
import { afterAll, afterEach, expect, it, vi } from 'vitest'
import { DAY, HOUR, now } from '../clock'
import { USER, ZUB } from '../hotel/ids'
import { housekeepingOf } from '../housekeeping/state'
import { toDemoItem as workToItem } from '../housekeeping/toWire'
import { itemsFor } from '../items/registry'
import { requestAs } from '../requestAs'
import { startDemoServer } from '../server'
import { announce, toDemoItem } from '../tasks/announce'
import { addTask, tasksOf } from '../tasks/store'
import { notify } from './notify'

const problems: string[] = []
const server = await startDemoServer({
  // Hands each request on, so the tests need no client to be built or served.
  client: () => (_request, _response, next) => next(),
  onProblem: (problem) => problems.push(problem),
})
const { demo } = server
afterAll(() => server.close())
// A problem that the server reports fails the test even if its own expectations hold. The real
// clock comes back first, because a failing expectation would end this hook and leave the next
// test with a faked date.
afterEach(() => {
  vi.useRealTimers()
  expect(problems).toEqual([])
})

/**
 * The high count keeps an entry from being missed just because others push it off the first page.
 */
const bellOf = (userID: number) => requestAs(server, userID, 'notification/first-page?count=99')

function repairOrder() {
  const task = tasksOf(demo).find(({ title }) => title === 'Key card reader does not respond')
  if (!task) throw new Error('The repair order is missing')
  const { taskID, dayID } = task
  const body = { taskID, dayID, userID: USER.technician, action: 'accept' }
  return { item: toDemoItem(demo, task), path: 'tasks2/doAction', body }
}

function maintenance() {
  // The work must still be without a member, since the test has the technician claim it.
  const work = housekeepingOf(demo).works.find(({ routine, userID }) => routine.variant === 'ppm' && !userID)
  if (!work) throw new Error('All maintenance is assigned')
  return { item: workToItem(demo, work), path: `housekeeping/workGroups/${work.ID}/accept`, body: {} }
}

function seeded(type: string, path: string, bodyOf: (ID: number) => object) {
  const item = itemsFor(demo, USER.technician).find(({ itemType }) => itemType === type)
  if (!item) throw new Error(`There is no ${type}`)
  // Puts the ID into a path that has a place for it: 'news/archive/ID' becomes 'news/archive/7'
  // for item 7. The path for reactions has none and stays as it is, with the ID in the body.
  return { item, path: path.replace('ID', String(item.itemID)), body: bodyOf(item.itemID) }
}

it.each([
  ['accepts a repair order', repairOrder],
  ['claims maintenance', maintenance],
  ['archives news', () => seeded('news', 'news/archive/ID', (ID) => ({ newsList: [ID] }))],
  [
    'likes a moment',
    () => seeded('moment', 'moments/reactions/react', (subjectID) => ({ subjectID, reactionTypeID: 1 })),
  ],
])('has nothing more to tell of an entry to whoever %s in a list', async (_, entryOf) => {
  const { item, path, body } = entryOf()
  const happening = { actorID: USER.manager, actionType: 'edit', text: 'edited this' }
  // The dispatcher gets the same notice but does nothing, which shows that the request clears the
  // entry for the technician alone. The manager acts, as `notify` leaves out whoever did it.
  notify(demo, [USER.technician, USER.dispatcher], item, happening)
  expect(await bellOf(USER.technician)).toContain(item.title)
  expect(await requestAs(server, USER.technician, path, body)).toContain('"success":true')
  expect(await bellOf(USER.technician)).not.toContain(item.title)
  expect(await bellOf(USER.dispatcher)).toContain(item.title)
})

it('knows a to-do again that has got a day', async () => {
  const task = addTask(demo, { zubID: ZUB.city, type: 'TODO', title: 'Buy salt', createrID: USER.manager })
  const happening = { actorID: USER.manager, actionType: 'edit', text: 'edited this' }
  notify(demo, [USER.attendant], toDemoItem(demo, task), happening)
  const list = { listType: 'watchList', taskID: task.taskID, dayID: 0 }
  await requestAs(server, USER.attendant, 'watchList/add/tm2', list)
  // Gives the to-do its day directly in the store, after the attendant has put it on their list
  // under day 0.
  Object.assign(task, { dayID: 20_000, deadline: 20_000 * DAY })

  expect(await requestAs(server, USER.attendant, 'watchList/get')).toContain('Buy salt')
  // With the attendant as the actor, `notify` marks their own notices of the item as read. That
  // reaches the earlier notice only if the item counts as the same with and without a day.
  notify(demo, [USER.manager], toDemoItem(demo, task), { ...happening, actorID: USER.attendant })
  expect(await bellOf(USER.attendant)).not.toContain('Buy salt')
})

it('tells of what was planned once it is out, and no more of news that have ended', async () => {
  const post = { zubID: ZUB.city, text: '', public: 2, deactivate: 'time', deactivateTime: 1 }
  const plan = { publishTime: 'datetime', publishDate: `@${now() + HOUR}` }
  await requestAs(server, USER.manager, 'news/create', { ...post, ...plan, title: 'Soup week' })
  const task = addTask(demo, {
    zubID: ZUB.city,
    type: 'TASK',
    title: 'Cook soup',
    createrID: USER.manager,
    createTime: now() + HOUR,
    observers: { user: [USER.attendant], group: [], all: false },
  })
  // The task's `createTime` is an hour ahead, so the announcement has to wait, as has that of the
  // news.
  announce(demo, task, { actorID: USER.manager, actionType: 'create', text: 'created this' })
  expect(await bellOf(USER.attendant)).not.toMatch(/Soup week|Cook soup/)

  const start = Date.now()
  // Only `Date` is faked, so the timers that the server and the requests may rely on keep running.
  // `HOUR` counts seconds and `Date` milliseconds, hence the factor.
  vi.useFakeTimers({ toFake: ['Date'], now: start + 2 * HOUR * 1000 })
  // Two hours on, both are out. No timer tells of them: this very request does, in either order.
  expect(await bellOf(USER.attendant)).toMatch(/Cook soup.*Soup week|Soup week.*Cook soup/)
  // At 26 hours the news have ended while the task goes on, so one entry must leave the bell and
  // the other stay.
  vi.setSystemTime(start + (DAY + 2 * HOUR) * 1000)
  const bell = await bellOf(USER.attendant)
  expect(bell).toContain('Cook soup')
  expect(bell).not.toContain('Soup week')
  expect(await requestAs(server, USER.attendant, 'news.json', { filter: '/mine' })).not.toContain('Soup week')
})
