import { recipientsToJson, toRecipientSet, type RecipientSet } from '@/shell/recipients/recipientSet'
import {
  isRecord,
  toFlag,
  toList,
  toNumber,
  type WireFields,
  type WireList,
  type WireNumber,
} from '@/lib/wire'
import { recordOf, type ReportMeta } from './reportMeta'

const REPEAT_BASES = ['daily', 'weekly', 'monthly', 'yearly'] as const
export type RepeatBasis = (typeof REPEAT_BASES)[number]

export interface ReportScheduleRecord {
  ID: number
  itemType: 'reportSchedule'
  reportName: string
  reportType: string
  /** "email", "article", "handover" or "analytics". */
  outputAs: string
  recipientEmails: string[]
  recipients: RecipientSet
  /** The handbook article that receives the report. */
  outputObjectID: number
  /** Nothing for a report that runs once. */
  repeatBasis?: RepeatBasis
  step: number
  /** "2025-03-03 07:05:00". A repeating report has zeros for what its run does not depend on. */
  reportDateTime: string
  reportStartDate: string
  /** The day of the month, or the week in it when `repeatDay` names a weekday. */
  repeatDate: string
  /** Seven "0" or "1" from Monday on for a weekly report, the weekday for a monthly one. */
  repeatDay: string
  isPaused: boolean
  zubID: number
  timezone: string
  meta: ReportMeta
}

type TextField =
  | 'reportName'
  | 'reportType'
  | 'outputAs'
  | 'recipientEmails'
  | 'isRepeat'
  | 'repeatBasis'
  | 'reportDateTime'
  | 'reportStartDate'
  | 'reportStatus'
  | 'timezone'

interface WireRecipient {
  ID: WireNumber
  meta?: unknown
  isPublic?: unknown
}

export interface WireSchedule
  extends
    WireFields<TextField, string>,
    WireFields<'outputObjectID' | 'step' | 'repeatDate' | 'repeatDay' | 'zubID', WireNumber> {
  ID: WireNumber
  recipients?: WireList<WireRecipient> | { user?: WireNumber[]; group?: WireNumber[] }
  meta?: unknown
}

function readRecipients(recipients: WireSchedule['recipients']): RecipientSet {
  if (isRecord(recipients) && ('user' in recipients || 'group' in recipients)) {
    const { user, group } = toRecipientSet(recipients)
    return { user, group }
  }
  return recipientsToJson(toList<WireRecipient>(Object.values(recipients ?? {})))
}

export function toSchedule(wire: WireSchedule): ReportScheduleRecord {
  const isRepeating = wire.isRepeat === 'Y' || (wire.isRepeat !== 'N' && toFlag(wire.isRepeat))
  return {
    ID: toNumber(wire.ID),
    itemType: 'reportSchedule',
    reportName: wire.reportName ?? '',
    reportType: wire.reportType ?? '',
    outputAs: wire.outputAs ?? '',
    recipientEmails: (wire.recipientEmails ?? '').split(';').filter(Boolean),
    recipients: readRecipients(wire.recipients),
    outputObjectID: toNumber(wire.outputObjectID),
    repeatBasis: isRepeating ? REPEAT_BASES.find((basis) => basis === wire.repeatBasis) : undefined,
    step: toNumber(wire.step) || 1,
    reportDateTime: wire.reportDateTime ?? '',
    reportStartDate: wire.reportStartDate ?? '',
    repeatDate: String(wire.repeatDate ?? ''),
    // As a number, the seven digits of a week have lost their first zeros.
    repeatDay: String(wire.repeatDay ?? '').padStart(wire.repeatBasis === 'weekly' ? 7 : 0, '0'),
    isPaused: wire.reportStatus === 'paused',
    zubID: toNumber(wire.zubID),
    timezone: wire.timezone ?? '',
    meta: recordOf(wire.meta),
  }
}

/** "0000-07-05 18:30:00" in numbers. A field that the report does not depend on is 0. */
export function readRunTime(reportDateTime: string) {
  const [date = '', time = ''] = reportDateTime.split(' ')
  const [year, month, day] = date.split('-').map(toNumber)
  const [hour, minute] = time.split(':').map(toNumber)
  return { year: year ?? 0, month: month ?? 0, day: day ?? 0, hour: hour ?? 0, minute: minute ?? 0 }
}
