/*
 * Checks a draft and turns it into the payload for saving. problemOf and isBadWindow are meant to
 * run first, because payloadOf converts whatever it gets without checking. It takes the chosen
 * room types from chosenOf, the options from optionsOf and the conditions of each active routine
 * from conditionsToWire. Settings that are switched off end up undefined or without a key.
 */
import type { LabelOptions } from '@/common/housekeeping/setup/labelRecord'
import { t } from '@/i18n/lang'
import type { LabelPayload, LabelScope } from '../labelsApi'
import { conditionsToWire } from './conditions'
import { chosenOf, type IntervalDraft, type LabelDraft, type TimeWindow } from './labelDraft'
import type { RoomType } from './roomTypes'

/**
 * 23:59, as 23 * 60 + 59. 1440 would already be the next day.
 */
const LAST_MINUTE = 1439

/** The first thing that the draft lacks, in words. */
export function problemOf(draft: LabelDraft, roomTypes: readonly RoomType[]): string | undefined {
  const { name, color, activeRoutines, settingGroupType = 'rooms', role, interval } = draft
  if (!name.trim() || !color) return t('Please specify a name and a color for this label!', 'housekeeping')
  if (!Object.keys(activeRoutines).length)
    return t('You have to activate this label for at least one workflow!', 'housekeeping')
  // For rooms an empty choice is fine and means all of them. Common areas and assets need a pick,
  // since payloadOf would send 'all' for an empty choice there, too.
  if (settingGroupType !== 'rooms' && !chosenOf(draft, roomTypes).length)
    return t('You have to activate this label for at least one room type!', 'housekeeping')
  if (role === 'greenOption' && interval?.activatedByPMS && !interval.activePMSLabels.length)
    return t('Please select at least one PMS attribute for which Green Option applies!', 'housekeeping')
  return undefined
}

/** 00:00 cannot be stored: it reads as no time. */
export function isBadWindow(window: TimeWindow | undefined): boolean {
  // A window that is switched off is not bad. Equal ends pass: 420 to 420 is accepted, 700 to 660
  // is not.
  return window !== undefined && (!window.start || window.start > window.end || window.end > LAST_MINUTE)
}

function intervalOptions(interval: IntervalDraft, isGreen: boolean): LabelOptions {
  // An empty list is left out rather than sent.
  const filled = <T>(list: T[]) => (list.length ? list : undefined)
  const { intervalApplyType, cleaningStep, cleaningDays, skipDays, skipCleaningStep } = interval
  // 'cleanEvery' sends the step and the weekdays to skip; other types send their cleaning days
  // with the skip settings, and none of these if no day is picked. A green option without PMS
  // activation must drop its PMS labels, because intervalOf takes a stored list as the sign that
  // the activation is on.
  return {
    intervalApplyType,
    ...(intervalApplyType === 'cleanEvery'
      ? { cleaningStep, skipWeekDays: filled(interval.skipWeekDays) }
      : filled(cleaningDays) && { cleaningDays, skipDays, skipCleaningStep }),
    activePMSLabels: isGreen && !interval.activatedByPMS ? undefined : filled(interval.activePMSLabels),
    cleaningDayLabels: filled(interval.cleaningDayLabels),
    allowedLabels: filled(interval.allowedLabels),
    activateChecklistOnSkippedDay: interval.activateChecklistOnSkippedDay || undefined,
  }
}

function optionsOf(draft: LabelDraft): LabelOptions {
  const { allowAllActivation, refreshAfter, repeat, eta, etd, criticalTimeDiff, activation, deactivation } =
    draft
  // Spreading undefined or false adds no keys, so a missing setting leaves no trace. An eta of {
  // start: 420, end: 660 } becomes etaStart 420 and etaEnd 660. The groups and the button text of
  // a switch are sent only while it is allowed.
  return {
    allowAllActivation,
    refreshAfter,
    criticalTimeDiff,
    ...(repeat && { ...repeat, repeatNextDate: repeat.repeatNextDate ?? undefined }),
    ...(eta && { etaStart: eta.start, etaEnd: eta.end }),
    ...(etd && { etdStart: etd.start, etdEnd: etd.end }),
    ...(activation.isAllowed && {
      allowActivationForWorkUnit: true,
      allowedGroupsToActivate: activation.groups.map(({ ID }) => ID),
      activateButtonText: activation.buttonText,
    }),
    ...(deactivation.isAllowed && {
      allowDeactivationForWorkUnit: true,
      allowedGroupsToDeactivate: deactivation.groups.map(({ ID }) => ID),
      deactivateButtonText: deactivation.buttonText,
    }),
    ...(draft.interval && intervalOptions(draft.interval, draft.role === 'greenOption')),
  }
}

/** What is undefined here is not sent. */
export function payloadOf(
  draft: LabelDraft,
  scope: LabelScope,
  roomTypes: readonly RoomType[],
): LabelPayload {
  const { ID, role, color, priority, createrType, createrID, notifyOnManualAssignment, settingGroupType } =
    draft
  // One room type stands for several setting groups, and all of their IDs are sent: room type 5
  // with groups 51 and 52 gives [51, 52].
  const settingGroupIDs = chosenOf(draft, roomTypes).flatMap(({ groups }) => groups.map(({ ID }) => ID))
  return {
    ID,
    role,
    name: draft.name.trim(),
    color,
    defaultCredits: draft.defaultCredits ?? 0,
    priority,
    zubID: scope.zubID,
    basicSettingsType: scope.basicSettingsType,
    createrType,
    createrID,
    notifyOnManualAssignment,
    options: optionsOf(draft),
    activeSettingGroups: settingGroupType && settingGroupIDs.length ? settingGroupIDs : 'all',
    activeRoutines: Object.fromEntries(
      Object.entries(draft.activeRoutines).map(([routineID, routine]) => [
        routineID,
        conditionsToWire(routine, settingGroupType),
      ]),
    ),
  }
}
