import { reactive, watchEffect } from 'vue'
import { user } from '@/core/session/user'
import { rootBus } from '@/lib/rootBus'
import { annoyBanner } from '../update/annoyBanner'

declare module '@/lib/rootBus' {
  interface AppEvents {
    bottomBarPresent: [isPresent: boolean]
    bottomNaviPresentButHidden: [isHidden: boolean]
  }
}

export const pageFlags = reactive({
  showbottombar: false,
  bottomNaviPresentButHidden: false,
  /** The header's search field has the keyboard up, which leaves no room for a bottom bar. */
  isSearching: false,
})

/** Keeps the state classes of the page's body, on which the zubs' own style sheets rely. */
export function startPageFlags(): void {
  rootBus.on('bottomBarPresent', (isPresent) => (pageFlags.showbottombar = isPresent))
  rootBus.on('bottomNaviPresentButHidden', (isHidden) => (pageFlags.bottomNaviPresentButHidden = isHidden))

  watchEffect(() => {
    const showsBar = pageFlags.showbottombar && !pageFlags.isSearching
    const classes = {
      'show-bottombar': showsBar,
      'hide-bottombar': !showsBar,
      'bottom-navi-hidden': pageFlags.bottomNaviPresentButHidden,
      'show-annoy-banner': annoyBanner.value !== undefined,
      morvaineActive: user.hasProduct('morvaine'),
    }
    for (const [name, isSet] of Object.entries(classes)) document.body.classList.toggle(name, isSet)
  })
}
