import { user } from '@/core/session/user'
import { zubs } from '@/core/zubs/zubs'
import { getToday } from '@/lib/dates/calendar'
import { toStamp } from '@/lib/dates/stamps'
import { DAY } from '@/lib/dates/units'
import { fromName } from '@/shell/members/memberLookup'
import { memorized } from '@/shell/watchList/memorized'
import { checklistProgress } from './checklistProgress'
import { kindWordOf } from './kinds'
import { actionButtonVisibility } from './offeredActions'
import { recipientStates } from './recipientStates'
import type { TaskRecord } from './taskRecord'
import { getDateTimeText, repeat2Text } from './timeTexts'

export type TaskView = ReturnType<typeof extendInfos>

/** Whole days past the deadline, or with a minus the days left. */
function daysOverdue(deadline: number, today: number): number {
  return today > deadline
    ? Math.max(1, Math.floor((today - deadline) / DAY))
    : Math.ceil((today - deadline) / DAY) || 0
}

/**
 * The item with the texts, counters and orders that the screens show. The item itself stays as it is. Call it in
 * a `computed`: names, watch list and language are looked up reactively.
 */
export function extendInfos(item: TaskRecord) {
  const memberID = user.get().ID
  const today = toStamp(getToday())
  const kind = kindWordOf(item)
  const states = recipientStates(item, memberID)
  return {
    ...item,
    ...states,
    ...checklistProgress(item),
    ...actionButtonVisibility(item, memberID),
    secondaryStateString: zubs.get()[item.zubID]?.repairParkingStates?.[item.secondaryState]?.label ?? '',
    isMemorized: memorized.isMemorized(kind, item),
    isFavored: memorized.isMemorized(kind, item, 'favList'),
    deadlineText: getDateTimeText(item.deadline),
    creater: fromName(item.createrID),
    repeatText: repeat2Text(item),
    checklist: item.attachements.findLast(({ role }) => role === 'checklist'),
    daysOverdue: item.deadline ? daysOverdue(item.deadline, today) : undefined,
  }
}
