import type { Api } from './api'
import { supportRoutes } from './support/routes'

export const areas: ((api: Api) => void)[] = [
  // One line per area.
  supportRoutes,
]
