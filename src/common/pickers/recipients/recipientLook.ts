/*
 * Gathers what a picker shows for a member or a group. Member data comes from the cache first,
 * with lookups by ID standing in for a missing name, while group data comes from the record passed
 * in.
 */
import { Users } from 'lucide'
import type { GroupRecord } from '@/core/zubs/records'
import { zubs } from '@/core/zubs/zubs'
import { t, tn } from '@/i18n/lang'
import { absentName, fromName } from '@/shell/members/memberLookup'
import type { ResultLook } from '../frame/picker'
import { getCachedUserImage, getCachedUserName, getCachedUserPosition } from './memberCache'

/** Reactive. Asks the server for a member whom the cache lacks. */
export const memberName = (userID: number): string => getCachedUserName(userID) || fromName(userID)

/**
 * The name is tried in three steps: cache, `fromName`, then `absentName`. Position and picture
 * come from the cache alone, so they may be missing beside a name.
 */
export function memberLook(userID: number): ResultLook {
  return {
    userID,
    name: memberName(userID) || absentName(userID),
    detail: getCachedUserPosition(userID),
    imageUrl: getCachedUserImage(userID),
  }
}

export function groupLook(group: GroupRecord | undefined): ResultLook {
  // Covers both a missing record and one without a name.
  if (!group?.name) return { name: t('Unknown group', 'user'), icon: Users }
  const count = group.userCount
  const size = tn('%number member', '%number members', count, 'mobileApp', { '%number': String(count) })
  // Zubs name their groups alike.
  const zubName = zubs.size() > 1 ? zubs.getName(group.zubID) : ''
  // With several zubs the detail reads like "12 members · North"; with one, the empty zub name is
  // filtered out along with its dot.
  return {
    name: group.name,
    detail: [size, zubName].filter(Boolean).join(' · '),
    color: group.meta?.color ?? '#000',
    icon: Users,
  }
}
