import { createHash, randomUUID } from 'node:crypto'
import type { SessionAnswer } from '@/core/session/sessionInfo'
import type { Caller, OpenCall } from '../api'
import { now } from '../clock'
import { memberOf, zubIDsOf } from '../hotel/hotel'
import type { DemoMember } from '../hotel/members'
import { Refusal } from '../refusals'
import { defineState, type Demo } from '../state'

export interface DemoSession {
  ID: string
  /** Signs file links, which cannot carry headers. */
  hash: string
  xsrfToken: string
  userID: number
}

/** The open sessions by ID. Clearing the map ends them all. */
export const sessionsOf = defineState(() => new Map<string, DemoSession>())

/** What every login and session check tells the app. Tests change it. */
export const appPolicyOf = defineState<Pick<SessionAnswer, 'appVersions' | 'annoyBanner'>>(() => ({
  appVersions: { android: 90, ios: 90, forceUpdate: false },
}))

/** What the screens of a follow-up step need, and may therefore ask for before the step is done. */
const allowedBeforeFollowUp = /^\/(user\/|admin\/getSecuritySettings|pushService\/|zub\/current\.json)/

export function openSession(demo: Demo, userID: number): DemoSession {
  const ID = randomUUID()
  const session = { ID, hash: createHash('sha256').update(ID).digest('hex'), xsrfToken: randomUUID(), userID }
  sessionsOf(demo).set(ID, session)
  return session
}

export function findSession(demo: Demo, { request }: OpenCall): DemoSession | undefined {
  return sessionsOf(demo).get(request.get('X-Si') ?? '')
}

export function describeSession(demo: Demo, session: DemoSession): SessionAnswer {
  const { record, followUp } = memberOf(demo, session.userID)
  return {
    success: true,
    user: record,
    sessionID: session.ID,
    sessionIDHash: session.hash,
    xsrf_token: session.xsrfToken,
    info: followUp,
    ...appPolicyOf(demo),
  }
}

/** Whether the privacy terms can still be confirmed later. */
export const maySkip = ({ skipEnd = 0 }: DemoMember): boolean => skipEnd > now()

/** The check in front of every endpoint that is not open. */
export function identify(demo: Demo, call: OpenCall): Caller {
  const { request } = call
  const session = findSession(demo, call)
  if (!session) throw new Refusal(401, { success: false, error: 'no user logged in' })
  if (request.get('X-XSRF-TOKEN') !== session.xsrfToken) {
    throw new Refusal(403, { success: false, error: 'invalid XSRF token' })
  }

  const member = memberOf(demo, session.userID)
  const mayWait = member.followUp === 'requireNewPin' || maySkip(member)
  if (member.followUp && !mayWait && !allowedBeforeFollowUp.test(request.path)) {
    const reason = member.followUp === 'reconfirmPrivacy' ? 'reconfirmPrivacy' : 'importantSettings required'
    throw new Refusal(401, { success: false, reason })
  }

  const zubID = Number(request.get('X-Zub')) || member.record.homezubID
  // A phone does not know at once that its member has another home.
  if (!zubIDsOf(member).includes(zubID)) throw new Refusal(403, { success: false, error: 'not in this zub' })
  return { userID: member.ID, zubID }
}
