import { shallowReactive } from 'vue'
import { fitImage } from '@/core/http/fitImage'
import { imagePathOf, userService, type Member } from '@/core/members/userService'
import { zubs } from '@/core/zubs/zubs'
import { t } from '@/i18n/lang'
import { lazy } from '@/lib/detached'
import { rootBus } from '@/lib/rootBus'
import { useRetries } from '@/lib/useRetries'
import { rememberedMembers } from './rememberedMembers'

/** "removed": the server no longer knows the member. "unreachable": it could not be asked. */
export type MemberState = 'loaded' | 'loading' | 'removed' | 'unreachable'

const loading = new Set<number>()

/** Forgetting these makes every view that shows one of them ask again. */
const unreachable = lazy(() => {
  const ids = shallowReactive(new Set<number>())
  const forget = () => ids.clear()
  rootBus.on('online', forget)
  rootBus.on('readAnew', forget)
  return { ids, retries: useRetries(forget) }
})

async function load(userID: number): Promise<void> {
  const { ids, retries } = unreachable()
  loading.add(userID)
  try {
    await userService.getUser(userID)
    if (ids.size === 0) retries.isOver()
  } catch (error) {
    if (error instanceof Error && error.cause) {
      ids.add(userID)
      retries.hasFailed()
    } else zubs.setMissingUser(userID)
  } finally {
    loading.delete(userID)
  }
}

/** What is known of a member right now. It is reactive and loads them if need be, so a view just calls it. */
export function lookUpMember(userID: number | null | undefined): { state: MemberState; member?: Member } {
  if (!userID) return { state: 'removed' }
  const member = userService.peekUser(userID)
  if (member) return { state: 'loaded', member }
  if (zubs.isUserMissing(userID)) return { state: 'removed' }
  const isUnreachable = unreachable().ids.has(userID)
  if (!isUnreachable && !loading.has(userID)) void load(userID)
  const remembered = rememberedMembers().get(userID)
  if (remembered) return { state: 'loaded', member: remembered }
  return { state: isUnreachable ? 'unreachable' : 'loading' }
}

/** What stands for the name of a member who cannot be loaded; empty while they may still come. */
export function absentName(userID: number | null | undefined): string {
  const { state } = lookUpMember(userID)
  if (state === 'removed') return t('Removed user', 'user')
  return state === 'unreachable' ? t('Unknown user', 'user') : ''
}

type TextField = 'name' | 'givenName' | 'surName' | 'position' | 'department' | 'email' | 'telefon'

/** Empty until the member has arrived. A text that is no ID, such as a guest's name, is its own value. */
export function userValueFromId(
  userID: number | string | null | undefined,
  field: TextField = 'name',
): string {
  if (typeof userID === 'string' && Number.isNaN(Number(userID))) return userID
  return lookUpMember(Number(userID)).member?.[field] ?? ''
}

export function fromName(userID: number | null | undefined): string {
  return userValueFromId(userID)
}

export function getUserPosition(userID: number): string {
  return userValueFromId(userID, 'position').replace(/['"]+/g, "'")
}

/** The address of the member's picture, or of the default one; empty until the member has arrived. */
export function fitUserImage(userID: number | null | undefined, width?: number, height?: number): string {
  const { state, member } = lookUpMember(userID)
  return state === 'loading' ? '' : fitImage(imagePathOf(member), width, height)
}
