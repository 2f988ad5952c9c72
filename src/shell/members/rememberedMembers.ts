import { shallowReactive } from 'vue'
import type { UserRecord } from '@/core/members/records'
import { userService } from '@/core/members/userService'
import { recordCache } from '@/core/store/recordCache'
import { debounce } from '@/lib/debounce'
import { lazy } from '@/lib/detached'
import { rootBus } from '@/lib/rootBus'

/** Enough for whoever turns up in a member's lists. The longest known give way. */
const MOST_MEMBERS = 200

/** What lists show of a member. Contact details are not kept. */
function toRemembered(member: UserRecord): UserRecord {
  const { ID, homezubID, name, givenName, surName, position, department, gender, image, lastChange } = member
  return { ID, homezubID, name, givenName, surName, position, department, gender, image, lastChange }
}

/** Those whom the phone has shown, by ID: they stand in until the server has told who they are, and without a network. */
export const rememberedMembers = lazy(() => {
  const members = shallowReactive(new Map<number, UserRecord>())
  const store = recordCache<readonly UserRecord[]>('members')
  void store.read().then((stored = []) => {
    for (const member of stored) if (!members.has(member.ID)) members.set(member.ID, member)
  })

  const keep = debounce(() => store.keep([...members.values()].slice(-MOST_MEMBERS)))
  rootBus.on('newUserLoaded', (userID) => {
    const member = userService.peekUser(userID)
    if (!member) return
    members.set(userID, toRemembered(member))
    keep()
  })
  return members
})
