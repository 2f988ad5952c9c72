import { userService } from '@/core/members/userService'
import { zubs } from '@/core/zubs/zubs'
import type { ChatRecipients } from './recipients'

const MOST_NAMES = 6

/** What a group without a name is called: its groups, and the first names of its first members. */
export async function getChatNameByRecipientIds({ userIDs, groupIDs }: ChatRecipients): Promise<string> {
  const groups = groupIDs.flatMap((ID) => zubs.getGroup(ID)?.name ?? [])
  const members = await Promise.all(
    [...new Set(userIDs)].slice(0, MOST_NAMES).map((ID) => userService.getUser(ID)),
  )
  return [...groups, ...members.map(({ givenName, name }) => givenName ?? name)].join(', ')
}
