/*
 * Builds the part of the housekeeping state that stays the same from day to day: routines, labels
 * and settings for each zub. IDs are computed from the zub's ID, so the other seeds can name a
 * routine or a label without searching for it, and labels refer to their routines through the same
 * formula. Nothing is kept here between calls: each call of a seed function returns new objects.
 */
import { GROUP, ZUB } from '../../hotel/ids'
import type { DemoLabel, DemoRoutine, Housekeeping } from '../model'

/** Added to ten times the zub's ID: the city hotel's inspection is routine 12. */
export const ROUTINE = { cleaning: 1, inspection: 2, ppm: 3 } as const

/** Added to a hundred times the zub's ID. */
export const LABEL = {
  rush: 1,
  early: 2,
  late: 3,
  linen: 4,
  cot: 5,
  green: 6,
  vip: 7,
  urgent: 8,
  pets: 9,
} as const

/**
 * Routine numbers have to stay below 10, or the zubs' ranges overlap: routine 11 of zub 1 would be
 * 21, the same as routine 1 of zub 2.
 */
export const routineID = (zubID: number, routine: number): number => zubID * 10 + routine
/**
 * Leaves room for 99 labels in each zub. Label 8 of zub 1 is 108.
 */
export const labelID = (zubID: number, label: number): number => zubID * 100 + label

export const DEFAULT_COLORS = {
  open: '#fbdcd9',
  in_progress: '#d3e8ff',
  inspection_pending: '#fcebc2',
  done: '#d5f0d5',
  rework: '#ffd9b8',
  delay: '#e6d9f5',
}

/** The city hotel inspects its rooms; the resort does not. */
export function seedRoutines(zubID: number): DemoRoutine[] {
  // Decides two things at once. Both zubs get an inspection routine, but without inspections it is
  // disabled and the cleaning's followUpID is 0. No routine has the ID 0, so planning a cleaning
  // there finds no follow-up and adds no inspection.
  const inspects = zubID === ZUB.city
  const routine = (key: keyof typeof ROUTINE, name: string, type: string): DemoRoutine => ({
    ID: routineID(zubID, ROUTINE[key]),
    zubID,
    name,
    type,
    variant: key === 'ppm' ? 'ppm' : 'housekeeping',
    group: key === 'ppm' ? 'ppm' : 'housekeeping',
    enabled: key !== 'inspection' || inspects,
    followUpID: key === 'cleaning' && inspects ? routineID(zubID, ROUTINE.inspection) : 0,
  })
  return [
    routine('cleaning', 'Cleaning', 'housekeeping'),
    routine('inspection', 'Inspection', 'inspection'),
    routine('ppm', 'Maintenance', 'ppm'),
  ]
}

export function seedLabels(zubID: number): DemoLabel[] {
  // Gives one entry for each condition, such as stay: { settingCondition: 'stay', credits: 0 }.
  // Setting groups test whether the entry is there, so zero credits still switch the label on. The
  // labels of one call share this object, and a change made in place would show in each of them.
  const everywhere = Object.fromEntries(
    ['checkin', 'stay', 'checkout'].map((settingCondition) => [
      settingCondition,
      { settingCondition, credits: 0 },
    ]),
  )
  // The fields in more are spread last and replace the defaults whole, without merging. Options
  // given here are therefore the label's complete options, and an empty activeRoutines takes the
  // label off the cleaning.
  const label = (
    key: keyof typeof LABEL,
    name: string,
    color: string,
    more: Partial<DemoLabel> = {},
  ): DemoLabel => ({
    ID: labelID(zubID, LABEL[key]),
    zubID,
    variant: 'housekeeping',
    name,
    color,
    activationStatus: 'activated',
    notifyOnManualAssignment: true,
    activeRoutines: { [routineID(zubID, ROUTINE.cleaning)]: everywhere },
    activeSettingGroups: [],
    options: {},
    ...more,
  })
  // The same groups may switch the label on and off. Both lists are one array, so they cannot be
  // edited apart.
  const switchableBy = (...groups: number[]) => ({
    allowActivationForWorkUnit: true,
    allowedGroupsToActivate: groups,
    allowDeactivationForWorkUnit: true,
    allowedGroupsToDeactivate: groups,
  })
  // Each hotel has its own groups for management and front office, so the label's groups have to
  // follow the zub.
  const desk =
    zubID === ZUB.city
      ? [GROUP.management, GROUP.frontOffice]
      : [GROUP.resortManagement, GROUP.resortFrontOffice]

  return [
    label('rush', 'Rush', '#d92d20', { role: 'rush', priority: '1', options: switchableBy(...desk) }),
    label('early', 'Early check-in', '#e58a00', {
      role: 'earlyCheckin',
      priority: '2',
      options: { etaStart: 420, etaEnd: 780 },
    }),
    label('late', 'Late checkout', '#7a5af8', {
      role: 'lateCheckout',
      priority: '9',
      options: { etdStart: 780, etdEnd: 960 },
    }),
    label('linen', 'Linen change', '#1f7ae0', {
      role: 'linenChange',
      options: { repeatStep: 3, repeatType: 'stayDays' },
    }),
    label('cot', 'Baby cot', '#d444a0', { defaultCredits: 5 }),
    label('green', 'Green option', '#38cf38', {
      role: 'greenOption',
      options: {
        isGreenOption: true,
        intervalApplyType: 'cleanEvery',
        cleaningStep: 3,
        ...switchableBy(...desk),
      },
    }),
    label('vip', 'VIP', '#b8860b', { createrType: 'apiCustomer', createrID: 1, priority: '3' }),
    // The PMS has just sent it, and nobody has said yet what it means for the work.
    label('pets', 'Travels with pets', '#667085', {
      createrType: 'apiCustomer',
      createrID: 1,
      activationStatus: 'new',
      activeRoutines: {},
    }),
    label('urgent', 'Safety check', '#d92d20', {
      variant: 'ppm',
      activeRoutines: {
        [routineID(zubID, ROUTINE.ppm)]: { commonArea: { settingCondition: 'commonArea', credits: 0 } },
      },
    }),
  ]
}

/**
 * Keyed by zub and then by variant, which is how the setup state looks them up. The ppm settings
 * are one object under both zubs, so a change made in place for one hotel also reaches the other.
 * The city's housekeeping settings are a copy of the shared ones with more added.
 */
export function seedSettings(): Housekeeping['settings'] {
  const shared = { showUnassignedInOverview: true, enableCommonAreas: true }
  const ppm = { ...shared, allowEditMeasurements: [`g_${GROUP.management}`, `g_${GROUP.maintenance}`] }
  return {
    [ZUB.city]: {
      housekeeping: {
        ...shared,
        enableWorkTimeButtons: true,
        enableBreakTimeButtons: true,
        activateShiftOption: true,
        forceMobileTagIfAvailable: true,
        allowNoCleaningStatus: true,
      },
      ppm,
    },
    [ZUB.resort]: { housekeeping: shared, ppm },
  }
}
