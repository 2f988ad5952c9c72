import type { Api } from '../api'
import { seedHistory } from '../tasks/seed/history'
import { boardRoutes } from './boardRoutes'
import { reportRoutes } from './reportRoutes'
import { taskStatisticRoutes } from './taskStatisticRoutes'

export function analyticsRoutes(api: Api): void {
  seedHistory(api.demo)
  boardRoutes(api)
  taskStatisticRoutes(api)
  reportRoutes(api)
}
