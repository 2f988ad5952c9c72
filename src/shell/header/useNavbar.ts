import { RefreshCw, ScanLine } from 'lucide'
import { computed } from 'vue'
import { nativeBridge } from '@/core/host/nativeBridge'
import { appHistory } from '@/core/navigation/appHistory'
import { t } from '@/i18n/lang'
import { rootBus } from '@/lib/rootBus'
import type { MenuAction } from '@/ui/dialogs/menuAction'
import { sidenavOpen } from '../menu/sidenav'
import { notificationPanel } from '../notifications/notificationPanel'
import { routeExists } from '../screen/routeExists'
import { pageHeader } from './pageHeader'
import { qr } from './qr'
import { SEARCH_PATH } from './scanRoute'
import { createTapGuard } from './tapGuard'

const MENU_GUARD_MS = 500
const BACK_GUARD_MS = 700

function appActions(isStatic = false): MenuAction[] {
  const scan = { label: t('Scan', 'home'), icon: ScanLine, run: () => qr() }
  const refresh = {
    label: t('Refresh', 'mobileApp'),
    icon: RefreshCw,
    run: () => rootBus.emit('readAnew', 'forced'),
  }
  // A code that leads nowhere else is searched for.
  const canScan = nativeBridge.canScanQR && routeExists(SEARCH_PATH)
  return [...(canScan ? [scan] : []), ...(isStatic ? [] : [refresh])]
}

export function useNavbar() {
  // Shared, because the back arrow and the menu button take turns in the same spot.
  const guard = createTapGuard()

  /** The screen's own actions, then those of the app, and last what destroys something. A form has only its own. */
  const menu = computed(() => {
    const { menu = [], action, isStatic } = pageHeader.state
    return [...menu, ...(action ? [] : appActions(isStatic))]
      .flatMap((entry) => entry || [])
      .sort((a, b) => Number(a.danger ?? false) - Number(b.danger ?? false))
  })

  function showMenu(): void {
    if (!guard.pass(MENU_GUARD_MS)) return
    sidenavOpen(!sidenavOpen())
  }

  function goBack(): void {
    if (!guard.pass(BACK_GUARD_MS)) return
    if (notificationPanel.isOpen) {
      notificationPanel.close()
      return
    }
    void appHistory.leave()
  }

  return { menu, showMenu, goBack }
}
