import { ajax } from '@/core/http/ajax'
import { toUser, type UserRecord } from '@/core/members/records'
import { within } from '@/lib/within'
import { renewXSRF } from './auth'
import { sessionCheckFacts } from './clientFacts'
import { isMember, type FollowUp, type SessionAnswer } from './sessionInfo'

const LONGEST_WAIT_MS = 5000

/**
 * The logged-in member once they have completed the step. The first settings change their record, by a PIN or a picture for
 * instance, so the server is asked. Where it does not say, the record given has to do.
 */
export async function memberAfter(step: FollowUp, member: UserRecord): Promise<UserRecord> {
  if (step === 'reconfirmPrivacy') return member
  const request = ajax<SessionAnswer | null>('user/sessionInfo.json').post(sessionCheckFacts())
  const answer = await within(LONGEST_WAIT_MS, request).catch(() => undefined)
  if (!answer || !isMember(answer.user)) return member
  await renewXSRF(answer)
  return toUser(answer.user)
}
