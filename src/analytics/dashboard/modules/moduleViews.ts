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
}

/** How each module type is shown. Each view is loaded when a board first shows one. */
const views: Partial<Record<string, ModuleView>> = {
  statistics: {
    component: lazily(() => import('./statistic/StatisticModule.vue')),
    knows: ({ type }) => findStatistic(String(type)) !== undefined,
  },
  list: {
    component: lazily(() => import('./list/ListModule.vue')),
    knows: ({ type }) => findListSource(String(type)) !== undefined,
  },
  memorized: { component: lazily(() => import('./memorized/MemorizedModule.vue')) },
  currentAppointments: { component: lazily(() => import('./appointments/AppointmentsModule.vue')) },
}

/** Nothing for a module that this app does not know. A board then goes without it. */
export function viewOf({ moduleType, config }: DashboardModuleRecord): Component<ModuleProps> | undefined {
  const view = views[moduleType]
  return !view?.knows || view.knows(config) ? view?.component : undefined
}
