/*
 * Gives each demo its own starting list of saved settings and the counter for new IDs. Short rows
 * are expanded into full records when a demo first asks for them, and the settings endpoints then
 * change those records in place.
 */
import { USER } from '../hotel/ids'
import { defineState } from '../state'

export interface DemoSetting {
  ID: number
  userID: number
  zubID: number | null
  module: string
  title: string
  /**
   * Kept and handed back as the app sent it, without a check of its shape.
   */
  settings: unknown
  default: 0 | 1
}

type Seeded = [userID: number, module: string, title: string, settings: object]

/** None is a default, so that every list opens the same way for every member. */
const seeded: Seeded[] = [
  [
    USER.manager,
    'tasks',
    'Delegated this week',
    { filters: { filter: 'byMe', showDone: false }, timespanStart: -7, timespanEnd: 7 },
  ],
  [
    USER.manager,
    'repairs',
    'Latest, done included',
    { filters: { filter: 'all', showDone: true, sort: 'createTimeDesc' } },
  ],
  [USER.manager, 'news', 'Unread', { filters: { filter: '/mine', unreadOnly: true } }],
  [USER.technician, 'repairs', 'Mine by location', { filters: { filter: 'forMe', sort: 'location' } }],
  [USER.dispatcher, 'repairs', 'To distribute', { filters: { filter: 'all', state: 'inDispatch' } }],
]

/**
 * The five rows get the IDs 1 to 5 and lastID starts at 5, so the first new setting becomes 6.
 */
export const settingsOf = defineState(() => ({
  lastID: seeded.length,
  records: seeded.map(([userID, module, title, settings], index): DemoSetting => ({
    ID: index + 1,
    userID,
    zubID: null,
    module,
    title,
    settings,
    default: 0,
  })),
}))
