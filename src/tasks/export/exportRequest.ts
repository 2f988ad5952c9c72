/*
 * Works out what an export offers and what it asks of the server. `initialChoices` gives a dialog
 * its starting state and `offeredColumns` the columns to show; `exportRequest` then turns subject,
 * choices and zub into an endpoint and a body. Both column functions draw on `allColumns`, which
 * puts a tool's own fields after the built-in ones.
 */
import type { ZubRecord } from '@/core/zubs/records'
import type { TmToolRecord } from '@/core/zubs/tmTools'
import { mark, tKey } from '@/i18n/lang'
import { formatDate } from '@/lib/dates/format'
import { toDate } from '@/lib/dates/stamps'
import { toList } from '@/lib/wire'

export interface ExportSubject {
  /** "TASK", "REPAIR", "GUEST" or a tool's kind. */
  type: string
  toolInfo?: TmToolRecord
}

export interface ExportChoices {
  /** The kind of task; "" for all. */
  taskType: string
  /** Unix seconds. */
  periodStart: number | null
  /**
   * Null stands for today; a null start stands for the zub's creation.
   */
  periodEnd: number | null
  /**
   * By column key; true asks for the column.
   */
  cols: Record<string, boolean>
}

/**
 * The keys go to the server in `cols`, and their order is the order on offer.
 */
const COLUMNS = {
  position: mark('Position', 'tasks'),
  id: mark('ID', 'tasks'),
  title: mark('Title', 'tasks'),
  creater: mark('Creator', 'tasks'),
  recipients: mark('Recipients', 'tasks'),
  location: mark('Location', 'tasks'),
  locationPath: mark('Location path', 'tasks'),
  category: mark('Category', 'tasks'),
  categoryPath: mark('Category path', 'tasks'),
  assets: mark('Assets', 'tasks'),
  ticket: mark('Ticket number', 'tasks'),
  createTime: mark('Created', 'tasks'),
  priority: mark('Priority', 'tasks'),
  newestState: mark('State', 'tasks'),
  userNewestState: mark('State changed by', 'tasks'),
  timeNewestState: mark('State changed at', 'tasks'),
  text: mark('Description', 'tasks'),
  deadline: mark('Deadline', 'tasks'),
  timeProcess: mark('Time until start', 'tasks'),
  link: mark('Link', 'tasks'),
  result: mark('Result', 'tasks'),
  comments: mark('Comments', 'tasks'),
  compensationStatus: mark('Compensation', 'tasks'),
  correctiveAction: mark('Corrective action', 'tasks'),
  statusCorrectiveAction: mark('State of the corrective action', 'tasks'),
  linkCorrectiveAction: mark('Link to the corrective action', 'tasks'),
  preventiveAction: mark('Preventive action', 'tasks'),
  statusPreventiveAction: mark('State of the preventive action', 'tasks'),
  linkPreventiveAction: mark('Link to the preventive action', 'tasks'),
  timeAccept: mark('Time until acceptance', 'tasks'),
  timeDone: mark('Time until done', 'tasks'),
  timeEval: mark('Time until evaluation', 'tasks'),
}

/**
 * The filter runs over a tool's own `exportFields` as well, so one with such a key is dropped too.
 */
const NOT_FOR_TOOLS = [
  ...['category', 'categoryPath', 'priority', 'repeat', 'deadline'],
  ...['doneBeforeDeadline', 'timeAccept', 'timeEval', 'result'],
]

/**
 * A tool's field without a label is named by its key, as `guestName` would be.
 */
function allColumns({ toolInfo }: ExportSubject) {
  return [
    ...Object.entries(COLUMNS).map(([key, name]) => ({ key, label: tKey(name, 'tasks') })),
    ...toList(toolInfo?.exportFields).map(({ key, label }) => ({ key, label: tKey(label ?? key, 'tmTool') })),
  ]
}

export function offeredColumns(subject: ExportSubject, zub: Pick<ZubRecord, 'disabledTmExportFields'>) {
  const disabledFields = [...toList(zub.disabledTmExportFields), ...(subject.toolInfo ? NOT_FOR_TOOLS : [])]
  return allColumns(subject).filter(({ key }) => !disabledFields.includes(key))
}

export function initialChoices(subject: ExportSubject): ExportChoices {
  // Built from all columns, not just the offered ones: a tool's `cols` still holds `priority:
  // true`, though nobody is shown that column.
  const cols = Object.fromEntries(allColumns(subject).map(({ key }) => [key, key !== 'comments']))
  return { taskType: '', periodStart: null, periodEnd: null, cols }
}

export function exportRequest(
  { type, toolInfo }: ExportSubject,
  { taskType, periodStart, periodEnd, cols }: ExportChoices,
  zub: Pick<ZubRecord, 'ID' | 'createTime'>,
) {
  const dayText = (date: Date) => formatDate(date, 'DD.MM.YYYY')
  // "TASK" is tested first, so it wins even if a tool is given.
  const action = type === 'TASK' ? 'task2Export' : toolInfo ? 'tmToolExport' : 'tm2Export'
  // For "TASK" the chosen kind goes out as `type`, so "" asks for all; other subjects send their
  // own. If neither the start nor the creation time gives a date, the period begins in 1970.
  return {
    endpoint: `tmExport/${action}`,
    body: {
      type: type === 'TASK' ? taskType : type,
      cols,
      minDate: dayText(toDate(periodStart ?? zub.createTime) ?? new Date(0)),
      maxDate: dayText(toDate(periodEnd) ?? new Date()),
      zubID: zub.ID,
    },
  }
}
