import { isActive } from '@/core/members/records'
import { zubs } from '@/core/zubs/zubs'

function activeMembersOf(groupID: number): number[] {
  const group = zubs.getGroup(groupID)
  if (!group) return []
  return zubs.getGroup2Users(groupID).filter((userID) => {
    const entry = zubs.getUser(userID, group.zubID)
    return entry && isActive(entry)
  })
}

export const userCount = {
  /**
   * How many different members stand behind references such as "12/u" and "5/g". Inactive members count only when
   * they are named themselves.
   */
  getUserCount(references: readonly string[]): number {
    const userIDs = references.flatMap((reference) => {
      const [ID, kind] = reference.split('/')
      return kind === 'u' ? Number(ID) : activeMembersOf(Number(ID))
    })
    return new Set(userIDs).size
  },
}
