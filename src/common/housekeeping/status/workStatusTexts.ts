/*
 * Words the status of a work, or a condition such as "checkout", in the current language and with
 * the variants that a zub has chosen. `translateWorkStatusToText` first settles the status, the
 * kind of work and whether another work came before, because a finished cleaning is told as an
 * inspection that is still open. Only then does it look up the variant and the text, as both
 * depend on the settled values. `worded` swaps in the alternative and translates it.
 */
import { mark, tKey } from '@/i18n/lang'
import { qvFinishSetup, type SetupOwner } from '../qvFinishSetup'
import { isInspecting, type WordingRecord } from '../setup/setupState'
import { isExtraWork, type RoomStatuses } from './statuses'

/** The texts of one status or condition. The most specific one that fits is taken. */
interface Texts {
  text: string
  extra?: string
  /**
   * Taken when an inspection follows another work: while it is open or waiting, the state of the
   * cleaning says more than its own.
   */
  inspectionAfterWork?: string
  inspection?: string
  housekeeping?: string
}

/** Another text that a zub can choose by a variant word. */
type Alternative = [variant: string, text: string]

/**
 * The texts also serve as keys of `ALTERNATIVES`: one that is reworded here alone loses its
 * variants.
 */
const STATUS_TEXTS: Partial<Record<string, Texts>> = {
  open: {
    extra: mark('Task pending', 'housekeeping'),
    inspectionAfterWork: mark('Cleaning done', 'housekeeping'),
    housekeeping: mark('Cleaning pending', 'housekeeping'),
    text: mark('Open', 'housekeeping'),
  },
  in_progress: {
    extra: mark('Task in progress', 'housekeeping'),
    inspection: mark('Inspection in progress', 'housekeeping'),
    housekeeping: mark('Cleaning in progress', 'housekeeping'),
    text: mark('In progress', 'housekeeping'),
  },
  paused: {
    inspection: mark('Inspection paused', 'housekeeping'),
    housekeeping: mark('Cleaning paused', 'housekeeping'),
    text: mark('Paused', 'housekeeping'),
  },
  done: {
    extra: mark('Task done', 'housekeeping'),
    inspection: mark('Inspection done', 'housekeeping'),
    housekeeping: mark('Inspection done', 'housekeeping'),
    text: mark('Done', 'housekeeping'),
  },
  waiting: {
    extra: mark('Waiting for task', 'housekeeping'),
    inspectionAfterWork: mark('Waiting for cleaning', 'housekeeping'),
    housekeeping: mark('Waiting for checkout', 'housekeeping'),
    text: mark('Waiting', 'housekeeping'),
  },
  inspection_pending: { text: mark('Inspection pending', 'housekeeping') },
  rework: { text: mark('Pickup', 'housekeeping') },
  delay: { text: mark('Do not disturb', 'housekeeping') },
  failed: { text: mark('Failed', 'housekeeping') },
  inactive: { text: mark('Inactive', 'housekeeping') },
  unassigned: { text: mark('Unassigned', 'housekeeping') },
  no_cleaning: { text: mark('No Cleaning', 'housekeeping') },
}

const CONDITION_TEXTS: Partial<Record<string, string>> = {
  checkin: mark('Arrival', 'housekeeping'),
  stay: mark('Stayover', 'housekeeping'),
  checkout: mark('Departure', 'housekeeping'),
  commonArea: mark('Common area', 'housekeeping'),
}

/** By the text that they replace. */
const ALTERNATIVES: Partial<Record<string, Alternative[]>> = {
  Pickup: [['rework', mark('Rework needed', 'housekeeping')]],
  'Inspection done': [['checked', mark('Checked', 'housekeeping')]],
  'Waiting for checkout': [['dueOut', mark('Due out', 'housekeeping')]],
  Arrival: [
    ['checkin', mark('Checkin', 'housekeeping')],
    ['arrival', 'Arrival'],
  ],
  Stayover: [['stayover', 'Stayover']],
  Departure: [
    ['checkout', mark('Checkout', 'housekeeping')],
    ['departure', 'Departure'],
  ],
}

