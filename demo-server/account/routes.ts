/*
 * Registers the account routes of each area on the one api; a further set of account routes has to
 * be called here to be reachable.
 */
import type { Api } from '../api'
import { credentialRoutes } from './credentials'
import { directoryRoutes } from './directory'
import { followUpRoutes } from './followUp'
import { notificationSettingsRoutes } from './notificationSettings'
import { pageRoutes } from './pages'
import { profileRoutes } from './profile'

export function accountRoutes(api: Api): void {
  followUpRoutes(api)
  credentialRoutes(api)
  notificationSettingsRoutes(api)
  directoryRoutes(api)
  profileRoutes(api)
  pageRoutes(api)
}
