/*
 * Attaches the housekeeping endpoints to the demo API group by group, then hands the demo to the
 * checklists and registers a source of items. That source is a function, so each call filters the
 * works as they stand at that moment. A work with userID 0 belongs to nobody and is left out.
 */
import type { Api } from '../api'
import { dayFromToday } from '../clock'
import { registerItems } from '../items/registry'
import { hostChecklists } from './checklists'
import { detailRoutes } from './detailRoutes'
import { historyRoutes } from './historyRoutes'
import { labelRoutes } from './labelRoutes'
import { listRoutes } from './listRoutes'
import { minibarRoutes } from './minibarRoutes'
import { setupRoutes } from './setupRoutes'
import { housekeepingOf } from './state'
import { toDemoItem } from './toWire'
import { workRoutes } from './workRoutes'
import { workTimeRoutes } from './workTimeRoutes'

export function housekeepingRoutes(api: Api): void {
  setupRoutes(api)
  labelRoutes(api)
  listRoutes(api)
  workRoutes(api)
  detailRoutes(api)
  historyRoutes(api)
  minibarRoutes(api)
  workTimeRoutes(api)
  hostChecklists(api.demo)

  // Only today's assigned work: every room has new work each day, which would drown the other areas' items.
  registerItems(api.demo, () =>
    housekeepingOf(api.demo)
      .works.filter(({ day, userID }) => userID && day === dayFromToday(0))
      .map((work) => toDemoItem(api.demo, work)),
  )
}
