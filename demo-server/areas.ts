/*
 * Gathers the functions that add the endpoints of the server's areas, so that they can be run one
 * after another with the same `Api`. They return nothing; their whole effect is what they register
 * on it. The order of the list therefore matters, both for paths that overlap and for areas that
 * build on what others have set up.
 */
import { accountRoutes } from './account/routes'
import { announcementRoutes } from './announcements/routes'
import { analyticsRoutes } from './analytics/routes'
import type { Api } from './api'
import { calendarRoutes } from './calendar/routes'
import { chatAreaRoutes } from './chat/routes'
import { checklistRoutes } from './checklists/routes'
import { assetRoutes } from './assets/routes'
import { commentRoutes } from './comments/routes'
import { fileRoutes } from './files/routes'
import { handbookRoutes } from './handbook/routes'
import { hotelRoutes } from './hotel/routes'
import { housekeepingRoutes } from './housekeeping/routes'
import { moderationRoutes } from './moderation/routes'
import { momentRoutes } from './moments/routes'
import { notificationRoutes } from './notifications/routes'
import { postRoutes } from './posts/routes'
import { pushRoutes } from './push/routes'
import { reactionRoutes } from './reactions/routes'
import { richTextRoutes } from './richText/routes'
import { sessionRoutes } from './session/routes'
import { chatSocketRoutes } from './socket/chatSocket'
import { referenceRoutes } from './reference/routes'
import { settingsRoutes } from './settings/routes'
import { smartTagRoutes } from './smartTags/routes'
import { streamRoutes } from './stream/routes'
import { supportRoutes } from './support/routes'
import { tagRoutes } from './tags/routes'
import { taskRoutes } from './tasks/routes'
import { searchRoutes } from './search/routes'
import { templateRoutes } from './templates/routes'
import { tippsRoutes } from './tipps/routes'
import { translationRoutes } from './translation/routes'
import { typeRoutes } from './types/routes'
import { uploadRoutes } from './uploads/routes'
import { writeLockRoutes } from './writeLocks/routes'
import { watchListRoutes } from './watchList/routes'

/**
 * Express tries routes in the order in which they were added, and a handler added through `Api`
 * passes a request on only if a parameter ending in "ID" is not made of digits. If one area has
 * `files/:name` and a later one `files/logo`, a request for the logo ends at the first. With
 * `files/:fileID` it would reach the second. An area with a broad pattern thus belongs after those
 * with narrower ones.
 */
export const areas: ((api: Api) => void)[] = [
  // One line per area.
  sessionRoutes,
  hotelRoutes,
  assetRoutes,
  accountRoutes,
  notificationRoutes,
  watchListRoutes,
  referenceRoutes,
  settingsRoutes,
  writeLockRoutes,
  supportRoutes,
  // Before the files, which take every other picture.
  richTextRoutes,
  reactionRoutes,
  fileRoutes,
  checklistRoutes,
  uploadRoutes,
  pushRoutes,
  chatSocketRoutes,
  chatAreaRoutes,
  tagRoutes,
  housekeepingRoutes,
  taskRoutes,
  commentRoutes,
  postRoutes,
  momentRoutes,
  handbookRoutes,
  // After the areas whose past it tells.
  streamRoutes,
  calendarRoutes,
  smartTagRoutes,
  announcementRoutes,
  moderationRoutes,
  searchRoutes,
  translationRoutes,
  typeRoutes,
  templateRoutes,
  tippsRoutes,
  // Last: its three months of history are neither told in the stream nor commented on.
  analyticsRoutes,
]
