import { appVersion } from '@/platform/build'
import { isApiAddress } from './ownAddress'

/** The values that identify the login session. Each header is sent from the time its value is first set. */
export const sessionValues: { zub?: number | ''; sessionID?: string; hash?: string; xsrfToken?: string } = {}

/** The headers for a request to `url`, as of now. Nothing of the session goes to another origin. */
export function sessionHeaders(url: string): Record<string, string> {
  const { zub, sessionID, xsrfToken } = isApiAddress(url) ? sessionValues : {}
  return {
    'X-Quivora-App': String(appVersion),
    ...(zub !== undefined && { 'X-Zub': String(zub) }),
    ...(sessionID !== undefined && { 'X-Si': sessionID }),
    ...(xsrfToken !== undefined && { 'X-XSRF-TOKEN': xsrfToken }),
  }
}
