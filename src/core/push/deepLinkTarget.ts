/*
 * Sorts an address by its pieces into an action for the server to resolve or a route to open. The
 * order of the checks matters, since sign-on returns count in web addresses too, while a bare
 * "fwd" host and smart tags do not.
 */
import { smartTagHost, tagRoute } from '@/core/nfc/tagCode'
import { addressPieces } from '@/lib/addressPieces'
import { path } from '@/lib/path'

export type DeepLinkTarget = { actionID: string } | { route: string }

function signOnRoute(appToken?: string, error?: string): string {
  // Without a token the error is dropped as well.
  if (!appToken) return '/login/sso'
  return path`/login/sso?appToken=${appToken}` + (error ? path`&error=${error}` : '')
}

/** Where an address that opened the app leads; null for one that means nothing here. */
export function deepLinkTarget(address: string): DeepLinkTarget | null {
  const isWeb = /^https?:/i.test(address)
  const [host, first, second] = addressPieces(isWeb ? address : address.replace('/restart', ''))

  if (isWeb && first === 'fwd') return second ? { actionID: second } : null
  if (host === 'oauth' || host === 'saml') return { route: signOnRoute(first, second) }
  if (isWeb || !first) return null
  if (host === 'fwd') return { actionID: first }
  return host === smartTagHost ? { route: tagRoute('vessup', first) } : null
}
