/*
 * Draws short lists of status changes for one unit of one member, with noon as the current time,
 * and checks the grid, the rows and the bubbles. The changes go through `toStatusChange`, so they
 * have the shape that the timeline gets from wire data.
 */
import { expect, it } from 'vitest'
import type { WorkStatusChangeRecord } from '../works/workRecords'
import { toStatusChange } from '../works/workWire'
import { timelineOf, type TimelineSource } from './timeline'

type Step = [WorkStatusChangeRecord['newStatus'], time: string]

/**
 * Without a zone the text is read as local time, which is also how `timelineOf` finds its full
 * hours. The result is in seconds.
 */
const at = (time: string) => new Date(`2026-03-10T${time}`).getTime() / 1000

function draw(steps: Step[], more: Partial<TimelineSource> = {}, userID = 7) {
  const changes = steps.map(([newStatus, time]) =>
    toStatusChange({ newStatus, createTime: at(time), unitName: 'Room 1', routineType: 'housekeeping' }),
  )
  return timelineOf({ statusChanges: new Map([[userID, new Map([[1, changes]])]]), ...more }, at('12:00'))
}

const MORNING: Step[] = [
  ['in_progress', '09:10'],
  ['done', '10:20'],
]

// Each case gives the steps, the first hour mark, the number of marks and the minutes of each
// bubble. Seven marks are six hours with both ends. The long day runs from 07:40 to 16:05, so its
// grid goes from 07:00 to 17:00, which makes 11 marks and 505 minutes.
it.each<[string, Step[], string, number, number[]]>([
  ['at least six hours', MORNING, '09:00', 7, [70]],
  [
    'a long day',
    [
      ['in_progress', '07:40'],
      ['inspection_pending', '16:05'],
    ],
    '07:00',
    11,
    [505],
  ],
  [
    'a paused work as one',
    [
      ['in_progress', '09:00'],
      ['paused', '09:10'],
      ['in_progress', '09:20'],
      ['done', '09:30'],
    ],
    '09:00',
    7,
    [30],
  ],
  [
    'nothing for a start that was taken back',
    [['in_progress', '08:30'], ['open', '08:35'], ...MORNING],
    '08:00',
    7,
    [70],
  ],
  [
    'nothing for an aborted start',
    [['in_progress', '08:30'], ['abort', '08:35'], ...MORNING],
    '08:00',
    7,
    [70],
  ],
])('draws %s', (_name, steps, start, marks, durations) => {
  const timeline = draw(steps)
  expect(timeline?.hours[0]?.time).toBe(at(start))
  expect(timeline?.hours).toHaveLength(marks)
  expect(timeline?.rows[0]?.bubbles.map(({ duration }) => duration)).toEqual(durations)
})

it('has no row for unassigned work, other members and other routines', () => {
  expect([
    draw(MORNING, {}, 0),
    draw(MORNING, { userId: 8 }),
    draw(MORNING, { routine: { type: 'inspection' } }),
  ]).toEqual([undefined, undefined, undefined])
})

it('clips breaks to the grid and to now, and leaves out the shortest', () => {
  // The grid is 09:00 to 15:00. The first break lies before it and drops out, and the second keeps
  // its 5 minutes after 09:00. Of the short ones, 80 seconds round to 1 minute and drop out, while
  // 100 round to 2 and stay. The last is still running, so it ends at noon: 135 of 360 minutes
  // from the left, 180 from the right.
  const times = [
    ['07:00', '08:00'],
    ['08:50', '09:05'],
    ['10:30', '10:31:20'],
    ['10:40', '10:41:40'],
    ['11:15', ''],
  ]
  const pauses = times.map(([from = '', until]) => ({
    type: 'pause' as const,
    userID: 7,
    startTime: at(from),
    endTime: until ? at(until) : 0,
  }))
  expect(draw(MORNING, { breaks: new Map([[7, pauses]]) })?.rows[0]?.bubbles).toMatchObject([
    { type: 'pause', duration: 5, leftPercent: 0 },
    { type: 'work' },
    { type: 'pause', duration: 2 },
    { type: 'pause', duration: 45, leftPercent: 37.5, rightPercent: 50 },
  ])
})
