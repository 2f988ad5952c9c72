import { toNumber, type WireFlag, type WireNumber } from '@/lib/wire'

export type LabelRole =
  | 'refresh'
  | 'linenChange'
  | 'earlyCheckin'
  | 'lateCheckout'
  | 'critical'
  | 'rush'
  | 'interval'
  | 'greenOption'

export type Weekday = 'sunday' | 'monday' | 'tuesday' | 'wednesday' | 'thursday' | 'friday' | 'saturday'

/** Stored as the editor saved them. Times of day are minutes after midnight. */
export interface LabelOptions {
  allowAllActivation?: WireFlag
  /** Days without cleaning after which the refresh applies. */
  refreshAfter?: WireNumber
  repeatStep?: WireNumber
  repeatType?: 'daily' | 'monthly' | 'annual' | 'stayDays'
  repeatNextDate?: WireNumber
  etaStart?: WireNumber
  etaEnd?: WireNumber
  etdStart?: WireNumber
  etdEnd?: WireNumber
  /** Minutes between departure and arrival below which a room is critical. */
  criticalTimeDiff?: WireNumber
  allowActivationForWorkUnit?: WireFlag
  allowedGroupsToActivate?: WireNumber[]
  activateButtonText?: string
  allowDeactivationForWorkUnit?: WireFlag
  allowedGroupsToDeactivate?: WireNumber[]
  deactivateButtonText?: string
  /** "cleanEvery", or anything else for cleaning on set days. */
  intervalApplyType?: string
  cleaningStep?: WireNumber
  skipWeekDays?: Weekday[]
  cleaningDays?: Weekday[]
  skipDays?: WireFlag
  skipCleaningStep?: WireNumber
  activePMSLabels?: WireNumber[]
  cleaningDayLabels?: WireNumber[]
  allowedLabels?: WireNumber[]
  activateChecklistOnSkippedDay?: WireFlag
  /** Set by the server. */
  isGreenOption?: WireFlag
}

export interface LabelCondition {
  settingCondition: string
  credits: WireNumber | null
  checklistID?: WireNumber | null
  checklist?: unknown
}

/** Marks work and rooms for special treatment: a linen change, an early arrival, a rush cleaning. */
export interface LabelRecord {
  ID: number
  name: string
  color: string
  role?: LabelRole | null
  /** "1" (highest) to "10". */
  priority?: string | null
  defaultCredits?: WireNumber
  defaultActive?: WireFlag
  activationStatus: 'new' | 'activated' | 'deactivated'
  /** "apiCustomer" for a label that stands for a value of the hotel's PMS. */
  createrType?: string
  createrID?: WireNumber
  notifyOnManualAssignment?: WireFlag
  /** Read by the checklist engine, which lies above this layer. */
  checklist?: unknown
  checklistID?: WireNumber | null
  /** By routine ID and setting condition. */
  activeRoutines?: Record<string, Record<string, LabelCondition>>
  activeSettingGroups?: WireNumber[] | 'all'
  options: LabelOptions
}

export type WireLabel = Omit<LabelRecord, 'ID' | 'options'> & {
  ID: WireNumber
  options?: LabelOptions | null
}

export function toLabel(wire: WireLabel): LabelRecord {
  return { ...wire, ID: toNumber(wire.ID), options: { ...wire.options } }
}

export const isFromPms = (label: LabelRecord): boolean => label.createrType === 'apiCustomer'
