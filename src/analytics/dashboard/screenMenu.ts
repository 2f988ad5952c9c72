import { CalendarClock, ChartColumn, ChartNoAxesCombined, type IconNode } from 'lucide'
import { rights } from '@/core/rights/rights'
import { router } from '@/core/navigation/router'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { t, tKey } from '@/i18n/lang'
import { path } from '@/lib/path'
import { routeExists } from '@/shell/screen/routeExists'
import type { MenuAction } from '@/ui/dialogs/menuAction'
import { boardAccess } from './board/boardAccess'

const REPORTING_AREAS = ['repair', 'guest', 'tasks', 'glitch', 'housekeeping', 'asset']

interface StatisticScreen {
  label: string
  icon: IconNode
  address: string
}

function candidates(): (StatisticScreen | false)[] {
  const mayDo = (area: string, action: string) => rights.hasAccess(zubGlobals.zub?.ID ?? 0, area, action)
  const ofItems = (label: string, key: string) => ({
    label,
    icon: ChartColumn,
    address: path`/statistics/${key}`,
  })
  return [
    mayDo('analytics', 'read') && {
      label: t('Analytics', 'analytics'),
      icon: ChartNoAxesCombined,
      address: '/analytics',
    },
    boardAccess.allowRepairStats() && ofItems(t('Repairs', 'dashboard'), 'repair'),
    boardAccess.allowGuestStats() && ofItems(t('Guest requests', 'dashboard'), 'guest'),
    ...boardAccess
      .toolsWithStatistics()
      .map(({ key, titleListing }) => ofItems(tKey(titleListing, 'tmTool'), key)),
    REPORTING_AREAS.some((area) => mayDo(area, 'report')) && {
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
