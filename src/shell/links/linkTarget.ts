/*
 * Decides where a link leads: to a screen, a file, out of the app, to the platform or nowhere.
 * Apart from `#!` routes, the address is resolved first and its host judged before its path, so
 * `/news/show/5` on a foreign host isn't taken for a screen of the app.
 */
import { isUploadAddress, isWebsite, mayFollow } from '@/core/files/fileAddress'
import { withSafeOpening } from '@/core/files/fileLinks'
import { isOwnAddress, resolveAddress } from '@/core/http/ownAddress'
import { checkAddress } from '@/platform/outside'
import { urlToAppLocation } from '../items/urlToAppLocation'

export type LinkTarget =
  | { kind: 'route'; route: string }
  | { kind: 'file'; path: string }
  | { kind: 'outside' }
  /** The web view follows it by itself: a phone number, or a place on this page. */
  | { kind: 'platform' }
  | { kind: 'blocked' }

const SCRIPT_AND_DATA_SCHEMES = ['javascript:', 'vbscript:', 'data:', 'blob:']

function targetInService(address: string): LinkTarget | undefined {
  const route = urlToAppLocation(address)
  if (route) return { kind: 'route', route }
  // The uploads part may sit anywhere in the address, so it is cut out and resolved anew before it
  // counts as a file. In `/uploads/f/../../article/delete/501` the dots lead to
  // `/article/delete/501`, which is no upload.
  const path = /\/uploads\/(?:tmp|f|tutorialVideos)\/.*/s.exec(address)?.[0]
  const file = path && resolveAddress(path)
  return file && isUploadAddress(file) ? { kind: 'file', path: withSafeOpening(path) } : undefined
}

/** What a link in a member's text leads to. `zubHosts` are the hosts whose pages the app shows itself. */
export function linkTarget(href: string, zubHosts: readonly string[]): LinkTarget {
  const route = /^\s*#!(\/.*)/s.exec(href)?.[1]
  // A route that no rule translates is used as it stands: `#!/chat` opens `/chat`.
  if (route) return { kind: 'route', route: urlToAppLocation(route) || route }

  const url = resolveAddress(href)
  if (!url || SCRIPT_AND_DATA_SCHEMES.includes(url.protocol)) return { kind: 'blocked' }
  if (url.protocol === 'tel:' || !checkAddress(url.href, 'webOrContact')) return { kind: 'platform' }

  const isOurs = url.host === location.host || isOwnAddress(url.href, zubHosts)
  if (!isOurs || isWebsite(url)) return { kind: 'outside' }
  const inService = targetInService(url.pathname + url.search + url.hash)
  if (inService) return inService
  if (href.trim().startsWith('#')) return { kind: 'platform' }
  return { kind: mayFollow(url) ? 'outside' : 'blocked' }
}
