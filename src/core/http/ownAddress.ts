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

/** The address as a page of the service reads it. There "https:article/1" is a path, and "article" no host. */
export function resolveAddress(address: string): URL | null {
  return parse(address, apiBase.get())
}

/** Whether the address leads to the API server itself. Only such requests carry the session headers. */
export function isApiAddress(address: string): boolean {
  return parseAddress(address)?.origin === new URL(apiBase.get()).origin
}

/**
 * Whether the address is the service's: on the API's host, on its web domain with every sub-domain, or on one of
 * `furtherHosts`. Decided by the parsed host, never by what the text contains, and whatever the port: the browser sends
 * the session's cookie to all of them.
 */
export function isOwnAddress(address: string, furtherHosts: readonly string[] = []): boolean {
  const url = parseAddress(address)
  if (!url || !['http:', 'https:'].includes(url.protocol)) return false
  const domain = setting('VITE_WEB_DOMAIN')
  const ownHosts = [new URL(apiBase.get()).hostname, domain, ...furtherHosts]
  return ownHosts.includes(url.hostname) || url.hostname.endsWith(`.${domain}`)
}
