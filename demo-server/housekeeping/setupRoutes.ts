/*
 * Answers the requests for setup data: the setup state, routines, sections, units and setting
 * groups. The handlers fetch the state for each request, narrow it to the zub asked for and
 * convert routines and units to their wire form. They only read. Setting groups are not stored but
 * computed from routines, room types, units and labels on each request.
 */
import type { WireSetupState } from '@/common/housekeeping/setup/setupState'
import type { SettingGroupsAnswer } from '@/housekeeping/resources/settingGroups'
import type { Api } from '../api'
import { dayOfText } from '../clock'
import { zubOf } from '../hotel/hotel'
import { ZUB } from '../hotel/ids'
import type { DemoLabel } from './model'
import { DEFAULT_COLORS } from './seed/setup'
import { ROOM_TYPES } from './seed/units'
import { housekeepingOf, variantIn } from './state'
import { routineToWire, unitToWire } from './toWire'

/**
 * A label without chosen groups, or with an empty list, applies everywhere. The seeded labels have
 * empty lists.
 */
const appliesTo = ({ activeSettingGroups: chosen }: DemoLabel, superSettingGroupID: number) =>
  !Array.isArray(chosen) || !chosen.length || chosen.includes(superSettingGroupID)

export function setupRoutes(api: Api): void {
  // A function and not a value, so the state is asked for when a request comes and not when the
  // routes are attached.
  const state = () => housekeepingOf(api.demo)
  const routinesOf = (zubID: number) => state().routines.filter((routine) => routine.zubID === zubID)

  api.post('housekeeping/getSetupState.json', ({ body }): WireSetupState => {
    dayOfText(body.text('day'))
    const zubID = zubOf(api.demo, body.number('zubID')).ID
    const variant = variantIn(body, 'type')
    const routines = routinesOf(zubID).filter((routine) => routine.variant === variant)
    // The same steps are reported as due and as done, so the daily setup counts as finished. A
    // disabled routine, such as the resort's inspection, still has a step and a type but is
    // missing from involvedRoutines.
    const steps = routines.map(({ ID }) => ({ name: 'workAllocation', routineID: String(ID) }))
    return {
      success: true,
      oneTimeSetupSteps: [{ name: 'labels' }],
      oneTimeSetupStepsDone: [{ name: 'labels' }],
      dailySetupSteps: [
        {
          group: variant,
          steps,
          involvedRoutineTypes: routines.map(({ type }) => type),
          involvedRoutines: routines.filter(({ enabled }) => enabled).map(({ ID }) => String(ID)),
        },
      ],
      dailySetupStepsDone: steps,
      settings: { basicSettings: state().settings[zubID]?.[variant] },
      defaultColors: DEFAULT_COLORS,
      routines: routines.map(routineToWire),
      labels: state().labels.filter((label) => label.zubID === zubID && label.variant === variant),
      ableToSendRoomstatusToPms: false,
    }
  })

  api.get('api/dataAvailability/confirmCount', ({ query }) => ({
    success: true,
    count: query.number('zubID') === ZUB.city ? 2 : 0,
  }))

  // Each routine's own variant is passed as the fallback, so a request that names no type gets the
  // routines of both variants.
  api.post('housekeeping/routines.json', ({ body }) => ({
    success: true,
    routines: routinesOf(body.number('zubID'))
      .filter(({ variant }) => variant === body.text('basicSettingsType', variant))
      .map(routineToWire),
  }))

  // A zub without sections gives an empty list and still succeeds.
  api.post('housekeeping/workSections.json', ({ body }) => ({
    success: true,
    workSections: state().sections.filter(({ zubID }) => zubID === body.number('zubID')),
  }))

  api.get('work-units', ({ query }) => ({
    success: true,
    workUnits: state()
      .units.filter(({ zubID }) => zubID === query.number('zubID'))
      .map(unitToWire),
  }))

  // Pairs each routine of the zub with each room type and keeps the pairs that have units. A
  // standard room therefore has a group for cleaning, one for inspection and one for maintenance.
  api.post('housekeeping/settingGroup/getAll', ({ body }): SettingGroupsAnswer => {
    const zubID = body.number('zubID')
    const settingGroups = routinesOf(zubID).flatMap((routine) =>
      ROOM_TYPES.flatMap(([roomType, name]) => {
        // The same sum as in the seeded units; the two have to change together.
        const superSettingGroupID = zubID * 10 + roomType
        const workUnits = state().units.filter((unit) => unit.superSettingGroupID === superSettingGroupID)
        // The first unit speaks for the whole group, which works because the units of a room type
        // are of one kind.
        const isPlant = workUnits[0]?.type === 'asset'
        // Returning an empty list drops the pair from the flattened result: room types the zub
        // does not have, and plant for anything but maintenance.
        if (!workUnits.length || (isPlant && routine.variant !== 'ppm')) return []
        // Labels are looked up by these names. The safety check is active for commonArea alone, so
        // the maintenance groups of rooms list no labels.
        const conditions =
          workUnits[0]?.roomType === 'room' ? ['checkin', 'stay', 'checkout'] : ['commonArea']
        // Room type 1 of zub 1 with routine 12 gives 11 * 100 + 12 = 1112. Routine IDs have to
        // stay below 100 for these to remain distinct.
        return {
          ID: superSettingGroupID * 100 + routine.ID,
          name,
          superSettingGroupID,
          routineID: routine.ID,
          activationStatus: 'activated',
          assetTypeID: isPlant ? 1 : null,
          workUnits: workUnits.map(({ ID }) => ({ ID })),
          workSettings: conditions.map((settingCondition) => ({
            settingCondition,
            labelSettings: state()
              .labels.filter((label) => label.activeRoutines?.[routine.ID]?.[settingCondition])
              .filter((label) => appliesTo(label, superSettingGroupID))
              .map(({ ID }) => ({ labelID: ID })),
          })),
        }
      }),
    )
    return { success: true, settingGroups }
  })
}
