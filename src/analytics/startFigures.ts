import { isKept } from '@/core/http/ajax'
import { rights } from '@/core/rights/rights'
import { behindFirstScreen } from '@/core/session/firstScreen'
import { user } from '@/core/session/user'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { rootBus } from '@/lib/rootBus'
import { boardPlace, PROPERTIES_PLACE } from './places'
import { mayReadAnalytics } from './screenAccess'

const BOARD = 'mobileAppBoard'

async function readBoard(): Promise<void> {
  const zubID = zubGlobals.zub?.ID ?? 0
  const hasBoard = ['dashboard', 'dashboardMobile'].every((product) => user.hasProduct(product, zubID))
  if (!hasBoard || (await isKept(boardPlace(BOARD)))) return
  const { boardApi } = await import('./dashboard/board/boardApi')
  await boardApi.cachedDashboard(BOARD)
}

async function readProperties(): Promise<void> {
  await rights.promise
  const { zub } = zubGlobals
  if (!zub || !mayReadAnalytics() || (await isKept(PROPERTIES_PLACE))) return
  const areas = await import('./clusters/areas')
  await areas.readProperties(zub)
}

/**
 * A start-up step. Figures can be asked for only once the phone knows which: those on the member's board, or of the zubs
 * that belong together. It reads that ahead, once, so that already the first visit waits for a single answer.
 */
export function startFigures(): void {
  rootBus.on('loginComplete', () => {
    behindFirstScreen(readBoard)
    behindFirstScreen(readProperties)
  })
}
