/*
 * Decides which server the app talks to. The first match wins: the page's own origin on a
 * development domain, then a test branch's server, then the browser app's rule, and last the
 * configured base for the country. The country code is shared with `pushServerDomain`, which
 * depends on nothing else.
 */
import { rootBus } from '@/lib/rootBus'
import { appOS, edition, testBranch } from '@/platform/build'
import { setting } from '@/platform/settings'

declare module '@/lib/rootBus' {
  interface AppEvents {
    countryCodeChange: []
  }
}

let countryCode: string | undefined

export const apiBase = {
  /** The server's base address, ending in "/". It can change with the country, so ask each time. */
  get(): string {
    const developmentDomain = setting('VITE_DEVELOPMENT_DOMAIN')
    const ownOriginDomains = [developmentDomain, ...setting('VITE_LOCAL_DEVELOPMENT_DOMAIN').split(',')]

    // Splitting an empty setting gives one empty text, which every host includes, so empty domains
    // must be passed over.
    if (ownOriginDomains.some((domain) => domain && location.host.includes(domain)))
      return `${location.origin}/`
    if (testBranch)
      return `https://app-${testBranch.toLowerCase().replaceAll('_', '-')}.${developmentDomain}/`
    if (appOS === 'browserapp') return browserAppBase()
    return setting(countryCode === 'CN' ? 'VITE_API_BASE_CN' : 'VITE_API_BASE')
  },

  setCountryCode(code: string | undefined): void {
    const hasChanged = code !== countryCode
    countryCode = code
    // Emitted after the assignment, so that listeners already get the new base. Clearing the code
    // is silent.
    if (code && hasChanged) rootBus.emit('countryCodeChange')
  },
}

export const pushServerDomain = {
  get: (): string => setting(countryCode === 'CN' ? 'VITE_PUSH_HOST_CN' : 'VITE_PUSH_HOST'),
}

function browserAppBase(): string {
  if (location.host === setting('VITE_VORLANE_BROWSER_HOST')) edition.appType = 'vorlane'
  if (location.host === setting('VITE_GRENDO_BROWSER_HOST')) edition.appType = 'grendo'

  const isOfficeNetwork = /^192\.168\.\d{1,3}\.\d{1,3}$/.test(location.hostname)
  return isOfficeNetwork ? `${location.protocol}//${location.hostname}:3030/` : `${location.origin}/`
}
