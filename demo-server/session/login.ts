/*
 * Looks members up by name and turns a proven login into a session. Callers settle the proof
 * first, by password or finished sign-on; admit then checks edition and zubs before it opens
 * anything, so a refused login leaves no session behind.
 */
import { randomUUID } from 'node:crypto'
import type { SessionAnswer } from '@/core/session/sessionInfo'
import type { Fields } from '../fields'
import { hotelOf, zubIDsOf } from '../hotel/hotel'
import type { DemoMember } from '../hotel/members'
import { refuse } from '../refusals'
import type { Demo } from '../state'
import { appPolicyOf, describeSession, openSession } from './sessions'

const editions = ['morvaine', 'quivora']

/** By login name or full name, in any letter case. */
export function findByName(demo: Demo, name: string): DemoMember | undefined {
  // Logins have to be stored in lower case, as only the full name is lowered on both sides.
  const wanted = name.trim().toLowerCase()
  return [...hotelOf(demo).members.values()].find(
    ({ login, record }) => login === wanted || record.name.toLowerCase() === wanted,
  )
}

/** Opens a session for a member who has proved who they are. */
export function admit(demo: Demo, member: DemoMember, client: Fields): SessionAnswer {
  const { appVersions } = appPolicyOf(demo)
  if (!editions.includes(client.text('appType'))) refuse('wrongAppType', { appVersions })
  if (zubIDsOf(member).length === 0) refuse('userHasNoZubs', { appVersions })
  return describeSession(demo, openSession(demo, member.ID))
}

export const newAccessToken = (): string => randomUUID()
