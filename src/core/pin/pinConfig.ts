import type { UserRecord } from '@/core/members/records'
import type { ZubGlobalsRecord } from '@/core/zubs/records'
import type { DialogRank } from '@/ui/dialogs/dialogs'

export const SHORTEST_PIN = 4

export interface PinConfig {
  /** Both are asked for at display time, so that they follow the language. */
  headline?: () => string
  subTitle?: () => string
  /** The member may answer with the password instead. */
  passwordPossible?: boolean
  /** The member has no PIN yet; implies `passwordPossible`. */
  onlyPwd?: boolean
  cannotCancel?: boolean
  canLogout?: boolean
  /** Hides the app completely. */
  darkroomMode?: boolean
  /** The dialog asks the server, for a PIN already while it is typed, and closes only on a right answer. */
  autoCheckPin?: boolean
  showError?: string
  rank?: DialogRank
  showZub?: ZubGlobalsRecord
  showUser?: UserRecord
}

export type PinAnswer = { pin: string } | { password: string }

/** Opens the dialog in which the member sets a PIN; resolves with that PIN, or with nothing. */
export type PinChanger = () => Promise<string | undefined>
