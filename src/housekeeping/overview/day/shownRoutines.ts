import {
  defaultRoutineOf,
  type DailyStepGroupRecord,
  type RoutineRecord,
  type SetupStateRecord,
} from '@/common/housekeeping/setup/setupState'
import type { BasicSettingsType } from '@/common/housekeeping/variant'

/** The routine groups that the overview shows. */
export interface ShownRoutines {
  groups: string[]
  routines: RoutineRecord[]
  /** The default cleaning and inspection routines, where they belong to the group. */
  housekeepingID?: number
  inspectionID?: number
}

/** The last daily group with a step of the default cleaning or inspection routine. */
function standardGroupOf(state: SetupStateRecord): DailyStepGroupRecord | undefined {
  const routineIDs = ['housekeeping', 'inspection'].flatMap((type) => defaultRoutineOf(state, type)?.ID ?? [])
  return state.dailySetupSteps.findLast(({ steps }) =>
    steps.some(({ routineID = 0 }) => routineIDs.includes(routineID)),
  )
}

/** Maintenance has a routine for each kind of work, in groups of their own, and one overview for them all. */
export function shownRoutinesOf(state: SetupStateRecord, variant: BasicSettingsType): ShownRoutines {
  const { routines } = state
  if (variant === 'ppm') {
    return { groups: [...new Set(routines.flatMap(({ group }) => group || []))], routines }
  }

  const group = standardGroupOf(state)?.group ?? routines.find((routine) => routine.group)?.group
  const IDs = state.dailySetupSteps.flatMap((daily) => (daily.group === group ? daily.involvedRoutines : []))
  const defaultID = (type: string) => IDs.find((ID) => ID === defaultRoutineOf(state, type)?.ID)
  return {
    groups: group ? [group] : [],
    routines: routines.filter(({ ID }) => IDs.includes(ID)),
    housekeepingID: defaultID('housekeeping'),
    inspectionID: defaultID('inspection'),
  }
}
