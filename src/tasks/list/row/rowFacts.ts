/*
 * Works out what a list row says about an item: whether it is finished or overdue, how its
 * deadline reads and who is in charge. These are plain functions that change nothing; those for
 * deadlines read the clock at each call, so their answer can change while the item stays the same.
 * Deadlines are in seconds and are multiplied by 1000 before they meet a date.
 */
import { getDateText, getTimeText } from '@/core/dates/dateTexts'
import { user } from '@/core/session/user'
import { lang, t } from '@/i18n/lang'
import { getToday } from '@/lib/dates/calendar'
import { currentTime } from '@/lib/dates/currentTime'
import { dateDiffInDays } from '@/lib/dates/dateDiffInDays'
import type { TaskView } from '../../item/extendInfos'
import type { TaskRecord } from '../../item/taskRecord'

export const isFinished = ({ stateString }: Pick<TaskRecord, 'stateString'>): boolean =>
  stateString === 'done' || stateString === 'discarded'

export const isOverdue = (item: Pick<TaskRecord, 'stateString' | 'deadline'>): boolean =>
  item.deadline > 0 &&
  item.deadline * 1000 < currentTime().getTime() &&
  !isFinished(item) &&
  item.stateString !== 'inEvaluation'

/** A deadline in as few words as its distance allows. */
export function dueText(deadline: number): string {
  const date = new Date(deadline * 1000)
  const days = dateDiffInDays(getToday(), date)
  const time = getTimeText(date)
  if (days === 0) return time
  if (days === -1) return `${t('Yesterday', 'tasks')} ${time}`
  // Stops at 6 days ahead, because the day 7 days on has the same weekday as today.
  if (days > 0 && days < 7) return `${lang.dayShort(date.getDay())} ${time}`
  const isThisYear = date.getFullYear() === getToday().getFullYear()
  // For another year no format is passed, which leaves the choice to `getDateText`.
  return getDateText(date, { format: isThisYear ? user.getDateFormat().formats.dateonly : undefined })
}

export type Assignee = { kind: 'all' } | { kind: 'member' | 'group'; ID: number; others: number }

type Assigned = Pick<
  TaskView,
  'mainRecipient' | 'realRecipients' | 'recipients' | 'options' | 'createTime' | 'stateString'
>

/** Whoever has taken the item on; until somebody has, those it is meant for, the viewer first. */
export function assigneeOf(item: Assigned, viewerID: number): Assignee | undefined {
  const { mainRecipient: main, realRecipients: chosen } = item
  const isTaken = item.options.finishType === 'one' && !['pending', 'inDispatch'].includes(item.stateString)
  // The main recipient counts if they joined after the creation: with a `createTime` of 10, a
  // `since` of 10 isn't enough, but 20 is.
  if (isTaken && main && main.since > item.createTime)
    return { kind: 'member', ID: main.recipientID, others: 0 }
  if (chosen?.all) return { kind: 'all' }

  const [groupID, ...groups] = chosen?.group ?? []
  const named = chosen?.user ?? []
  // Groups go before members: groups 6 and 8 with member 9 give group 6 and 2 others.
  if (groupID) return { kind: 'group', ID: groupID, others: groups.length + named.length }
  const members = named.length ? named : item.recipients.map(({ recipientID }) => recipientID)
  const ID = members.includes(viewerID) ? viewerID : members[0]
  // With nobody to name there is no assignee.
  return ID ? { kind: 'member', ID, others: members.length - 1 } : undefined
}
