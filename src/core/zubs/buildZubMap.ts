/*
 * Turns four server answers into one map of zubs by ID. Zubs and their member placeholders come
 * first, because each group is then counted against the members of its own zub. IDs become numbers
 * on the way, since the server may send them as text.
 */
import { type MemberEntry, toMembership, type WireMembership } from '@/core/members/records'
import { isRecord, readEach, toList, toNumber, toText, withoutNulls, type WireNumber } from '@/lib/wire'
import type { BaseData } from './api'
import type { GroupRecord, WireGroup, WireZub, ZubMap, ZubRecord } from './records'

export type IdLists = Record<number, number[]>

/** Joins the separate answers into zubs with their groups and with a placeholder for every member. */
export function buildZubMap(data: BaseData): ZubMap {
  const map: ZubMap = {}

  for (const zub of readEach(data['zub.json'].zubs, toZub)) {
    for (const entry of readEach(data['zub2user.json'].zub2user?.[zub.ID], toPlaceholder)) {
      zub.users[entry.ID] = entry
    }
    map[zub.ID] = zub
  }

  const groups = readEach(data['group.json'].groups, (wire) =>
    countGroup(
      wire,
      toList(data['group2user.json'].group2user?.[wire.ID]),
      map[toNumber(wire.zubID)]?.users ?? {},
    ),
  )
  // A group whose zub is not in the map is dropped here; until then it was counted against no
  // members.
  for (const group of groups) {
    const zub = map[group.zubID]
    if (zub) zub.groups[group.ID] = group
  }
  return map
}

function toZub(wire: WireZub): ZubRecord {
  // The raw fields are spread first, so that the normalised ones below replace them.
  return {
    ...withoutNulls(wire),
    ID: toNumber(wire.ID),
    name: toText(wire.name),
    products: toList(wire.products),
    tmTools: toList(wire.tmTools).filter(isRecord),
    users: {},
    groups: {},
  }
}

function toPlaceholder(wire: WireMembership): MemberEntry {
  return {
    ID: toNumber(wire.userID),
    name: '',
    isDummy: true,
    homezubID: toNumber(wire.homezubID),
    ...toMembership(wire),
  }
}

export function toIdLists(wire: Record<string, WireNumber[]> | null | undefined): IdLists {
  return Object.fromEntries(Object.entries(wire ?? {}).map(([id, list]) => [id, toList(list).map(toNumber)]))
}

function countGroup(wire: WireGroup, memberIDs: WireNumber[], users: ZubRecord['users']): GroupRecord {
  // An ID without a placeholder in the zub drops out: [4, "7", 9] with only users 4 and 7 known
  // gives two members.
  const members = memberIDs.flatMap((id) => users[toNumber(id)] ?? [])
  const userStatesCount: Record<string, number> = {}
  // A member with two states counts under both, so these counts can add up to more than
  // `userCount`.
  for (const state of members.flatMap((member) => member.states ?? [])) {
    userStatesCount[state] = (userStatesCount[state] ?? 0) + 1
  }
  return {
    ...wire,
    ID: toNumber(wire.ID),
    name: toText(wire.name),
    zubID: toNumber(wire.zubID),
    isPublic: toNumber(wire.isPublic),
    userCount: members.length,
    externalUserCount: members.filter((member) => member.isExternal).length,
    userStatesCount,
  }
}
