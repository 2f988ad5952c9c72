import { toMembership } from '@/core/members/records'
import { toList, toNumber, type WireNumber } from '@/lib/wire'
import type { BaseData } from './api'
import type { GroupRecord, WireGroup, ZubMap, ZubRecord } from './records'

export type IdLists = Record<number, number[]>

/** Joins the separate answers into zubs with their groups and with a placeholder for every member. */
export function buildZubMap(data: BaseData): ZubMap {
  const map: ZubMap = {}

  for (const wire of toList(data['zub.json'].zubs)) {
    const zub: ZubRecord = {
      ...wire,
      ID: toNumber(wire.ID),
      products: toList(wire.products),
      users: {},
      groups: {},
    }
    for (const entry of toList(data['zub2user.json'].zub2user?.[zub.ID])) {
      const ID = toNumber(entry.userID)
      zub.users[ID] = {
        ID,
        name: '',
        isDummy: true,
        homezubID: toNumber(entry.homezubID),
        ...toMembership(entry),
      }
    }
    map[zub.ID] = zub
  }

  for (const wire of toList(data['group.json'].groups)) {
    const zub = map[toNumber(wire.zubID)]
    if (!zub) continue
    const group = countGroup(wire, toList(data['group2user.json'].group2user?.[wire.ID]), zub)
    zub.groups[group.ID] = group
  }
  return map
}

export function toIdLists(wire: Record<string, WireNumber[]> | undefined): IdLists {
  return Object.fromEntries(Object.entries(wire ?? {}).map(([id, list]) => [id, toList(list).map(toNumber)]))
}

function countGroup(wire: WireGroup, memberIDs: WireNumber[], zub: ZubRecord): GroupRecord {
  const members = memberIDs.flatMap((id) => zub.users[toNumber(id)] ?? [])
  const userStatesCount: Record<string, number> = {}
  for (const state of members.flatMap((member) => member.states ?? [])) {
    userStatesCount[state] = (userStatesCount[state] ?? 0) + 1
  }
  return {
    ...wire,
    ID: toNumber(wire.ID),
    zubID: zub.ID,
    isPublic: toNumber(wire.isPublic),
    userCount: members.length,
    externalUserCount: members.filter((member) => member.isExternal).length,
    userStatesCount,
  }
}
