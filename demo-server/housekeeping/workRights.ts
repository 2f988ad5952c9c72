/*
 * Works out how a member stands to a work: in which roles, and which labels they may switch on or
 * off there. Both answers are computed from the current state at each call and change nothing.
 */
import { memberOf } from '../hotel/hotel'
import type { Demo } from '../state'
import type { DemoLabel, DemoWork } from './model'
import { housekeepingOf } from './state'

export function rolesOn(work: DemoWork, userID: number): string[] {
  return [
    work.userID === userID ? 'recipient' : [],
    work.observerIDs.includes(userID) ? 'observer' : [],
  ].flat()
}

/** The labels that a member's groups may switch on a work. */
export function switchableLabels(demo: Demo, work: DemoWork, userID: number) {
  const { groupIDs } = memberOf(demo, userID)
  // Group IDs are compared as numbers, whatever form the label's options hold them in. A label
  // whose options name no groups can be switched by nobody.
  const isIn = (groups: unknown[] = []) => groups.some((ID) => groupIDs.includes(Number(ID)))
  const isOn = ({ ID }: DemoLabel) => work.entries.some(({ labelIDs }) => labelIDs.includes(ID))
  const isStay = work.entries.some(({ condition }) => condition === 'stay')
  const labels = housekeepingOf(demo)
    .labels.filter(
      (label) => label.activationStatus === 'activated' && label.activeRoutines?.[work.routine.ID],
    )
    .filter(({ role }) => role !== 'greenOption' || isStay)
  // A label lands in one list at most, as it is either on or off; being on in a single entry is
  // enough.
  return {
    activateableLabels: labels.filter((label) => !isOn(label) && isIn(label.options.allowedGroupsToActivate)),
    deactivateableLabels: labels.filter(
      (label) => isOn(label) && isIn(label.options.allowedGroupsToDeactivate),
    ),
  }
}
