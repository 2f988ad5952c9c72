import { roomLocations } from '@/core/reference/roomLocations'
import type { EventEntry } from './eventRecord'

/** Where an appointment is, for its row. Reactive. */
export const eventPlace = ({ locationID, locExtra }: EventEntry): string =>
  [roomLocations.find(locationID)?.name, locExtra].filter(Boolean).join(', ')
