/*
 * Seeds the demo's task history and then registers the routes for boards, task statistics, sums,
 * the analytics screen, housekeeping and reports, all on the one api it is given.
 */
import type { Api } from '../api'
import { seedHistory } from '../tasks/seed/history'
import { analyticsScreenRoutes } from './analyticsRoutes'
import { boardRoutes } from './boardRoutes'
import { housekeepingStatisticRoutes } from './housekeepingRoutes'
import { sumRoutes } from './sums/routes'
import { reportRoutes } from './reportRoutes'
import { taskStatisticRoutes } from './taskStatisticRoutes'

export function analyticsRoutes(api: Api): void {
  seedHistory(api.demo)
  boardRoutes(api)
  taskStatisticRoutes(api)
  sumRoutes(api)
  analyticsScreenRoutes(api)
  housekeepingStatisticRoutes(api)
  reportRoutes(api)
}
