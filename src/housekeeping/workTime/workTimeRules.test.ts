/*
 * Checks which buttons are offered, and in what order, for combinations of settings and entries.
 * Start times are set relative to `today()`, the value that the rule itself compares with.
 */
import { expect, it } from 'vitest'
import { today } from '@/common/housekeeping/day'
import type { WorkTimeRecord } from './workTimeApi'
import { workTimeButtonsOf } from './workTimeRules'

const work: WorkTimeRecord = { type: 'work', startTime: today() - 3600, endTime: 0, userID: 4 }
const pause: WorkTimeRecord = { ...work, type: 'pause' }

// The fifth case begins exactly 86,400 seconds before `today()`. The comparison is strict, so that
// entry no longer counts as open and a new shift can be started.
it.each([
  [true, true, [work], ['startBreak', 'endWork']],
  [true, true, [work, pause], ['endBreak']],
  [true, true, [pause], ['startWork']],
  [true, true, [{ ...work, endTime: today() }], ['startWork']],
  [true, true, [{ ...work, startTime: today() - 86_400 }], ['startWork']],
  [true, false, [work, pause], ['endWork']],
  [false, true, [pause], ['endBreak']],
  [false, true, [], ['startBreak']],
])(
  'with work buttons %s and break buttons %s, case %#',
  (enableWorkTimeButtons, enableBreakTimeButtons, times, shown) => {
    expect(workTimeButtonsOf(times, { enableWorkTimeButtons, enableBreakTimeButtons })).toEqual(shown)
  },
)
