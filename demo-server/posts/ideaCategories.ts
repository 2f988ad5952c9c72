/*
 * Holds the categories that ideas are filed under, as state that starts with five entries and
 * changes when categories are saved.
 */
import { ZUB } from '../hotel/ids'
import { defineState } from '../state'

interface IdeaCategory {
  ID: number
  zubID: number
  name: string
}

export const IDEA_CATEGORY = { guests: 1, team: 2, green: 3, savings: 4, resort: 11 } as const

const { city, resort } = ZUB

export const ideaCategoriesOf = defineState(() => {
  const list: IdeaCategory[] = [
    { ID: IDEA_CATEGORY.guests, zubID: city, name: 'Guest experience' },
    { ID: IDEA_CATEGORY.team, zubID: city, name: 'Working together' },
    { ID: IDEA_CATEGORY.green, zubID: city, name: 'Sustainability' },
    { ID: IDEA_CATEGORY.savings, zubID: city, name: 'Saving time and money' },
    { ID: IDEA_CATEGORY.resort, zubID: resort, name: 'Beach and spa' },
  ]
  // The first added category gets 21, clear of the fixed IDs, which end at 11.
  return { list, lastID: 20 }
})
