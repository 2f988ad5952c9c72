/*
 * Posts through the real `ajax` to a fake server, so that a refused request passes the
 * interceptor, triggers a detail read and is sent again if the item turns up on another day. The
 * interceptor and the noted occurrences are state that the tests share: day 10 stands for event 90
 * throughout.
 */
import { expect, test } from 'vitest'
import { ajax } from '@/core/http/ajax'
import { fakeServer } from '@/core/http/fakeServer'
import { transport } from '@/core/http/transport'
import { followMoved } from './followMoved'
import { noteOccurrence } from './occurrences'

transport.intercept(followMoved)
noteOccurrence({ taskID: 5, dayID: 10, eventID: 90 })

const weekly = { type: 'weekly' }

// Day 0 is a valid find, so an item without a deadline is sent again with 0. Day 9 was never
// noted, which leaves no event ID to look for, and the refusal stands.
test.each<[string, now: object | undefined, body: object, sent: object | undefined]>([
  ['an item that has moved', { dayID: 12 }, { action: 'do', dayID: 10 }, { action: 'do', dayID: 12 }],
  ['one without a deadline by now', { dayID: 0 }, { dayID: 10 }, { dayID: 0 }],
  ['an occurrence that has moved', { dayID: 12, eventID: 90, repeat: weekly }, { dayID: 10 }, { dayID: 12 }],
  ['an occurrence that has gone', { dayID: 17, eventID: 91, repeat: weekly }, { dayID: 10 }, undefined],
  ['an occurrence that nobody has seen', { dayID: 17, eventID: 91, repeat: weekly }, { dayID: 9 }, undefined],
  ['an item on its day, which refuses', { dayID: 10 }, { dayID: 10 }, undefined],
  ['an item that has gone', undefined, { dayID: 10 }, undefined],
])('%s', async (_, now, body, sent) => {
  const gone = () => Response.json({ errors: 'NO_EVENT_FOUND' }, { status: 404 })
  const requests = fakeServer(({ path, body: asked }) => {
    if (path === 'tasks2/detail') return now ? { success: true, event: { taskID: 5, ...now } } : gone()
    return asked && JSON.stringify(asked) === JSON.stringify({ taskID: 5, ...sent }) ? 'done' : gone()
  })
  const answer = await ajax('tasks2/doAction')
    .post({ taskID: 5, ...body })
    .catch(() => undefined)
  expect(answer).toBe(sent && 'done')
  expect(requests.filter(({ path }) => path === 'tasks2/doAction')).toHaveLength(sent ? 2 : 1)
})

test('a save names its item in a part of its own', async () => {
  const edit = (dayID: number) => ({ editOptions: { taskID: 5, dayID }, basicData: { head: 'Lamp' } })
  const requests = fakeServer(({ path, body }) => {
    // The texts must become numbers, or the repeated save would carry "12" and differ from
    // `edit(12)` as JSON.
    if (path === 'tasks2/detail') return { success: true, event: { taskID: '5', dayID: '12' } }
    const isFound = JSON.stringify(body) === JSON.stringify(edit(12))
    return isFound ? 'saved' : Response.json({ success: false }, { status: 404 })
  })
  expect(await ajax('tasks2/edit').post(edit(10))).toBe('saved')
  expect(requests).toHaveLength(3)
})

test.each(['tasks2', 'calendar2'])(
  'a later occurrence of a series in %s is found on its new day',
  async (area) => {
    // What the phone has seen is not read again.
    noteOccurrence({ taskID: 5, dayID: 17, eventID: 91 })
    // Event 90 is now on day 19, after event 91 on day 17, so its ID finds it and its place in the
    // series does not.
    const series = [89, 91, 90, 92].map((eventID, week) => ({
      taskID: 5,
      dayID: [3, 17, 19, 24][week],
      eventID,
    }))
    const asked: unknown[] = []
    fakeServer(({ path, body }) => {
      const { dayID } = body as { dayID?: number }
      asked.push(dayID)
      if (path === 'calendar2.json') return { events: series }
      // A read for day 0 yields day 3, whose event 89 is not the one wanted.
      const event = series.find((one) => one.dayID === (dayID || 3))
      if (!event) return Response.json({ errors: 'NO_EVENT_FOUND' }, { status: 404 })
      if (path === `${area}/doAction`) return 'done'
      const repeats = area === 'tasks2' && [17, 19, 24].map((other) => ({ dayID: other }))
      return { success: true, event: { ...event, repeat: weekly, ...(repeats && { repeats }) } }
    })
    expect(await ajax(`${area}/doAction`).post({ taskID: 5, dayID: 10 })).toBe('done')
    // Task repeats come without event IDs, so 19 and 24 are both read, the nearest to day 10
    // first; 17 is ruled out by the note above. Calendar events bring their IDs, which leaves 19.
    // The calendar listing is asked by `start` and `end`, hence the filter for undefined days.
    const read = area === 'tasks2' ? [19, 24] : [19]
    expect(asked.filter((day) => day !== undefined)).toEqual([10, 0, ...read, 19])
  },
)
