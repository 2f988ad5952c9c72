import { shallowRef } from 'vue'
import type { AnnoyBanner } from '@/core/session/events'
import { rootBus } from '@/lib/rootBus'

/** The banner that the server has switched on, if any. */
export const annoyBanner = shallowRef<AnnoyBanner>()

/** The server says so during the login, before there is a header to show it under. */
export function startAnnoyBanner(): void {
  rootBus.on('annoyBannerVisible', (banner) => (annoyBanner.value = banner))
}
