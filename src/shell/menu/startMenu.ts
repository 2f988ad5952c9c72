import { router } from '@/core/navigation/router'
import { behindFirstScreen } from '@/core/session/firstScreen'
import { appLock } from '@/lib/appLock'
import { rootBus } from '@/lib/rootBus'
import { appEvents } from '@/platform/appEvents'
import { onInit } from '@/platform/onInit'
import { stepBack } from '../screen/stepBack'
import { memorized } from '../watchList/memorized'
import { loadDrafts } from './draftCount'
import { sidenavOpen } from './sidenav'

/** The watch list screen tells of a failure; the menu just goes without its counts. */
function loadCounts(): void {
  behindFirstScreen(loadDrafts)
  behindFirstScreen(() => memorized.load(true))
}

/** Keeps the menu's counts, and takes the phone's back and menu keys. */
export function startMenu(): void {
  rootBus.on('loginComplete', loadCounts)
  rootBus.on('draftChange', () => void loadDrafts())
  router.beforeEach((to, from) => {
    // A list that tidies its own query behind the open menu is no reason to close it.
    if (to.path !== from.path) sidenavOpen(false)
  })
  onInit.ready(() => {
    appEvents.on('backbutton', () => void stepBack())
    appEvents.on('menubutton', () => {
      if (!appLock.isOn) sidenavOpen(!sidenavOpen())
    })
  })
}