/** "fix", and a variant word followed by "Fix", ask for the English text in every language. */
function worded(text: string | undefined, variant: string | undefined): string {
  // A status or condition outside the tables has no text and reads as nothing.
  if (!text) return ''
  if (variant === 'fix') return text
  // Variants belong to a text. For "Departure", "checkout" gives the translated "Checkout" and
  // "checkoutFix" the English one. A word that fits no alternative of this text, such as "dueOut"
  // for "Waiting", leaves the text as it is.
  for (const [word, alternative] of ALTERNATIVES[text] ?? []) {
    if (variant === `${word}Fix`) return alternative
    if (variant === word) return tKey(alternative, 'housekeeping')
  }
  return tKey(text, 'housekeeping')
}

function translateWorkStatusString(
  status: string,
  kind?: string,
  variant?: string,
  isExtra = false,
  hasPreviousWork = false,
): string {
  const texts = STATUS_TEXTS[status]
  // Goes from specific to general, and a gap in the table falls through: "paused" has no text for
  // extra work, so an extra cleaning reads "Cleaning paused", while a "ppm" work gets the general
  // "Paused".
  const text =
    (isExtra && texts?.extra) ||
    (kind === 'inspection' && ((hasPreviousWork && texts?.inspectionAfterWork) || texts?.inspection)) ||
    (kind === 'housekeeping' && texts?.housekeeping) ||
    texts?.text
  return worded(text, variant)
}

/** What the status text reads of a work. */
export interface WorkLike {
  workStatus?: string
  routineType?: string
  flags?: readonly string[]
  workUnit?: RoomStatuses
  previousWork?: object
  previousWorkID?: number
}

export function translateWorkStatusToText(
  work: WorkLike | undefined,
  owner: SetupOwner,
  wording?: WordingRecord,
): string {
  if (!work?.workStatus) return ''
  const setup = qvFinishSetup.stateOf(owner)
  const isExtra = isExtraWork(work)
  let status = work.workStatus
  // An empty routine type counts as cleaning, too.
  let kind = work.routineType || 'housekeeping'
  // An ID of 0 stands for no previous work.
  let hasPreviousWork = Boolean(work.previousWork ?? work.previousWorkID)

  const roomStatus = work.workUnit?.housekeepingStatus
  // With the room clean already, an inspection is no longer waiting for the cleaning, so "Waiting
  // for cleaning" becomes "Waiting for checkout".
  if (status === 'waiting' && (roomStatus === 'clean' || roomStatus === 'inspected')) kind = 'housekeeping'

  // A finished cleaning reads as the open inspection that follows it.
  const isFinished = status === 'inspection_pending' || (status === 'done' && !isInspecting(setup))
  // From here on the zub's wording is sought under "open" and "inspection" as well, not under
  // "done". Extra work is left out and keeps its own "Task done".
  if (isFinished && kind === 'housekeeping' && !isExtra) {
    status = 'open'
    kind = 'inspection'
    hasPreviousWork = true
  }
  // A finished inspection shares the text and the zub's word of `housekeeping`. This has to follow
  // the step above: before it, an inspection that is done where nothing is inspected any more
  // would pass for a cleaning and read "Cleaning done".
  if (status === 'done' && kind === 'inspection') kind = 'housekeeping'

  // Wording that is passed in replaces the set-up's for this status as a whole; the two are not
  // merged.
  const words = wording ?? setup?.settings.wording?.[status]
  // Extra work looks at `miniWork` alone, without falling back to `default`. For other work an
  // empty word does fall back.
  const variant = isExtra ? words?.miniWork : words?.[kind] || words?.default
  return translateWorkStatusString(status, kind, variant, isExtra, hasPreviousWork)
}

export function translateSettingConditionToText(
  condition: string,
  owner: SetupOwner,
  wording?: WordingRecord,
): string {
  // Conditions know no kinds of work, so `default` is the one word that counts here.
  const words = wording ?? qvFinishSetup.stateOf(owner)?.settings.wording?.[condition]
  return worded(CONDITION_TEXTS[condition], words?.default)
}
