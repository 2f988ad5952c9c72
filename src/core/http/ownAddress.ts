import { setting } from '@/platform/settings'
import { apiBase } from './apiBase'

function parse(address: string, base?: string): URL | null {
  try {
    return new URL(address, base)
  } catch {
    return null
  }
}

/**
 * The address as the web view would read it, relative ones against the API base; null when it is no address.
 * "https:host/path" counts as absolute: only a page that is on https itself would take it for a relative one.
 */
export function parseAddress(address: string): URL | null {
  return parse(address) ?? parse(address, apiBase.get())
}

/** Whether the address leads to the API server itself. Only such requests carry the session headers. */
export function isApiAddress(address: string): boolean {
  return parseAddress(address)?.origin === new URL(apiBase.get()).origin
}

/**
 * Whether the address is the service's: the API server, its web domain with every sub-domain, or one of
 * `furtherHosts`. Decided by the parsed host, never by what the text contains.
 */
export function isOwnAddress(address: string, furtherHosts: readonly string[] = []): boolean {
  if (isApiAddress(address)) return true
  const url = parseAddress(address)
  if (!url || !['http:', 'https:'].includes(url.protocol)) return false
  const domain = setting('VITE_WEB_DOMAIN')
  return url.hostname === domain || url.hostname.endsWith(`.${domain}`) || furtherHosts.includes(url.hostname)
}
