/*
 * Reads a hotel's set-up state for one day and turns the loose numbers, flags and lists of the
 * answer into plain ones. `getSetupState` sends the request and passes what comes back through the
 * success check and then `toSetupState`, which converts the routines first because the daily steps
 * are filtered by them. Entries that cannot be read are left out one by one, whereas missing step
 * lists make the whole conversion throw. The queries at the end work on the converted state and
 * also accept `undefined`, for a state that has not been read yet.
 */
import { getDateTextFromSeconds } from '@/core/dates/dateTexts'
import { ajax } from '@/core/http/ajax'
import { ensureSuccess } from '@/core/http/answers'
import type { UpdatingPromise } from '@/lib/DeferredWithUpdate'
import { readEach, toFlag, toList, toNumber, type WireFlag, type WireList, type WireNumber } from '@/lib/wire'
import type { BasicSettingsType } from '../variant'
import { toLabel, type LabelRecord, type WireLabel } from './labelRecord'

export interface RoutineRecord {
  ID: number
  name: string
  /** "housekeeping", "inspection", "guestService", "ppm" or another kind. */
  type: string
  enabled: boolean
  group?: string
  /** 0 when no routine follows. */
  followUpID: number
}

interface SetupStepRecord {
  name: string
  /**
   * Missing, never 0, for a step that belongs to no routine.
   */
  routineID?: number
  group?: string
}

export interface DailyStepGroupRecord {
  group: string
  /** Without the steps of routines that are switched off. */
  steps: SetupStepRecord[]
  involvedRoutineTypes: string[]
  /**
   * Taken over as sent: unlike `steps`, this may still name a routine that is switched off.
   */
  involvedRoutines: number[]
  /**
   * The first routine among the steps that are left, so never one that is switched off. Missing if
   * no step has a routine.
   */
  firstRoutineID?: number
}

type BasicFlag =
  | 'disableOutOfServiceCleaning'
  | 'disableOutOfOrderCleaning'
  | 'hideStartCleaningButton'
  | 'hideStartInspectingButton'
  | 'forceMobileTagIfAvailable'
  | 'allowNoCleaningStatus'
  | 'hideTraces'
  | 'hideGuestNotes'
  | 'hideGuestName'
  | 'enableWorkTimeButtons'
  | 'enableBreakTimeButtons'
  | 'activateShiftOption'
  | 'showUnassignedInOverview'
  | 'deactivateWorkAllocation'
  | 'enableCommonAreas'

/** A flag that the zub has never set is missing, which is not always the same as off. */
export interface BasicSettings extends Partial<Record<BasicFlag, boolean>> {
  /** "u_<member ID>" and "g_<group ID>". */
  allowEditMeasurements?: string[]
}

/** The variant word by routine kind, `miniWork` for extra work, and `default`. */
export type WordingRecord = Partial<Record<string, string>>

interface HousekeepingSettingsRecord {
  basicSettings: BasicSettings
  /**
   * Laid over `defaultColors` when the palette is built, so a colour given here wins.
   */
  colorSettings?: Record<string, string>
  /** By work status or setting condition. */
  wording?: Partial<Record<string, WordingRecord>>
  creditsWording?: string
}

export interface SetupStateRecord {
  oneTimeSetupSteps: SetupStepRecord[]
  /** Missing until the set-up has been begun. */
  oneTimeSetupStepsDone?: SetupStepRecord[]
  dailySetupSteps: DailyStepGroupRecord[]
  dailySetupStepsDone: SetupStepRecord[]
  settings: HousekeepingSettingsRecord
  /**
   * While these are missing, `qvFinishSetup` stays with its starting palette, even if there are
   * `colorSettings`.
   */
  defaultColors?: Record<string, string>
  routines: RoutineRecord[]
  labels: LabelRecord[]
  ableToSendRoomstatusToPms: boolean
}

export interface WireRoutine extends Pick<RoutineRecord, 'name' | 'type' | 'group'> {
  ID: WireNumber
  enabled: WireFlag
  followUpID?: WireNumber | null
}

interface WireStep {
  name: string
  routineID?: WireNumber | null
  group?: string | null
}

export interface WireSetupState {
  success: boolean
  oneTimeSetupSteps: WireList<WireStep>
  oneTimeSetupStepsDone?: WireList<WireStep>
  dailySetupSteps: WireList<{
    group: string
    steps: WireList<WireStep>
    involvedRoutineTypes?: string[]
    involvedRoutines?: WireNumber[]
  }>
  dailySetupStepsDone?: WireList<WireStep>
  settings?: Omit<HousekeepingSettingsRecord, 'basicSettings'> & {
    basicSettings?: Partial<Record<BasicFlag, WireFlag>> & Pick<BasicSettings, 'allowEditMeasurements'>
  }
  defaultColors?: Record<string, string>
  routines?: WireList<WireRoutine>
  labels?: WireList<WireLabel>
  ableToSendRoomstatusToPms?: WireFlag
}

