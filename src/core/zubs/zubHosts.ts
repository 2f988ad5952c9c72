import type { ZubRecord } from './records'
import { zubsCore } from './zubsCore'

/** A page of the zub's web client, such as its admin area, without the scheme; "" where the zub has none. */
export function zubPage({ subDomain, domain }: Partial<ZubRecord> = {}, page: string): string {
  return subDomain && domain ? `//${subDomain}.${domain}/#!${page}` : ''
}

/** The host names under which the member's zubs are on the web. */
export function zubHosts(): string[] {
  return zubsCore
    .getArray()
    .flatMap(({ subDomain, domain }) => (subDomain && domain ? [`${subDomain}.${domain}`.toLowerCase()] : []))
}
