/*
 * Gathers the menu entries that lead to the statistic and report screens. Each candidate is either
 * an entry or false where the rights for it are missing; statisticScreens then drops the false
 * ones and those without a route, and gives the rest an action that opens their address. The order
 * of the candidates is the order in the menu.
 */
import { CalendarClock, ChartColumn, ChartNoAxesCombined, type IconNode } from 'lucide'
import { router } from '@/core/navigation/router'
import { zubs } from '@/core/zubs/zubs'
import { t, tKey } from '@/i18n/lang'
import { path } from '@/lib/path'
import { routeExists } from '@/shell/screen/routeExists'
import type { MenuAction } from '@/ui/dialogs/menuAction'
import { mayReadAnalytics, mayReadReports, zubsWithStatistics } from '../screenAccess'

interface StatisticScreen {
  label: string
  icon: IconNode
  address: string
}

function candidates(): (StatisticScreen | false)[] {
  const tools = Object.values(zubs.getTmTools())
  // The rights are looked up by area, while the address is built from the key. They are the same
  // for repairs and guest requests, but a tool passes its accessedType as the area.
  const ofItems = (label: string, key: string, area = key) =>
    zubsWithStatistics(area).length > 0 && { label, icon: ChartColumn, address: path`/statistics/${key}` }
  return [
    mayReadAnalytics() && {
      label: t('Analytics', 'analytics'),
      icon: ChartNoAxesCombined,
      address: '/analytics',
    },
    ofItems(t('Repairs', 'dashboard'), 'repair'),
    ofItems(t('Guest requests', 'dashboard'), 'guest'),
    ...tools.map(({ key, titleListing, accessedType }) =>
      ofItems(tKey(titleListing, 'tmTool'), key, accessedType),
    ),
    mayReadReports() && {
      label: t('Reports management', 'statistic'),
      icon: CalendarClock,
      address: '/reports',
    },
  ]
}

/** The screens behind the figures, for those who may read statistics or reports. Each shows once it has a route. */
export const statisticScreens = (): MenuAction[] =>
  candidates().flatMap((entry) =>
    entry && routeExists(entry.address) ? { ...entry, run: () => router.push(entry.address) } : [],
  )
