import { mayLoad } from '@/core/files/fileAddress'
import { parseAddress, resolveAddress } from '@/core/http/ownAddress'
import { toFlag, toList, type WireFlag, type WireList } from '@/lib/wire'

export interface EmbedRules {
  hasIframePermissionFeature?: WireFlag
  iframeEmbedPermission?: string
  iframeEmbedPermissionType?: string
  iframeEmbedWhiteList?: WireList<string>
}

export interface Embed {
  address: string
  /** Scheme and host, without a port. */
  origin: string
  decision: 'frame' | 'confirm' | 'blocked'
}

/** A text may still hold the signature of the session in which it was written. */
function withoutSignature(url: URL): URL {
  const { searchParams } = url
  const names = searchParams.has('h') && searchParams.has('i') ? ['h', 'i', 'SI'] : ['SI']
  for (const name of names.filter((candidate) => searchParams.has(candidate))) searchParams.delete(name)
  return url
}

function decide(
  origin: string,
  rules: EmbedRules,
  allowed: readonly string[],
): Embed['decision'] | undefined {
  const { iframeEmbedPermission: permission, iframeEmbedWhiteList } = rules
  if (rules.iframeEmbedPermissionType === 'selected-domain')
    return toList(iframeEmbedWhiteList).includes(origin) ? 'frame' : 'blocked'
  if (permission === 'always-allow') return 'frame'
  if (permission === 'user-confirmation') return allowed.includes(origin) ? 'frame' : 'confirm'
  return !permission || permission === 'never-allow' ? 'blocked' : undefined
}

/** What stands for the placeholder with this source; nothing where it stays a picture. `allowed` is the member's own list. */
export function embedOf(source: string, rules: EmbedRules, allowed: readonly string[]): Embed | undefined {
  const placeholder = source.includes('placeholder.php') ? parseAddress(source) : null
  if (!placeholder?.pathname.endsWith('/placeholder.php') || !toFlag(rules.hasIframePermissionFeature))
    return undefined
  const address = /^\?src=(.+)/s.exec(placeholder.search + placeholder.hash)?.[1]
  const url = address ? resolveAddress(address) : null
  // A page of the service is a file or the app itself. Other addresses could act in the reader's name.
  const isPage = url && (url.pathname === '/' || mayLoad(url.href))
  if (!isPage || !['http:', 'https:'].includes(url.protocol))
    return { address: '', origin: '', decision: 'blocked' }

  const origin = `${url.protocol}//${url.hostname}`
  const decision = decide(origin, rules, allowed)
  return decision && { address: withoutSignature(url).href, origin, decision }
}
