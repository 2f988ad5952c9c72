import type { GroupRecord, WireGroup } from '@/core/zubs/records'
import { zubs } from '@/core/zubs/zubs'
import { toList, toNumber } from '@/lib/wire'
import type { ConnectAnswer } from './profileApi'

/** A member's groups in another zub. */
export interface Connection {
  zubID: number
  offered: GroupRecord[]
  chosen: GroupRecord[]
  /** Cleared when a new member is to be activated there, which takes a group. */
  selectConnect: boolean
}

function toGroup(wire: WireGroup): GroupRecord {
  const numbers = { ID: toNumber(wire.ID), zubID: toNumber(wire.zubID), isPublic: toNumber(wire.isPublic) }
  // The answer does not count members. Of the member's own zubs the session knows them.
  const { userCount = 0, externalUserCount = 0, userStatesCount = {} } = zubs.getGroup(numbers.ID) ?? {}
  return { userCount, externalUserCount, userStatesCount, ...wire, ...numbers }
}

export function toConnections(
  { connectClearances, groupsByZub }: ConnectAnswer,
  groupIDs: readonly number[],
): Connection[] {
  return Object.entries(connectClearances ?? {}).map(([zubID, stored]) => {
    const clearances = stored ?? {}
    const groups = toList(groupsByZub?.[zubID]).map(toGroup)
    const chosen = groups.filter(({ ID, isPublic }) => isPublic === 1 && groupIDs.includes(ID))
    const hasPlace = (ID: number) => ID in clearances && String(clearances[ID]) !== '0'
    // A full group still has the place that the member holds.
    const offered = groups.filter((group) => hasPlace(group.ID) || chosen.includes(group))
    return { zubID: toNumber(zubID), offered, chosen, selectConnect: true }
  })
}

/** The IDs of the chosen groups, by zub. */
export type ChosenGroups = Record<number, readonly number[]>

export const chosenGroupsOf = (connections: readonly Connection[]): ChosenGroups =>
  Object.fromEntries(connections.map(({ zubID, chosen }) => [zubID, chosen.map(({ ID }) => ID)]))

/** `stored` is what the server has. */
export function connectionChanges({ zubID, chosen }: Connection, stored: ChosenGroups) {
  const groups = chosen.map(({ ID }) => ID)
  const had = stored[zubID] ?? []
  return {
    groups,
    addedGroups: groups.filter((ID) => !had.includes(ID)),
    removedGroups: had.filter((ID) => !groups.includes(ID)),
  }
}
