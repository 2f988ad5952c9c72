/*
 * Turns a stored label into the draft that the editor works on, and changes that draft. draftOf
 * reads the wire values through small readers that convert numbers and flags and leave out
 * settings that are switched off; without a label to edit it starts from NEW_LABEL. The toggle
 * functions then change the draft in place, so callers have to pass the very object that the form
 * holds. Room types are kept as picked IDs plus a kind, and chosenOf brings the two together when
 * they are read. Routines move between an active and an idle map.
 */
import type { LabelOptions, LabelRecord, LabelRole, Weekday } from '@/common/housekeeping/setup/labelRecord'
import type { RoutineRecord } from '@/common/housekeeping/setup/setupState'
import type { GroupRecord } from '@/core/zubs/records'
import { t } from '@/i18n/lang'
import { toFlag, toList, toNumber, type WireFlag, type WireNumber } from '@/lib/wire'
import { storedGroup } from '@/shell/recipients/recipientSet'
import type { LabelScope } from '../labelsApi'
import { routineDraftOf, setSwitches, type RoutineDraft, type Switches } from './conditions'
import type { RoomType, RoomTypeKind } from './roomTypes'

export interface EditLabelOptions extends LabelScope {
  editLabel?: LabelRecord
  makeCopy?: boolean
  /** The role of a new label. */
  createRole?: LabelRole
}

/** In minutes after midnight. */
export interface TimeWindow {
  start: number
  end: number
}

/** Who may switch the label on, or off, for a room. */
export interface RoomSwitch {
  isAllowed: boolean
  groups: GroupRecord[]
  buttonText: string
}

/** When a stayover is cleaned: for the roles "interval" and "greenOption". */
export interface IntervalDraft {
  intervalApplyType: string
  cleaningStep: number
  skipWeekDays: Weekday[]
  cleaningDays: Weekday[]
  skipDays: boolean
  skipCleaningStep: number
  activatedByPMS: boolean
  activePMSLabels: number[]
  cleaningDayLabels: number[]
  allowedLabels: number[]
  activateChecklistOnSkippedDay: boolean
}

/** A label while it is edited. A setting that is switched off is missing. */
export interface LabelDraft extends Pick<LabelRecord, 'name' | 'color' | 'createrType' | 'createrID'> {
  /**
   * Missing for a new label and for a copy, so that saving does not touch the label that was
   * copied.
   */
  ID?: number
  role?: LabelRole
  priority: string | null
  /** As typed. */
  defaultCredits: number | null
  notifyOnManualAssignment: boolean
  allowAllActivation: WireFlag
  refreshAfter?: number
  repeat?: {
    repeatStep: number
    repeatType: NonNullable<LabelOptions['repeatType']>
    repeatNextDate?: number | null
  }
  eta?: TimeWindow
  etd?: TimeWindow
  criticalTimeDiff?: number
  activation: RoomSwitch
  deactivation: RoomSwitch
  interval?: IntervalDraft
  /** Missing for all rooms. */
  settingGroupType?: RoomTypeKind
  /** Of any kind: those of another one wait until the member comes back to it. */
  roomTypeIDs: number[]
  activeRoutines: Record<number, RoutineDraft>
  /** Those that have been switched off here, for when the member switches them on again. */
  idleRoutines: Record<number, RoutineDraft>
}

const NEW_LABEL: Omit<LabelRecord, 'ID' | 'activationStatus'> = {
  name: '',
  color: '#ff7777',
  notifyOnManualAssignment: true,
  options: {},
}

const idsOf = (IDs: WireNumber[] | undefined) => toList(IDs).map(toNumber)

/**
 * A window needs both ends, and 0 counts as missing. '420' and '660' give { start: 420, end: 660
 * }, while '0' and '600' give no window at all.
 */
function windowOf(start: WireNumber | undefined, end: WireNumber | undefined): TimeWindow | undefined {
  const window = { start: toNumber(start), end: toNumber(end) }
  return window.start && window.end ? window : undefined
}

/**
 * Groups whose isPublic is not 1 drop out here, so they are also gone from the payload the next
 * time the label is saved.
 */
function roomSwitchOf(isAllowed: WireFlag, groupIDs: WireNumber[] | undefined, buttonText = ''): RoomSwitch {
  const groups = idsOf(groupIDs).map((ID) => storedGroup(ID))
  return { isAllowed: toFlag(isAllowed), groups: groups.filter(({ isPublic }) => isPublic === 1), buttonText }
}

/**
 * A step that is 0 or missing becomes 2. activatedByPMS follows from whether a list is stored, not
 * from its length: an empty list still switches it on, and problemOf then asks for an attribute in
 * a green option.
 */
function intervalOf(options: LabelOptions): IntervalDraft {
  return {
    intervalApplyType: options.intervalApplyType || 'cleanEvery',
    cleaningStep: toNumber(options.cleaningStep) || 2,
    skipWeekDays: toList(options.skipWeekDays),
    cleaningDays: toList(options.cleaningDays),
    skipDays: toFlag(options.skipDays),
    skipCleaningStep: toNumber(options.skipCleaningStep) || 2,
    activatedByPMS: Boolean(options.activePMSLabels),
    activePMSLabels: idsOf(options.activePMSLabels),
    cleaningDayLabels: idsOf(options.cleaningDayLabels),
    allowedLabels: idsOf(options.allowedLabels),
    activateChecklistOnSkippedDay: toFlag(options.activateChecklistOnSkippedDay),
  }
}

/**
 * One half is enough for a repeat: a step alone becomes 'daily', a type alone gets step 1. With
 * neither, the label does not repeat. The role "linenChange" counts in stay days whatever type is
 * stored.
 */
