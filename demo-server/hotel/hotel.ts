import type { LockState } from '@/core/zubs/api'
import { refuse } from '../refusals'
import { defineState, type Demo } from '../state'
import { type DemoGroup, seedGroups } from './groups'
import { type DemoMember, seedMembers } from './members'
import { type Grants, grantsByRole } from './rights'
import { type DemoZub, seedZubs } from './zubs'

export interface Hotel {
  zubs: DemoZub[]
  groups: DemoGroup[]
  members: Map<number, DemoMember>
  /** Zubs that only admit approved devices, by ID. */
  lockedZubs: Record<number, LockState>
}

export const hotelOf = defineState<Hotel>((demo) => ({
  zubs: seedZubs(),
  groups: seedGroups(),
  members: new Map(seedMembers(demo.options).map((member) => [member.ID, member])),
  lockedZubs: {},
}))

export function memberOf(demo: Demo, userID: number): DemoMember {
  return hotelOf(demo).members.get(userID) ?? refuse('member not found')
}

export function zubOf(demo: Demo, zubID: number): DemoZub {
  return hotelOf(demo).zubs.find(({ ID }) => ID === zubID) ?? refuse('zub not found')
}

/** The zubs in which the member is active. */
export function zubIDsOf(member: DemoMember): number[] {
  return member.memberships.filter(({ isActivated }) => isActivated).map(({ zubID }) => zubID)
}

/** The active members of a zub. */
export function membersOfZub(demo: Demo, zubID: number): DemoMember[] {
  return [...hotelOf(demo).members.values()].filter((member) => zubIDsOf(member).includes(zubID))
}

export function membersOfGroup(demo: Demo, groupID: number): DemoMember[] {
  return [...hotelOf(demo).members.values()].filter(({ groupIDs }) => groupIDs.includes(groupID))
}

/** Whether the member may report on the area, or on any if none is named. */
export function mayReport(member: DemoMember, zubID: number, area?: string): boolean {
  const areas = area ? [area] : Object.keys(grantsByRole[member.role])
  return areas.some((one) => hasRight(member, zubID, one, 'report'))
}

export function hasRight(member: DemoMember, zubID: number, area: string, action: string): boolean {
  const grants: Grants = grantsByRole[member.role]
  return zubIDsOf(member).includes(zubID) && (grants[area]?.includes(action) ?? false)
}
