/*
 * Supplies a member's page with the record, its loading state and what the viewer may see or edit.
 * The request also writes what it read into the session, and a completed login runs it again.
 */
import { computed, proxyRefs } from 'vue'
import { ajax } from '@/core/http/ajax'
import { ensureHolds } from '@/core/http/answers'
import { useLoad } from '@/core/http/useLoad'
import { toUser, type UserRecord, type WireUser } from '@/core/members/records'
import { userService } from '@/core/members/userService'
import { rights } from '@/core/rights/rights'
import { user } from '@/core/session/user'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { path } from '@/lib/path'
import { rootBus } from '@/lib/rootBus'
import { getUserHomeZub, isUser } from '@/shell/members/memberFacts'

async function readMember(userID: number): Promise<UserRecord> {
  const member = toUser(ensureHolds(await ajax<WireUser>(path`user/${userID}.json`).get(), 'ID'))
  user.updateUser(member)
  return member
}

/** A member's page. What the session knows of them shows until the server has answered. */
export function useUserCtrl(userID: number) {
  const load = useLoad(() => readMember(userID))
  const { data, reload } = load
  rootBus.on('loginComplete', () => void reload())

  const zubID = computed(() => zubGlobals.zub?.ID ?? 0)

  const allowEditDetailProfile = computed(() => {
    // In one's own profile, a missing home zub ID makes the right in some zub enough; for others,
    // admin rights in the current zub also do.
    const homeZubID = getUserHomeZub(userID).ID
    if (isUser(userID)) {
      return homeZubID
        ? rights.hasAccess(homeZubID, 'profile', 'editSelf')
        : rights.hasSomeAccess('profile', 'editSelf')
    }
    return rights.hasAccess(homeZubID ?? 0, 'profile', 'edit') || user.getUserIsAdmin(user.get(), zubID.value)
  })

  // Known fields win over loaded ones, while fields that only the answer has stay.
  const userData = computed(() => {
    const known = userService.peekUser(userID)
    return known ? { ...data.value, ...known } : data.value
  })

  // Refs are unwrapped here, so destructuring the result would lose reactivity.
  return proxyRefs({
    userData,
    load,
    allowEditDetailProfile,
    activitiesLocked: computed(() => !user.hasProduct('activityStream', zubID.value)),
    infosLocked: computed(() => !isUser(userID) && !user.hasProduct('memberlist')),
  })
}
