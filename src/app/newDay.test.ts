/*
 * Checks that texts and values which depend on today's date change with the day, even in a view
 * that stays open. Each row gives a read function and its results on the evening of 29 February
 * 2024 and on the day after. The read is wrapped in a `computed`, so a new result shows only if it
 * depends on reactive state that has moved on. The test crosses midnight twice, first by a running
 * timer and then by a changed clock followed by `readAnew`.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { computed, effectScope } from 'vue'
import { periodOfPreset } from '@/analytics/period/presets'
import { boundsOf } from '@/assets/detail/dateRanges'
import { getEventDateText } from '@/calendar/event/eventTimes'
import { byMonth } from '@/chat/media/months'
import { activitySections } from '@/home/notifications/activitySections'
import { daysOverdue } from '@/home/search/searchResult'
import { isOpenWorkTime } from '@/housekeeping/workTime/workTimeRules'
import { getToday } from '@/lib/dates/calendar'
import { startDays } from '@/lib/dates/currentTime'
import { toStamp } from '@/lib/dates/stamps'
import { rootBus } from '@/lib/rootBus'
import { toTask } from '@/tasks/item/toTask'
import { dueText } from '@/tasks/list/row/rowFacts'
import { deadlineSections } from '@/tasks/list/sections'

/**
 * Months count from zero, so this is 29 February, half an hour before the day and the month change
 * together.
 */
const lastEvening = new Date(2024, 1, 29, 23, 30)
const evening = toStamp(lastEvening)
/**
 * Stamps are in seconds: 23:30 plus 12.5 hours is 12:00 on 1 March.
 */
const noon = evening + 12.5 * 3600

// The clock is faked before `startDays` runs, so that the timers it sets are the ones the test
// advances.
beforeEach(() => void vi.useFakeTimers({ now: lastEvening }))
afterEach(() => vi.useRealTimers())

/** What a view shows that was drawn in the evening and has stayed open since. */
it.each<[string, () => unknown, evening: unknown, nextDay: unknown]>([
  ['the period of a statistic', () => periodOfPreset('yesterday').end, '28.02.2024', '29.02.2024'],
  ['the period of an asset', () => boundsOf('thisMonth').minDate, '01.02.2024', '01.03.2024'],
  ['an appointment', () => getEventDateText(noon), 'Fri, 01.03.', 'today'],
  ['shared pictures', () => byMonth([{ createTime: evening }])[0]?.title, 'This month', 'February'],
  [
    'notifications',
    () => activitySections.label(String(new Date(2024, 1, 29).getTime())),
    'Today',
    'Yesterday',
  ],
  ['a task’s section', () => deadlineSections.of(toTask({ deadline: noon }), {}), 'Tomorrow', 'Today'],
  ['a task’s time', () => dueText(noon), 'Fri 12:00', '12:00'],
  ['a hit of the search', () => daysOverdue(evening - 86_400, toStamp(getToday())), 0, 1],
  [
    'a shift',
    () => isOpenWorkTime({ type: 'work', startTime: evening - 86_400, endTime: 0, userID: 1 }),
    true,
    false,
  ],
])('%s follows the days', (_, read, before, after) => {
  // Holds the effects that `startDays` creates, so that `scope.stop()` ends them and the next row
  // starts without them.
  const scope = effectScope()
  scope.run(startDays)
  const shown = computed(read)
  expect(shown.value).toEqual(before)
  // 31 minutes after 23:30 it is 00:01, just past midnight.
  vi.advanceTimersByTime(31 * 60_000)
  expect(shown.value).toEqual(after)

  // The phone has slept through midnight, and so have its timers.
  vi.setSystemTime(lastEvening)
  // Setting the clock fires no timers, so it takes this event to refresh the value. Going back to
  // the evening first makes the next step a change of day again.
  rootBus.emit('readAnew')
  expect(shown.value).toEqual(before)
  vi.setSystemTime(noon * 1000)
  rootBus.emit('readAnew')
  expect(shown.value).toEqual(after)
  scope.stop()
})
