import type { Api } from './api'
import { hotelRoutes } from './hotel/routes'
import { sessionRoutes } from './session/routes'
import { supportRoutes } from './support/routes'

export const areas: ((api: Api) => void)[] = [
  // One line per area.
  sessionRoutes,
  hotelRoutes,
  supportRoutes,
]
