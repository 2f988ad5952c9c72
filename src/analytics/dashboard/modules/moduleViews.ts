import type { Component } from 'vue'
import { lazily } from '../../statistic/contract/lazily'
import { findStatistic } from '../../statistic/statisticModules'
import type { DashboardModuleRecord } from '../board/boardRecords'
import { findListSource } from './list/listSources'
import type { ModuleProps } from './moduleProps'

interface ModuleView {
  component: Component<ModuleProps>
  /** Whether the app has what this very module shows. */
  knows?: (config: Record<string, unknown>) => boolean
  /** The usual height of such a module, in pixels. */
  usual: number
}

/** The period above a chart and the legend below it. */
const AROUND_CHART = 60

/** How each module type is shown. Each view is loaded when a board first shows one. */
const views: Partial<Record<string, ModuleView>> = {
  statistics: {
    component: lazily(() => import('./statistic/StatisticModule.vue')),
    knows: ({ type }) => findStatistic(String(type)) !== undefined,
    usual: 180 + AROUND_CHART,
  },
  list: {
    component: lazily(() => import('./list/ListModule.vue')),
    knows: ({ type }) => findListSource(String(type)) !== undefined,
    usual: 360,
  },
  memorized: { component: lazily(() => import('./memorized/MemorizedModule.vue')), usual: 200 },
  currentAppointments: {
    component: lazily(() => import('./appointments/AppointmentsModule.vue')),
    usual: 200,
  },
}

/** Nothing for a module that this app does not know. A board then goes without it. */
export function viewOf({ moduleType, config }: DashboardModuleRecord): Component<ModuleProps> | undefined {
  const view = views[moduleType]
  return !view?.knows || view.knows(config) ? view?.component : undefined
}

/** About how tall a module is that has not been seen yet, with the height that its settings give its chart or list. */
export function usualHeight(moduleType: string, height?: number): number {
  return height ? height + AROUND_CHART : (views[moduleType]?.usual ?? 0)
}
