import { setting } from '@/platform/settings'
import { apiBase } from './apiBase'

/** The address as the web view would read it, relative ones against the API base; null when it is no address. */
export function parseAddress(address: string): URL | null {
  try {
    return new URL(address, apiBase.get())
  } catch {
    return null
  }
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
