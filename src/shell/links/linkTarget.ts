import { withSafeOpening } from '@/core/files/fileLinks'
import { isApiAddress, parseAddress } from '@/core/http/ownAddress'
import { checkAddress } from '@/platform/outside'
import { urlToAppLocation } from '../items/urlToAppLocation'

export type LinkTarget =
  | { kind: 'route'; route: string }
  | { kind: 'file'; path: string }
  | { kind: 'outside' }
  /** The web view follows it by itself: a phone number, or "#!/chat". */
  | { kind: 'platform' }
  | { kind: 'blocked' }

const SCRIPT_AND_DATA_SCHEMES = ['javascript:', 'vbscript:', 'data:', 'blob:']

function targetInService(address: string): LinkTarget | undefined {
  const route = urlToAppLocation(address)
  if (route) return { kind: 'route', route }
  const path = /\/uploads\/(?:tmp|f|tutorialVideos)\/.*/s.exec(address)?.[0]
  return path ? { kind: 'file', path: withSafeOpening(path) } : undefined
}

/** What a link in a member's text leads to. `zubHosts` are the hosts whose pages the app shows itself. */
export function linkTarget(href: string, zubHosts: readonly string[]): LinkTarget {
  const url = parseAddress(href)
  if (!url || SCRIPT_AND_DATA_SCHEMES.includes(url.protocol)) return { kind: 'blocked' }
  if (url.protocol === 'tel:' || !checkAddress(url.href, 'webOrContact')) return { kind: 'platform' }

  const isRelative = isApiAddress(href) && !checkAddress(href)
  if (isRelative) {
    const resolved = url.pathname + url.search + url.hash
    const isOnThisPage = href.trim().startsWith('#')
    return (
      targetInService(href) ?? targetInService(resolved) ?? { kind: isOnThisPage ? 'platform' : 'outside' }
    )
  }

  const isInService = url.host === location.host || zubHosts.includes(url.hostname)
  const inService = isInService ? targetInService(url.pathname + url.search + url.hash) : undefined
  return inService ?? { kind: 'outside' }
}
