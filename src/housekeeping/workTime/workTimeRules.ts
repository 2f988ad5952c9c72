/*
 * Decides from the entries and the settings which work time buttons a member sees.
 * `isOpenWorkTime` is the one test for a running entry; `useWorkTime` also uses it to find out
 * whether a change took hold.
 */
import { today } from '@/common/housekeeping/day'
import type { BasicSettings } from '@/common/housekeeping/setup/setupState'
import { DAY } from '@/lib/dates/units'
import type { WorkTimeRecord } from './workTimeApi'

export type WorkTimeButton = 'startWork' | 'endWork' | 'startBreak' | 'endBreak'

/** An entry begun before yesterday was forgotten, and is not still running. */
export function isOpenWorkTime({ startTime, endTime }: WorkTimeRecord): boolean {
  return !endTime && today() - startTime < DAY
}

export function workTimeButtonsOf(
  times: readonly WorkTimeRecord[],
  settings: BasicSettings,
): WorkTimeButton[] {
  const isOpen = (type: WorkTimeRecord['type']) =>
    times.some((time) => time.type === type && isOpenWorkTime(time))
  const { enableWorkTimeButtons: hasWork, enableBreakTimeButtons: hasBreaks } = settings

  // The order of these checks matters. Without an open shift, starting one is the only choice,
  // even if a break is still open. During an open break, `endWork` is held back until the break
  // has ended.
  if (hasWork && !isOpen('work')) return ['startWork']
  if (hasBreaks && isOpen('pause')) return ['endBreak']
  return [...(hasBreaks ? (['startBreak'] as const) : []), ...(hasWork ? (['endWork'] as const) : [])]
}
