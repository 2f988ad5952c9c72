import type { UserRecord, WireUser } from '@/core/members/records'
import { isRecord, toFlag, toText, type WireFlag, type WireNumber } from '@/lib/wire'
import type { AnnoyBanner } from './events'

/** What the member has to do before they may go on. */
export type FollowUp = 'acceptionRequired' | 'reconfirmPrivacy' | 'requireNewPin'

/** The answer to a login, to a finished single sign-on and to a session check. */
export interface SessionAnswer {
  success?: boolean
  error?: string
  /** False when the session has ended. */
  user?: WireUser | false | WireNumber | null
  sessionID?: string
  sessionIDHash?: string
  xsrf_token?: string
  /** For the native host; only a password login brings it along. */
  accessToken?: string
  jwtAuthEnabled?: WireFlag
  info?: FollowUp
  /** The lowest app version that the server accepts on each system. */
  appVersions?: { android?: WireNumber; ios?: WireNumber; forceUpdate?: WireFlag }
  annoyBanner?: WireFlag | Partial<Exclude<AnnoyBanner, true>>
}

/** Where there is no member, the server names one of several empty values, among them `[]`. */
export const isMember = (user: SessionAnswer['user']): user is WireUser => isRecord(user)

export function toBanner(wire: SessionAnswer['annoyBanner']): AnnoyBanner | undefined {
  if (isRecord(wire)) return { text: toText(wire.text), link: toText(wire.link) }
  return !Array.isArray(wire) && toFlag(wire) ? true : undefined
}

/** The answer to a login that succeeded. */
export type SessionInfo = Omit<SessionAnswer, 'user'> & { user: UserRecord }

export interface LogoutAnswer {
  success?: boolean
  /** An address of the identity provider, to end the session there too. */
  logoutRedirect?: string
}
