import { zubsCore } from './zubsCore'

/** The host names under which the member's zubs are on the web. */
export function zubHosts(): string[] {
  return zubsCore
    .getArray()
    .flatMap(({ subDomain, domain }) => (subDomain && domain ? [`${subDomain}.${domain}`.toLowerCase()] : []))
}
