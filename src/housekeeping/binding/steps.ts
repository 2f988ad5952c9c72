import { isFromPms, type LabelRecord } from '@/common/housekeeping/setup/labelRecord'
import {
  defaultRoutineOf,
  type DailyStepGroupRecord,
  type SetupStateRecord,
  type SetupStepRecord,
} from '@/common/housekeeping/setup/setupState'

export function includesStep(steps: readonly SetupStepRecord[] | undefined, step: SetupStepRecord): boolean {
  const { name, routineID, group } = step
  return (
    steps?.some((one) => one.name === name && one.routineID === routineID && one.group === group) ?? false
  )
}

/** The last daily group with a step of the default cleaning or inspection routine. */
export function standardGroupOf(state: SetupStateRecord): DailyStepGroupRecord | undefined {
  const routineIDs = ['housekeeping', 'inspection'].flatMap((type) => defaultRoutineOf(state, type)?.ID ?? [])
  return state.dailySetupSteps.findLast(({ steps }) =>
    steps.some(({ routineID = 0 }) => routineIDs.includes(routineID)),
  )
}

/** The daily group with that key, else the standard one, else the first. */
export function stepGroupOf(state: SetupStateRecord, key?: string): DailyStepGroupRecord | undefined {
  const groups = state.dailySetupSteps
  return groups.findLast(({ group }) => group === key) ?? standardGroupOf(state) ?? groups[0]
}

export const isTask = ({ role }: LabelRecord) => !role || role === 'refresh' || role === 'linenChange'

const LABEL_KINDS = {
  pms: isFromPms,
  housekeepingTasks: isTask,
  workPrioritization: (label: LabelRecord) => !isTask(label) && label.role !== 'interval',
  stayoverCleanings: (label: LabelRecord) => label.role === 'interval',
}

export type LabelKind = keyof typeof LABEL_KINDS

/** Whether labels, of that kind if one is given, still wait to be set up. */
export function hasNewLabels(labels: readonly LabelRecord[], kind?: LabelKind): boolean {
  return labels.some((label) => label.activationStatus === 'new' && (!kind || LABEL_KINDS[kind](label)))
}
