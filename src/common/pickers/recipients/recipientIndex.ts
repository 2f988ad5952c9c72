/*
 * Builds the text indexes in which recipients are found. `getIndex` either builds one for a scope
 * limited to certain IDs or shares a stored one under a key made from the scope. A build first
 * loads the member names, then gathers documents from the chosen zubs, removes duplicates and
 * sorts. When the base data is refreshed, stored indexes and member loads are dropped together, so
 * the next request starts anew.
 */
import { isActive, type UserRecord } from '@/core/members/records'
import type { GroupRecord, ZubRecord } from '@/core/zubs/records'
import { zubs } from '@/core/zubs/zubs'
import { lazy } from '@/lib/detached'
import { rootBus } from '@/lib/rootBus'
import { getGroupName } from '@/shell/groups/groups'
import { nameSuffixes, TextIndex, type SearchDocument } from '../frame/TextIndex'
import { forgetMemberLoads, getCachedUser, initUsers } from './memberCache'
import { groupResult, memberResult } from './recipientRef'

/** Who can be found. */
export interface RecipientScope {
  /** All zubs when empty. */
  zubIDs: readonly number[]
  withMembers: boolean
  withGroups: boolean
  withInactive?: boolean
  /** States such as "noTasks". They leave out a member, and a group in which everybody has one. */
  exclusionCriteria?: readonly string[]
  withEmptyGroups?: boolean
  /**
   * Left out, it allows every member; an empty list allows none. Even an empty list makes the
   * index an unshared one.
   */
  memberIDs?: readonly number[]
  groupIDs?: readonly number[]
}

/** From this size on members are found by the words of their name only: the bodies would swell the index. */
const LARGE_ZUB = 500

/**
 * Holds promises, not finished indexes, so that pickers opened during a build wait for the same
 * one.
 */
const indexes = new Map<string, Promise<TextIndex>>()

function userToIndex(record: UserRecord, withBody = false): SearchDocument | undefined {
  // A record without a name is replaced by the cached one; if that has no name either, the member
  // cannot be found and gets no document.
  const { ID, name, position, department, homezubID } = record.name
    ? record
    : (getCachedUser(record.ID) ?? record)
  if (!name) return undefined
  const words = withBody
    ? [
        position,
        department,
        zubs.getName(homezubID),
        ...zubs.getUser2Groups(ID).map(getGroupName),
        nameSuffixes(name),
      ]
    : []
  // The ref serves as document ID, so a hit can be used as a picker result directly.
  return { id: memberResult(ID).ref, title: name, body: words.filter(Boolean).join(' ') }
}

export function groupToIndex({ ID, name, zubID }: GroupRecord): SearchDocument | undefined {
  if (!name) return undefined
  return { id: groupResult(ID).ref, title: name, body: `${zubs.getName(zubID)} ${nameSuffixes(name)}` }
}

function memberDocuments(zub: ZubRecord, scope: RecipientScope): SearchDocument[] {
  const members = Object.values(zub.users)
  const allowed = scope.memberIDs && new Set(scope.memberIDs)
  // The size is that of the whole zub, before any filter: with 499 members they get bodies, with
  // 500 they do not, even if only three are allowed.
  return members
    .filter(({ ID }) => allowed?.has(ID) ?? true)
    .filter(({ states }) => !scope.exclusionCriteria?.some((state) => states?.includes(state)))
    .filter((member) => isActive(member) || (scope.withInactive && member.isActivated === 0))
    .flatMap((member) => userToIndex(getCachedUser(member.ID) ?? member, members.length < LARGE_ZUB) ?? [])
}

function groupDocuments(zub: ZubRecord, scope: RecipientScope): SearchDocument[] {
  // A group of 3 is left out if 3 members have the state, but stays with 2. An empty group is not
  // excluded here; the check for members further down decides on it.
  const isExcluded = ({ userCount, userStatesCount }: GroupRecord) =>
    userCount > 0 && scope.exclusionCriteria?.some((state) => userStatesCount[state] === userCount)
  return Object.values(zub.groups)
    .filter(
      (group) => group.isPublic === 1 && (scope.groupIDs?.includes(group.ID) ?? true) && !isExcluded(group),
    )
    .filter(({ ID }) => zubs.getGroup2Users(ID).length > 0 || scope.withEmptyGroups)
    .flatMap((group) => groupToIndex(group) ?? [])
}

async function build(scope: RecipientScope): Promise<TextIndex> {
  // Must come first, because the member documents read names and positions from the cache that
  // this fills.
  if (scope.withMembers) await initUsers(scope.zubIDs)
  const chosen = zubs.getArray().filter(({ ID }) => !scope.zubIDs.length || scope.zubIDs.includes(ID))
  const sorted = (isWanted: boolean, documentsOf: typeof memberDocuments) => {
    const documents = isWanted ? chosen.flatMap((zub) => documentsOf(zub, scope)) : []
    // Someone who belongs to two chosen zubs yields two documents with the same ID; the map keeps
    // the last.
    const unique = new Map(documents.map((document) => [document.id, document]))
    return [...unique.values()].sort((a, b) => a.title.localeCompare(b.title))
  }
  // Sorted once here, so that no sheet has to: groups, then members, each by name.
  const index = new TextIndex()
  await index.addInBatches([
    ...sorted(scope.withGroups, groupDocuments),
    ...sorted(scope.withMembers, memberDocuments),
  ])
  return index
}

function clearCache(): void {
  indexes.clear()
  forgetMemberLoads()
}

/** Whoever fills the caches calls this first. */
export const followBaseData = lazy(() => rootBus.on('baseDataRefreshed', clearCache))

/** Pickers with the same scope share one index, unless it is limited to certain IDs. */
export function getIndex(scope: RecipientScope): Promise<TextIndex> {
  followBaseData()
  // Limited indexes are not stored here, so each call builds a new one. A caller who wants to
  // reuse it has to hold on to the promise.
  if (scope.memberIDs ?? scope.groupIDs) return build(scope)

  // Makes a flag that was left out equal to `false`, so both give the same key.
  const flags = [scope.withMembers, scope.withGroups, scope.withInactive, scope.withEmptyGroups].map(Boolean)
  // Order counts: zubs [1, 2] and [2, 1] get separate indexes.
  const key = JSON.stringify([scope.zubIDs, flags, scope.exclusionCriteria ?? []])
  const index = indexes.get(key) ?? build(scope)
  indexes.set(key, index)
  // A failed build is removed so that the next request tries again. The comparison protects a
  // newer build stored under this key after the cache was cleared.
  index.catch(() => indexes.get(key) === index && indexes.delete(key))
  return index
}
