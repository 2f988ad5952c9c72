import { toList, toNumber, type WireList, type WireNumber } from '@/lib/wire'

interface RoleEntry {
  recipientID?: WireNumber | null
  objID?: WireNumber | null
  recipientType?: string
  roles?: readonly string[] | null
  createTime?: WireNumber | null
  readTime?: WireNumber | null
  latestReadTime?: WireNumber | null
}

interface VoteEntry {
  userID: WireNumber
  answerID: WireNumber
  createTime: WireNumber
}

/** What the lists read of a post or a poll. */
export interface PeopleItem {
  likedRecipients?: WireList<RoleEntry>
  roles?: WireList<RoleEntry>
  replies?: WireList<VoteEntry>
  lastChange?: WireNumber | null
  lastAction?: WireNumber | null
  /** "onlyVoted" or "onlyRead" opens the list with those who have done so. */
  only?: string
}

/** What must have been read: the item at all, its latest change, or its latest comment or other action. */
export type ReadChanges = 0 | 1 | 2

/** By member ID: when they liked, voted or read (Unix seconds, 0 if unknown). Those who have not are absent. */
export type Deeds = ReadonlyMap<number, number>

function withRole(entries: PeopleItem['roles'], ...roles: string[]): RoleEntry[] {
  return toList(entries).filter(
    (entry) => entry.recipientType !== 'group' && entry.roles?.some((role) => roles.includes(role)),
  )
}

const memberIdOf = ({ recipientID, objID }: RoleEntry) => toNumber(recipientID ?? objID)

export function likesOf(item: PeopleItem): Deeds {
  return new Map(
    withRole(item.likedRecipients, 'liker').map((entry) => [memberIdOf(entry), toNumber(entry.createTime)]),
  )
}

/** Each member's latest vote: for that answer, or for any. */
export function votesOf(item: PeopleItem, answerID?: number): Deeds {
  const votes = toList(item.replies)
    .filter((vote) => answerID === undefined || toNumber(vote.answerID) === answerID)
    .map(({ userID, createTime }) => [toNumber(userID), toNumber(createTime)] as const)
  return new Map(votes.sort(([, a], [, b]) => a - b))
}

export function readsOf(item: PeopleItem, readChanges: ReadChanges): Deeds {
  const since = [0, toNumber(item.lastChange), toNumber(item.lastAction)][readChanges] ?? 0
  const reads = withRole(item.roles, 'recipient', 'recipientViaGroup').map(
    (entry) => [memberIdOf(entry), toNumber(readChanges ? entry.latestReadTime : entry.readTime)] as const,
  )
  return new Map(reads.filter(([, time]) => time > 0 && time >= since))
}

/** The `allowedIds` of a list that offers just these members. */
export function onlyMembers(userIDs: readonly number[]) {
  return { users: Object.fromEntries(userIDs.map((ID) => [ID, true])), groups: {}, all: 'none' }
}
