import type { StoredEscalation } from '@/core/reference/typeNode'
import { tn } from '@/i18n/lang'
import { toFlag, toList, toNumber } from '@/lib/wire'
import { storedRecipients } from '@/shell/recipients/recipientSet'
import type { Recipient } from '../pickers/recipients/recipientRef'

/** One level: after how long, counted from when, a notice goes out to whom. */
export interface EscalationSettingRecord {
  escalationMinutes: number
  escalationType: string
  toCreator: boolean
  toRecipients: boolean
  toSubscribers: boolean
  otherRecipients: Recipient[]
  /** Kept by the client only: without it, the other recipients are not meant. */
  toOthers?: boolean
}

export interface EscalationType {
  value: string
  /** In English; it is looked up in the category "tasks". */
  text: string
}

export const MAX_LEVELS = 20

const HOUR = 60
const DAY = 24 * HOUR

export const DELAYS = [
  ...[5, 15, 30],
  ...[1, 2, 3, 6, 8, 10].map((hours) => hours * HOUR),
  ...[1, 2, 3, 5, 7, 10, 14, 30, 45, 60, 90, 120, 180, 360].map((days) => days * DAY),
]

export function delayText(minutes: number): string {
  const counted = (count: number) => ({ '%number': String(count) })
  const [days, hours] = [minutes / DAY, minutes / HOUR]
  if (Number.isInteger(days)) return tn('1 day', '%number days', days, 'tasks', counted(days))
  if (Number.isInteger(hours)) return tn('1 hour', '%number hours', hours, 'tasks', counted(hours))
  return tn('1 minute', '%number minutes', minutes, 'tasks', counted(minutes))
}

/** `readPeople` says what becomes of other recipients whom the phone does not know. */
export function readEscalations(
  stored: readonly StoredEscalation[],
  zubID: number,
  readPeople = storedRecipients,
): EscalationSettingRecord[] {
  return toList(stored).map((rule) => {
    const otherRecipients = readPeople(rule.otherRecipients ?? {}, { zubID })
    return {
      ...rule,
      escalationMinutes: toNumber(rule.escalationMinutes),
      toCreator: toFlag(rule.toCreator),
      toRecipients: toFlag(rule.toRecipients),
      toSubscribers: toFlag(rule.toSubscribers),
      toOthers: otherRecipients.length > 0,
      otherRecipients,
    }
  })
}

export function defaultEscalationType([first, second]: readonly EscalationType[]): string {
  return first && !second ? first.value : 'deadline'
}

export function newEscalation(offered: readonly EscalationType[]): EscalationSettingRecord {
  return {
    escalationMinutes: HOUR,
    escalationType: defaultEscalationType(offered),
    toCreator: true,
    toRecipients: true,
    toSubscribers: false,
    otherRecipients: [],
  }
}