function repeatOf(
  { repeatStep, repeatType, repeatNextDate }: LabelOptions,
  role?: LabelRole,
): LabelDraft['repeat'] {
  if (!toNumber(repeatStep) && !repeatType) return undefined
  return {
    repeatStep: toNumber(repeatStep) || 1,
    repeatType: role === 'linenChange' ? 'stayDays' : (repeatType ?? 'daily'),
    repeatNextDate: toNumber(repeatNextDate) || undefined,
  }
}

export function draftOf(
  { editLabel, makeCopy, createRole, basicSettingsType }: EditLabelOptions,
  routines: readonly RoutineRecord[],
  roomTypes: readonly RoomType[],
): LabelDraft {
  const label = editLabel ?? { ...NEW_LABEL, role: createRole }
  const { options } = label
  const role = label.role || undefined
  // The stored IDs are those of room types, whereas payloadOf sends the IDs of the setting groups
  // within them. 'all' becomes an empty list, and payloadOf turns that back into 'all'.
  const roomTypeIDs = label.activeSettingGroups === 'all' ? [] : idsOf(label.activeSettingGroups)
  // The last picked ID that is still known decides the kind. If none is known, the kind stays
  // undefined, which stands for all rooms.
  const chosenKind = roomTypeIDs.flatMap((ID) => roomTypes.find((type) => type.ID === ID)?.kind ?? []).at(-1)

  const draft: LabelDraft = {
    ID: makeCopy ? undefined : editLabel?.ID,
    name: makeCopy ? `${label.name} (${t('copy', 'housekeeping')})` : label.name,
    color: label.color,
    role,
    priority: toNumber(label.priority) ? String(toNumber(label.priority)) : null,
    defaultCredits: toNumber(label.defaultCredits),
    createrType: label.createrType,
    createrID: label.createrID,
    notifyOnManualAssignment: toFlag(label.notifyOnManualAssignment),
    allowAllActivation: options.allowAllActivation,
    refreshAfter: toNumber(options.refreshAfter) || undefined,
    repeat: repeatOf(options, role),
    eta: windowOf(options.etaStart, options.etaEnd),
    etd: windowOf(options.etdStart, options.etdEnd),
    criticalTimeDiff: toNumber(options.criticalTimeDiff) || undefined,
    activation: roomSwitchOf(
      options.allowActivationForWorkUnit,
      options.allowedGroupsToActivate,
      options.activateButtonText,
    ),
    deactivation: roomSwitchOf(
      options.allowDeactivationForWorkUnit,
      options.allowedGroupsToDeactivate,
      options.deactivateButtonText,
    ),
    interval: role === 'interval' || role === 'greenOption' ? intervalOf(options) : undefined,
    settingGroupType: basicSettingsType === 'ppm' ? 'assets' : chosenKind,
    roomTypeIDs,
    activeRoutines: Object.fromEntries(
      Object.entries(label.activeRoutines ?? {}).map(([ID, stored]) => [ID, routineDraftOf(stored)]),
    ),
    idleRoutines: {},
  }

  // New interval and green option labels start with all routines switched on. An edited or copied
  // label keeps what it has stored, as editLabel is set for both.
  if (!editLabel && draft.interval) {
    // Both routine maps are still empty here, so toggling can only switch a routine on. The role
    // is already in the draft, which newRoutine needs.
    for (const { ID } of routines) toggleRoutine(draft, ID)
    draft.interval.activatedByPMS = role === 'greenOption'
    if (role === 'greenOption') draft.color = '#38cf38'
  }
  return draft
}

/**
 * The role goes along with the switches because it limits which conditions a label may have: a new
 * "interval" label ends up with 'stay' alone.
 */
function newRoutine(role: LabelRole | undefined): RoutineDraft {
  const routine = routineDraftOf()
  setSwitches(routine, { checkin: true, stay: true, commonArea: true }, role)
  return routine
}

/**
 * A routine stands in at most one of the two maps. Switching 11 off moves its draft to
 * idleRoutines; switching it on again brings that same draft back, and a new one is made only if
 * none was waiting.
 */
export function toggleRoutine(draft: LabelDraft, routineID: number): void {
  const { [routineID]: active, ...activeOnes } = draft.activeRoutines
  const { [routineID]: idle, ...idleOnes } = draft.idleRoutines
  draft.activeRoutines = active ? activeOnes : { ...activeOnes, [routineID]: idle ?? newRoutine(draft.role) }
  draft.idleRoutines = active ? { ...idleOnes, [routineID]: active } : idleOnes
}

/** Those on offer for the kind of rooms. Maintenance has no kinds: its labels go on rooms, areas and assets alike. */
export const offeredOf = ({ settingGroupType }: LabelDraft, roomTypes: readonly RoomType[]) =>
  roomTypes.filter(({ kind }) => settingGroupType === 'assets' || kind === settingGroupType)

/**
 * IDs of another kind stay in roomTypeIDs but do not count as chosen. Without a kind nothing is on
 * offer, so the result is empty.
 */
export const chosenOf = (draft: LabelDraft, roomTypes: readonly RoomType[]) =>
  offeredOf(draft, roomTypes).filter(({ ID }) => draft.roomTypeIDs.includes(ID))

/**
 * Leaves roomTypeIDs alone, so the picks of the former kind come back with it. The switches are
 * set anew for the active routines; an undefined kind gets the same ones as 'rooms'.
 */
export function toggleActiveRoomTypes(draft: LabelDraft, kind: RoomTypeKind | undefined): void {
  draft.settingGroupType = kind
  const switches: Switches = kind === 'commonAreas' ? { commonArea: true } : { checkin: true, stay: true }
  for (const routine of Object.values(draft.activeRoutines)) setSwitches(routine, switches, draft.role)
}
