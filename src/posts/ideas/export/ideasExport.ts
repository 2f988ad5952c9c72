import { mark } from '@/i18n/lang'
import { formatDate } from '@/lib/dates/format'
import { toDate } from '@/lib/dates/stamps'
import { applyPatch, type Filters } from '@/shell/list/filters/filters'

/** In the order of the file's columns. */
export const REPORT_FIELDS = {
  title: mark('Title', 'ideas'),
  text: mark('Text', 'ideas'),
  creator: mark('Creator', 'ideas'),
  createTime: mark('Time of creation', 'ideas'),
  lastChangeTime: mark('Last time of change', 'ideas'),
  currentStatus: mark('Current status', 'ideas'),
  currentStatusText: mark('Text of current status', 'ideas'),
  currentStatusTime: mark('Time of current status', 'ideas'),
  currentStatusUser: mark('User of current status', 'ideas'),
  category: mark('Category', 'ideas'),
  tags: mark('Tags', 'ideas'),
  likeCount: mark('Number of likes', 'ideas'),
  recipientsCount: mark('Number of recipients', 'ideas'),
  recipientsReadCount: mark('Number of recipients who read the entry', 'ideas'),
  recipientsReadPercent: mark('Percentage of recipients who read the entry', 'ideas'),
  commentsCount: mark('Number of comments', 'ideas'),
}

export type ReportField = keyof typeof REPORT_FIELDS

export const isField = (key: string): key is ReportField => key in REPORT_FIELDS

export interface ExportPeriod {
  /** Unix seconds; null for an open end. */
  periodStart: number | null
  periodEnd: number | null
}

function dayText(stamp: number | null): string | undefined {
  const day = toDate(stamp)
  return day ? formatDate(day, 'DD.MM.YYYY') : undefined
}

/**
 * The chosen fields in the order of the columns, and the list's filters with the period of the dialog in place of the
 * list's own, also where that was cleared.
 */
export const exportRequest = (
  filters: Filters,
  { periodStart, periodEnd }: ExportPeriod,
  chosen: readonly ReportField[],
) => ({
  reportFields: Object.keys(REPORT_FIELDS).filter((key) => isField(key) && chosen.includes(key)),
  filters: applyPatch(filters, { periodStart: dayText(periodStart), periodEnd: dayText(periodEnd) }),
})
