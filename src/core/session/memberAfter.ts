import { ajax } from '@/core/http/ajax'
import { toUser, type UserRecord } from '@/core/members/records'
import { within } from '@/lib/within'
import { renewXSRF } from './auth'
import { sessionCheckFacts } from './clientFacts'
import { isMember, type FollowUp, type SessionAnswer } from './sessionInfo'

const LONGEST_WAIT_MS = 5000

/** The logged-in member as the server knows them now. Where it does not say, the record given has to do. */
export async function readMember(member: UserRecord): Promise<UserRecord> {
  const request = ajax<SessionAnswer | null>('user/sessionInfo.json').post(sessionCheckFacts())
  const answer = await within(LONGEST_WAIT_MS, request).catch(() => undefined)
  if (!answer || !isMember(answer.user)) return member
  await renewXSRF(answer)
  return toUser(answer.user)
}

/** The same once they have completed the step. The first settings change their record, by a PIN or a picture for instance. */
export const memberAfter = async (step: FollowUp, member: UserRecord): Promise<UserRecord> =>
  step === 'reconfirmPrivacy' ? member : readMember(member)
