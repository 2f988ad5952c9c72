import { isActive, type MemberEntry } from '@/core/members/records'
import type { GroupRecord } from '@/core/zubs/records'
import { zubs } from '@/core/zubs/zubs'
import { isRecord, toFlag, toList, toNumber, type WireFlag, type WireNumber } from '@/lib/wire'
import { isDeletedGroup } from '../groups/groups'
import { isGroup, type RecipientEntry } from './recipientEntry'

/** Who an item is for, as the server takes it. */
export interface RecipientSet {
  user: number[]
  group: number[]
  all?: boolean
}

/** Answers name the groups `group` or `groups`. */
export interface WireRecipientSet {
  user?: readonly WireNumber[] | null
  group?: readonly WireNumber[] | null
  groups?: readonly WireNumber[] | null
  all?: WireFlag
}

/** The server may write a list of entries as a map. A set would then seem to name nobody. */
const isEntry = (value: unknown): value is RecipientEntry => isRecord(value) && 'recipientID' in value

/** Settles either form that answers use, and an empty map that arrives as `[]`. */
export function toRecipientSet(wire: WireRecipientSet | RecipientEntry[]): Required<RecipientSet> {
  const values: unknown[] = Object.values(wire)
  const entries = values.filter(isEntry)
  if (!Array.isArray(wire) && !entries.length) {
    const { user, group, groups, all } = wire
    return {
      user: toList(user).map(toNumber),
      group: toList(groups ?? group).map(toNumber),
      all: toFlag(all),
    }
  }
  const idsOf = (groups: boolean) =>
    entries
      .filter(({ recipientType }) => isGroup(recipientType) === groups)
      .map(({ recipientID }) => toNumber(recipientID))
  return { user: idsOf(false), group: idsOf(true), all: false }
}

interface ReadOptions {
  onAll?: () => void
  activeOnly?: boolean
  zubID?: number
}

/** The groups, then the members of a set. Unknown ones and deleted groups are left out. */
export function jsonToRecipients(
  wire: WireRecipientSet,
  { onAll, activeOnly, zubID }: ReadOptions = {},
): (GroupRecord | MemberEntry)[] {
  const { user, group, all } = toRecipientSet(wire)
  if (all) onAll?.()
  return [
    ...group.flatMap((ID) => zubs.getGroup(ID, zubID) ?? []).filter((record) => !isDeletedGroup(record)),
    ...user
      .flatMap((ID) => zubs.getUser(ID, zubID) ?? [])
      .filter((record) => !activeOnly || isActive(record)),
  ]
}

/** A placeholder for a group that this phone does not know. */
export const storedGroup = (ID: number, zubID?: number): GroupRecord =>
  zubs.getGroup(ID, zubID) ??
  zubs.getGroup(ID) ?? {
    ID,
    zubID: zubID ?? 0,
    name: '',
    isPublic: 1,
    userCount: 0,
    externalUserCount: 0,
    userStatesCount: {},
  }

/** The same for a member. Their name is looked up where they are shown. */
export const storedMember = (ID: number, zubID?: number): MemberEntry =>
  zubs.getUser(ID, zubID) ?? zubs.getUser(ID) ?? { ID, name: '', homezubID: 0, isActivated: 0, isDummy: true }

/**
 * As `jsonToRecipients`, for a form that sends the set back. Whoever this phone does not know, or not in that zub,
 * stays in it: left out, they would be erased by the next save.
 */
export function storedRecipients(
  wire: WireRecipientSet,
  { zubID }: Pick<ReadOptions, 'zubID'> = {},
): (GroupRecord | MemberEntry)[] {
  const { user, group } = toRecipientSet(wire)
  return [
    ...group.map((ID) => storedGroup(ID, zubID)).filter((record) => !isDeletedGroup(record)),
    ...user.map((ID) => storedMember(ID, zubID)),
  ]
}

/** Only groups have `meta` or `isPublic`. A group without a colour may lack `meta`, and is no member for that. */
export function recipientsToJson(
  records: readonly { ID: WireNumber; meta?: unknown; isPublic?: unknown }[],
  all = false,
): RecipientSet {
  if (all) return { user: [], group: [], all: true }
  const set: RecipientSet = { user: [], group: [] }
  for (const { ID, meta, isPublic } of records) {
    set[meta === undefined && isPublic === undefined ? 'user' : 'group'].push(toNumber(ID))
  }
  return set
}
