import { toFlag, type WireFlag } from '@/lib/wire'

export interface EmbedRules {
  hasIframePermissionFeature?: WireFlag
  iframeEmbedPermission?: string
  iframeEmbedPermissionType?: string
  iframeEmbedWhiteList?: readonly string[]
}

export interface Embed {
  address: string
  /** Scheme and host, without a port. */
  origin: string
  decision: 'frame' | 'confirm' | 'blocked'
}

function parse(address: string): URL | null {
  try {
    return new URL(address, location.href)
  } catch {
    return null
  }
}

function decide(
  origin: string,
  rules: EmbedRules,
  allowed: readonly string[],
): Embed['decision'] | undefined {
  const { iframeEmbedPermission: permission, iframeEmbedWhiteList: whiteList = [] } = rules
  if (rules.iframeEmbedPermissionType === 'selected-domain')
    return whiteList.includes(origin) ? 'frame' : 'blocked'
  if (permission === 'always-allow') return 'frame'
  if (permission === 'user-confirmation') return allowed.includes(origin) ? 'frame' : 'confirm'
  return !permission || permission === 'never-allow' ? 'blocked' : undefined
}

/** What stands for the placeholder with this source; nothing where it stays a picture. `allowed` is the member's own list. */
export function embedOf(source: string, rules: EmbedRules, allowed: readonly string[]): Embed | undefined {
  if (!source.includes('placeholder.php') || !toFlag(rules.hasIframePermissionFeature)) return undefined
  const address = /\/placeholder\.php\?src=(.+)/s.exec(source)?.[1]
  const url = address ? parse(address) : null
  if (!url || !['http:', 'https:'].includes(url.protocol))
    return { address: '', origin: '', decision: 'blocked' }

  const origin = `${url.protocol}//${url.hostname}`
  const decision = decide(origin, rules, allowed)
  return decision && { address: url.href, origin, decision }
}
