/*
 * Answers questions about the session's zubs, members and groups from one object. The zub map
 * itself lives in `zubsCore`; names, help zubs, group lists and the IDs of missing users are kept
 * here. Setters replace a whole map or list, and look-ups read the reactive state at each call, so
 * screens follow. Only `injectNewUserToCache` talks to the server, and it adds to the member maps
 * in place.
 */
import { shallowReactive } from 'vue'
import { ajax } from '@/core/http/ajax'
import { isActive, type MemberEntry, toMembership, type UserRecord } from '@/core/members/records'
import { readEach, toNumber } from '@/lib/wire'
import type { BaseData } from './api'
import type { IdLists } from './buildZubMap'
import type { GroupRecord, HelpZub, ZubMap, ZubRecord } from './records'
import { zubCategories } from './zubCategories'
import { zubsCore } from './zubsCore'
import { zubTools } from './zubTools'

/**
 * Only the four fields are tracked, not what is inside them: a change within a list would go
 * unnoticed, so the setters assign whole objects.
 */
const state = shallowReactive<{
  names: Record<number, string>
  helpZubs: Record<number, HelpZub>
  group2user: IdLists
  user2group: IdLists
}>({ names: {}, helpZubs: {}, group2user: {}, user2group: {} })

const missingUsers = shallowReactive(new Set<number>())

/** The one zub, or all of them when none is named. */
function zubsIn(zubID?: number | null): ZubRecord[] {
  // 0 counts as no zub, like null. An unknown ID gives an empty list instead, so a look-up never
  // falls back to other zubs.
  if (!zubID) return zubsCore.getArray()
  const zub = zubsCore.get()[zubID]
  return zub ? [zub] : []
}

/** The zubs of the session with their members and groups. Every look-up is reactive. */
export const zubs = {
  ...zubTools,
  ...zubCategories,
  get: zubsCore.get,
  getArray: zubsCore.getArray,
  switchToZubId: zubsCore.switchToZubId,

  getFirst: (): ZubRecord | undefined => zubsCore.getArray()[0],
  size: (): number => zubsCore.getArray().length,

  set(map: ZubMap | null): void {
    zubsCore.set(map)
    // The marks belong to the map just replaced; a member missing there may be in the new one.
    missingUsers.clear()
  },

  getName: (zubID: number): string => state.names[zubID] ?? '',
  setNames(names?: Record<number, string> | null): void {
    state.names = names ?? {}
  },

  getHelpZubs: (): Record<number, HelpZub> => state.helpZubs,
  setHelpZubs(helpZubs?: Record<number, HelpZub> | null): void {
    state.helpZubs = helpZubs ?? {}
  },

  /** The member's entry in that zub, or in the first zub that lists them. It may be a placeholder. */
  getUser: (userID: number, zubID?: number | null): MemberEntry | undefined =>
    zubsIn(zubID).find((zub) => zub.users[userID])?.users[userID],

  isUserInZub: (userID: number, zubID: number): boolean => zubsCore.get()[zubID]?.users[userID] !== undefined,

  // A member of several zubs counts once: zubs with members 1, 2 and 2, 3 give 3.
  getTotalUsers: (): number => new Set(zubsCore.getArray().flatMap((zub) => Object.keys(zub.users))).size,

  /** The zub's active members, or all of them. */
  getUserCount(zubID: number, all = false): number {
    const members = Object.values(zubsCore.get()[zubID]?.users ?? {})
    return all ? members.length : members.filter(isActive).length
  },

  setMissingUser: (userID: number): void => void missingUsers.add(userID),
  isUserMissing: (userID: number): boolean => missingUsers.has(userID),

  /** Lists a member who joined after the session was assembled. A failed request changes nothing. */
  async injectNewUserToCache(member: UserRecord, zubID?: number | null): Promise<void> {
    // Without a zub ID, an entry in any one zub is enough to skip the request.
    if (zubs.getUser(member.ID, zubID)) return
    const answer = await ajax<BaseData['zub2user.json'] | null>('zub2user.json')
      .get()
      .catch(() => null)

    for (const zub of zubsIn(zubID)) {
      const entries = readEach(answer?.zub2user?.[zub.ID], (entry) => ({
        ID: toNumber(entry.userID),
        ...toMembership(entry),
      }))
      // Both sides must be numbers for this strict comparison, hence the conversion of `userID`
      // above.
      const entry = entries.find(({ ID }) => ID === member.ID)
      // An entry that appeared while the request ran is kept. In a new one, the membership's
      // fields win over the member's own. The member map is reactive, so the added key reaches the
      // screens.
      if (entry) zub.users[member.ID] ??= { ...member, ...entry }
    }
  },

  getGroup: (groupID: number, zubID?: number | null): GroupRecord | undefined =>
    zubsIn(zubID).find((zub) => zub.groups[groupID])?.groups[groupID],

  getGroup2Users: (groupID: number): number[] => state.group2user[groupID] ?? [],
  setGroup2User(lists: IdLists): void {
    state.group2user = lists
  },

  getUser2Groups: (userID: number): number[] => state.user2group[userID] ?? [],
  setUser2Groups(lists: IdLists): void {
    state.user2group = lists
  },
}
