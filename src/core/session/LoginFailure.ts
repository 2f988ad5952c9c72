import { mark } from '@/i18n/lang'

export const failureReasons = {
  unknown: mark('Unknown error', 'user'),
  connection: mark('Connection failed', 'user'),
  data: mark('Loading data failed', 'user'),
  sessionEnded: mark('session ended', 'user'),
}

/** The message is one of `failureReasons` or the server's own code: a key of the category "user". */
export class LoginFailure extends Error {
  override name = 'LoginFailure'
}

export function reasonOf(error: unknown): string {
  return error instanceof LoginFailure ? error.message : failureReasons.unknown
}
