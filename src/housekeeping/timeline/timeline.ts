/*
 * Lays out members' finished work and breaks on one shared grid of full hours. `timelineOf` walks
 * the changes of each unit, collects starts and finished spans, sets the grid from them and then
 * places the bubbles, since their percentages depend on both ends of the grid. Breaks have no say
 * in the grid; they are cut to it. Times are in seconds, durations in minutes.
 */
import { isFinished } from '@/common/housekeeping/status/statuses'
import { getTimeText } from '@/core/dates/dateTexts'
import { t } from '@/i18n/lang'
import { HOUR } from '@/lib/dates/units'
import type { WorkStatusChangeRecord } from '../works/workRecords'
import type { WorkTimeRecord } from '../workTime/workTimeApi'

/** By assigned member, then by unit; oldest first. */
export type StatusChanges = ReadonlyMap<number, ReadonlyMap<number, readonly WorkStatusChangeRecord[]>>
/** By member. */
export type Breaks = ReadonlyMap<number, readonly WorkTimeRecord[]>

export interface TimelineSource {
  statusChanges: StatusChanges
  breaks?: Breaks
  /** Shows only this member. */
  userId?: number
  /** Only changes of this routine's type count. */
  routine?: { type?: string }
}

interface Span {
  from: number
  until: number
}

interface WorkSpan extends Span {
  /** The change that finished the work. */
  end: WorkStatusChangeRecord
}

export interface Bubble extends Span {
  type: 'work' | 'pause'
  name: string
  routineType?: string
  /** The distances from the grid's two ends. */
  leftPercent: number
  rightPercent: number
  /** In minutes. */
  duration: number
  tooltip: string
}

export interface Timeline {
  /** The full hours, both ends of the grid included. */
  hours: { time: number; text: string }[]
  /** Only members who have finished something; each one's bubbles in time order. */
  rows: { userID: number; bubbles: Bubble[] }[]
}

const LEAST_HOURS = 6

/**
 * Goes to milliseconds and back, and rounds down in the device's time zone: 09:10 becomes 09:00.
 */
const fullHourOf = (time: number) => new Date(time * 1000).setMinutes(0, 0, 0) / 1000
const timesOf = ({ from, until }: Span) => `${getTimeText(from)} - ${getTimeText(until)}`

/** The finished stretches of work on one unit, and every start, also those that led to nothing. */
function walk(changes: readonly WorkStatusChangeRecord[]) {
  const starts: number[] = []
  const spans: WorkSpan[] = []
  // Set while a work is under way. The changes must come oldest first, as this is the only memory
  // between them.
  let from: number | undefined
  for (const change of changes) {
    const { newStatus, createTime } = change
    // Once a start is known, a pause or another `in_progress` matches no branch, so a work paused
    // from 09:10 to 09:20 stays one span from its first start to its finish.
    if (from === undefined) {
      if (newStatus === 'in_progress') starts.push((from = createTime))
    } else if (isFinished(newStatus)) {
      spans.push({ from, until: createTime, end: change })
      from = undefined
    } else if (newStatus === 'open' || newStatus === 'abort') {
      // Forgets the start without making a span. It stays in `starts`, though, and so can still
      // move the beginning of the grid.
      from = undefined
    }
  }
  return { starts, spans }
}

/**
 * On a grid from 09:00 to 15:00, work from 09:10 to 10:20 begins 10 of 360 minutes in, so about
 * 2.8 percent from the left, and ends 280 minutes before the close, about 77.8 percent from the
 * right. Its duration is 70.
 */
function place({ from, until }: Span, grid: Span) {
  const percentOf = (seconds: number) => (seconds / (grid.until - grid.from)) * 100
  return {
    from,
    until,
    leftPercent: percentOf(from - grid.from),
    rightPercent: percentOf(grid.until - until),
    duration: Math.round((until - from) / 60),
  }
}

function workBubble(span: WorkSpan, grid: Span): Bubble {
  const placed = place(span, grid)
  const { unitName: name = '', routineType } = span.end
  const minutes = t('%minutes minutes', 'housekeeping', { '%minutes': String(placed.duration) })
  return { ...placed, type: 'work', name, routineType, tooltip: `${name}: ${timesOf(span)} (${minutes})` }
}

/**
 * Cuts the break to the grid before placing it, so the tooltip names the cut times too. An
 * `endTime` of 0 means that the break still runs. A break wholly outside the grid gets an end that
 * is not after its start, and thus a duration of zero or less, which `timelineOf` filters out.
 */
function breakBubble({ startTime, endTime }: WorkTimeRecord, grid: Span, now: number): Bubble {
  const placed = place(
    { from: Math.max(startTime, grid.from), until: Math.min(endTime || now, grid.until) },
    grid,
  )
  const name = t('Pause', 'housekeeping')
  const minutes = t('%duration minutes', 'housekeeping', { '%duration': String(placed.duration) })
  return { ...placed, type: 'pause', name, tooltip: `${name}: ${timesOf(placed)} (${minutes})` }
}

/** Nothing until some work has been finished. A running break is drawn up to `now`. */
export function timelineOf(
  { statusChanges, breaks, userId, routine }: TimelineSource,
  now: number,
): Timeline | undefined {
  const counts = ({ routineType }: WorkStatusChangeRecord) => !routine?.type || routineType === routine.type
  // Member 0 stands for unassigned work and gets no row.
  const members = [...statusChanges]
    .filter(([userID]) => userID && (!userId || userID === userId))
    .map(([userID, units]) => {
      // The filter must run before the walk: a change of another routine could otherwise begin or
      // end a span on the same unit.
      const walks = [...units.values()].map((changes) => walk(changes.filter(counts)))
      return {
        userID,
        starts: walks.flatMap(({ starts }) => starts),
        spans: walks.flatMap(({ spans }) => spans),
      }
    })
  const ends = members.flatMap(({ spans }) => spans.map(({ until }) => until))
  // Also protects the lines below, as the maximum of no numbers is -Infinity. Where there is an
  // end there is a start as well, because a span needs one.
  if (!ends.length) return undefined

  const from = fullHourOf(Math.min(...members.flatMap(({ starts }) => starts)))
  // A last finish at 16:05 closes the grid at 17:00. With a first start at 09:10 and a last finish
  // at 10:20, 11:00 loses to 09:00 plus six hours, so the grid closes at 15:00.
  const grid = { from, until: Math.max(fullHourOf(Math.max(...ends)) + HOUR, from + LEAST_HOURS * HOUR) }
  // One more than the number of hours, for the mark that closes the grid.
  const times = Array.from({ length: (grid.until - from) / HOUR + 1 }, (_, index) => from + index * HOUR)

  return {
    hours: times.map((time) => ({ time, text: getTimeText(time) })),
    rows: members
      .filter(({ spans }) => spans.length)
      .map(({ userID, spans }) => {
        const pauses = (breaks?.get(userID) ?? []).map((pause) => breakBubble(pause, grid, now))
        // The limit is applied to rounded minutes, so a break shows from 90 seconds on.
        const bubbles = [
          ...spans.map((span) => workBubble(span, grid)),
          ...pauses.filter(({ duration }) => duration > 1),
        ]
        return { userID, bubbles: bubbles.sort((a, b) => a.from - b.from) }
      }),
  }
}
