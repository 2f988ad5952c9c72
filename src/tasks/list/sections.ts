import { mark, tKey } from '@/i18n/lang'
import { getDayStart, getMonday, plusDays } from '@/lib/dates/calendar'
import { currentTime } from '@/lib/dates/currentTime'
import { toStamp } from '@/lib/dates/stamps'
import { toNumber } from '@/lib/wire'
import type { Filters } from '@/shell/list/filters/filters'
import type { ListSections } from '@/shell/list/listConfig'
import type { TaskRecord } from '../item/taskRecord'

/** A link can ask for one section alone. Its server can't be asked: it knows whole days, but not what is overdue by now. */
export const isAskedFor = (name: string | undefined, { section }: Filters): boolean =>
  !section || section === name

/** The same of a hotel's own items: its server knows a hotel only by a place or category there, which some of them lack. */
export const isOfZub = ({ zubID: own }: TaskRecord, { zubID }: Filters): boolean =>
  !zubID || own === toNumber(zubID)

export interface TaskSections extends ListSections<TaskRecord> {
  /** All of them, in their order. */
  names: readonly string[]
}

export const OVERDUE = mark('Overdue', 'tasks')

const BY_DEADLINE = {
  none: mark('Tasks without deadline', 'tasks'),
  overdue: OVERDUE,
  today: mark('Today', 'tasks'),
  tomorrow: mark('Tomorrow', 'tasks'),
  week: mark('This week', 'tasks'),
  later: mark('Later', 'tasks'),
}

export function deadlineSection(deadline: number, now: Date): string {
  const today = getDayStart(now.getTime())
  const isBefore = (date: Date) => deadline < toStamp(date)
  if (!deadline) return BY_DEADLINE.none
  if (isBefore(now)) return BY_DEADLINE.overdue
  if (isBefore(plusDays(today, 1))) return BY_DEADLINE.today
  if (isBefore(plusDays(today, 2))) return BY_DEADLINE.tomorrow
  return isBefore(plusDays(getMonday(today), 7)) ? BY_DEADLINE.week : BY_DEADLINE.later
}

const DISPATCHABLE = mark('Dispatchable', 'tasks')

export const PRIORITY_NAMES = new Map<string, string>([
  ['max', mark('Maximum priority', 'tasks')],
  ['high', mark('High priority', 'tasks')],
  ['normal', mark('Normal priority', 'tasks')],
  ['low', mark('Low priority', 'tasks')],
])

const label = (name: string) => tKey(name, 'tasks')

export const deadlineSections: TaskSections = {
  names: Object.values(BY_DEADLINE),
  of: ({ deadline }) => deadlineSection(deadline, currentTime()),
  label,
}

/** Under the other sorts, and in a search, the entries stand under no header: that is the section "-". */
export const prioritySections = (sorts: string[]): TaskSections => ({
  names: [DISPATCHABLE, ...PRIORITY_NAMES.values(), '-'],
  of({ stateString, priority }, { sort = '', search }) {
    if (search || !sorts.includes(sort)) return undefined
    return stateString === 'inDispatch' ? DISPATCHABLE : PRIORITY_NAMES.get(priority)
  },
  label,
})
