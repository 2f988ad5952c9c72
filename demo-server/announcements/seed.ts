/*
 * Defines the stored form of an announcement, the background pictures to choose from, and the
 * announcements that a demo starts with. The seeds name their items by title and their pictures by
 * key, so both must agree with what is defined elsewhere.
 */
import type { BackgroundTemplate, ImageType } from '@/common/announcements/announcementRecord'
import { DAY, now } from '../clock'
import { picturePath, type Motif } from '../files/pictures'
import { USER } from '../hotel/ids'
import { itemsFor, type ItemKey } from '../items/registry'
import { defineState } from '../state'

export interface DemoAnnouncement extends ItemKey {
  ID: number
  headline: string
  teaser: string | null
  imgType: ImageType
  imgKey?: string
  imgUrl?: string
  /** Holds the uploaded picture. */
  poolID?: number
  expiration: string
  /**
   * In seconds, and set when `expiration` is "time".
   */
  expirationTime?: number
  showToAllAllowed: boolean
}

const category = (name: string, motifs: Motif[]): BackgroundTemplate[] =>
  motifs.map((motif, index) => {
    // The third picture of "Rooms" gets the key "rooms3". Stored announcements refer to these
    // keys, so a new order of the motifs would change their pictures.
    const key = `${name.toLowerCase()}${index + 1}`
    return { key, url: picturePath(motif, key), category: name, category_translation: name }
  })

export const BACKGROUNDS = [
  ...category('Team', ['outdoors', 'room', 'bathroom']),
  ...category('Rooms', ['room', 'bathroom', 'room']),
]

const WEEK = 7 * DAY

/** By the title of the item. */
const SEEDED = [
  {
    title: 'Read the new fire safety instructions',
    headline: 'New fire safety instructions',
    teaser: 'Everybody, please read them before your next shift. It takes five minutes.',
    imgKey: 'team1',
  },
  {
    title: 'Guest lift stops below the floor',
    headline: 'Guest lift: mind the step',
    teaser: 'Until the repair, please warn guests on the third floor and offer the service lift.',
    imgKey: 'team2',
  },
  {
    title: 'Treadmill belt slips',
    headline: 'The treadmill is out of use',
    teaser: 'The running map for the park is at the front desk.',
    imgKey: 'rooms3',
  },
]

export const announcementsOf = defineState((demo) => {
  const items = itemsFor(demo, USER.manager)
  const list = SEEDED.flatMap(({ title, ...texts }, index): DemoAnnouncement[] => {
    // The title has to match exactly. A seed whose item is not found is skipped, and the others
    // keep their numbers.
    const { itemType, itemID } = items.find((item) => item.title === title) ?? {}
    if (!itemType || !itemID) return []
    const end = { expiration: 'time', expirationTime: now() + WEEK }
    return [
      { ID: index + 1, itemType, itemID, imgType: 'predefined', showToAllAllowed: true, ...texts, ...end },
    ]
  })
  // Counts skipped seeds too, so the first new announcement gets ID 4 in any case.
  return { list, lastID: SEEDED.length }
})