export function toRoutine(wire: WireRoutine): RoutineRecord {
  const { ID, enabled, followUpID } = wire
  // The converted fields must follow the spread, or the raw ones would replace them. ID "2" with
  // enabled "0" becomes 2 and false.
  return { ...wire, ID: toNumber(ID), enabled: toFlag(enabled), followUpID: toNumber(followUpID) }
}

function toStep({ name, routineID, group }: WireStep): SetupStepRecord {
  // Turns 0 and an empty text into a missing value, so that a search for a step with a routine
  // passes over them.
  return { name, routineID: toNumber(routineID) || undefined, group: group || undefined }
}

function toSettings(wire: WireSetupState['settings']): HousekeepingSettingsRecord {
  // The one entry that is a list is taken out first, since all the rest go through `toFlag`.
  const { allowEditMeasurements, ...wireFlags } = wire?.basicSettings ?? {}
  // A flag sent as null is dropped and so stays missing, while "0" becomes false. Readers can then
  // tell "never set" from "off".
  const given = Object.entries(wireFlags).filter(([, value]) => value !== null)
  const flags = Object.fromEntries(given.map(([name, value]) => [name, toFlag(value)]))
  // Even if the server sends no settings, this gives an object with `basicSettings`, so readers
  // need not check for it.
  return { ...wire, basicSettings: { ...flags, allowEditMeasurements: toList(allowEditMeasurements) } }
}

function toSetupState(wire: WireSetupState): SetupStateRecord {
  const { oneTimeSetupSteps, oneTimeSetupStepsDone, dailySetupSteps } = wire
  // An empty array passes; only a list that is absent or null, or another falsy value, is refused.
  if (!oneTimeSetupSteps || !dailySetupSteps) throw new Error('The set-up state lacks its steps')
  const routines = readEach(wire.routines, toRoutine)
  // A step without a routine, or with one that the answer does not list, is not off and stays.
  const isOff = (step: SetupStepRecord) =>
    routines.some(({ ID, enabled }) => ID === step.routineID && !enabled)
  return {
    oneTimeSetupSteps: readEach(oneTimeSetupSteps, toStep),
    oneTimeSetupStepsDone: oneTimeSetupStepsDone ? readEach(oneTimeSetupStepsDone, toStep) : undefined,
    dailySetupSteps: readEach(dailySetupSteps, (daily) => {
      // Filtered before `firstRoutineID` is looked up. With steps 2 and 1, and routine 2 off, only
      // step 1 is left and the first routine is 1.
      const steps = readEach(daily.steps, toStep).filter((step) => !isOff(step))
      return {
        group: daily.group,
        steps,
        involvedRoutineTypes: toList(daily.involvedRoutineTypes),
        involvedRoutines: toList(daily.involvedRoutines).map(toNumber),
        firstRoutineID: steps.find((step) => step.routineID)?.routineID,
      }
    }),
    dailySetupStepsDone: readEach(wire.dailySetupStepsDone, toStep),
    settings: toSettings(wire.settings),
    defaultColors: wire.defaultColors,
    routines,
    labels: readEach(wire.labels, toLabel),
    ableToSendRoomstatusToPms: toFlag(wire.ableToSendRoomstatusToPms),
  }
}

interface SetupKey {
  day: number
  zubID: number
  type: BasicSettingsType
}

const URL = 'housekeeping/getSetupState.json'

/**
 * What the phone holds first, unless `anew`, then what the server has. That of another day will do until then: wording,
 * colours, routines and labels seldom change.
 */
export function getSetupState(
  { day, zubID, type }: SetupKey,
  { anew }: { anew: boolean },
): UpdatingPromise<SetupStateRecord> {
  // The name holds the variant and the hotel but not the day, which is why an answer kept on one
  // day is found on the next. Adding the day would end that; leaving out the variant would mix
  // housekeeping with maintenance.
  const request = ajax<WireSetupState>(URL, { place: { name: `${URL}/${type}/${zubID}`, of: '' } })
  const body = { day: getDateTextFromSeconds(day), zubID, type }
  return (anew ? request.repostc(body) : request.postc(body)).map((answer) =>
    toSetupState(ensureSuccess(answer)),
  )
}

/** Whether a finished cleaning is inspected. */
export const isInspecting = (state: SetupStateRecord | undefined): boolean =>
  defaultRoutineOf(state, 'inspection')?.enabled ?? false

/** Of two routines of a type the later one counts. */
export function defaultRoutineOf(
  state: SetupStateRecord | undefined,
  type: string,
): RoutineRecord | undefined {
  // Whether it is enabled plays no part here. If an inspection routine that is on is followed by
  // one that is off, the latter is returned and `isInspecting` is false.
  return state?.routines.findLast((routine) => routine.type === type)
}

/**
 * Labels that are "new" or "deactivated" are left out. Each call makes a new array, so compare the
 * entries, not the arrays.
 */
export const activeLabels = (state: SetupStateRecord | undefined): LabelRecord[] =>
  state?.labels.filter(({ activationStatus }) => activationStatus === 'activated') ?? []
