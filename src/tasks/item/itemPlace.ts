import { roomLocations } from '@/core/reference/roomLocations'
import type { TaskRecord } from './taskRecord'

/** Where an item is, for its row. Reactive. */
export const itemPlace = ({ location, locationID, locExtra }: TaskRecord): string | undefined =>
  location ||
  (locationID && roomLocations.getSearchInputValue(locationID)?.shortName) ||
  locExtra ||
  undefined
