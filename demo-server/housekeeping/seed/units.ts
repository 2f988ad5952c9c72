/*
 * Builds the units that can have work, which are rooms, common areas and assets, and a section for
 * each floor. Names and IDs come from the seeded locations. One helper gives the fields of a unit
 * at a location; rooms and assets spread its result and override what differs, so the overrides
 * have to come after the spread.
 */
import { ZUB } from '../../hotel/ids'
import { PLACE, ROOM_NUMBERS, roomID, seedLocations } from '../../reference/locations'
import { pathTo } from '../../reference/tree'
import type { DemoUnit, Housekeeping } from '../model'

/** Added to ten times the zub's ID, these are the IDs of its room types. */
export const ROOM_TYPES = [
  [1, 'Standard room'],
  [2, 'Suite'],
  [3, 'Common areas'],
  [4, 'Plant'],
] as const

/** The assets that have maintenance work. */
export const ASSET = { boiler: 101, lift: 103 } as const

/** Of the city hotel. The first has a smart tag, without which its cleaning cannot be started. */
const SPECIAL_ROOM = { tagged: 212, outOfOrder: 305 } as const

/**
 * Locations and assets are numbered apart, so the two offsets keep their units from sharing an ID.
 * This holds while location IDs stay below 10,000. Asset 101 becomes unit 20101.
 */
export const unitIDOfLocation = (locationID: number): number => 10_000 + locationID
export const unitIDOfAsset = (assetID: number): number => 20_000 + assetID

export function seedUnits(): Pick<Housekeeping, 'units' | 'sections'> {
  const locations = seedLocations()
  const nameOf = (locationID: number) => pathTo(locations, locationID).at(-1)?.name ?? ''
  // The room type has to be a number from ROOM_TYPES, as setting groups find their units by this
  // same sum. Section 0 stands for no section.
  const place = (zubID: number, locationID: number, roomType: number): DemoUnit => ({
    ID: unitIDOfLocation(locationID),
    zubID,
    type: 'location',
    objID: locationID,
    name: nameOf(locationID),
    roomType: 'commonArea',
    housekeepingStatus: 'dirty',
    sectionID: 0,
    superSettingGroupID: zubID * 10 + roomType,
    activationStatus: 'activated',
    tagCodes: [],
  })
  // Here objID is the asset's own ID, and the location is kept only in the asset field. The name
  // is the one given and not that of the place. An asset has no room type and no housekeeping
  // status.
  const asset = (ID: number, name: string, locationID: number): DemoUnit => ({
    ...place(ZUB.city, locationID, 4),
    ID: unitIDOfAsset(ID),
    type: 'asset',
    objID: ID,
    name,
    asset: { ID, locationID },
    roomType: undefined,
    housekeepingStatus: undefined,
  })

  const zubIDs = [ZUB.city, ZUB.resort]
  const sections = zubIDs.flatMap((zubID) =>
    ROOM_NUMBERS[zubID].map((_, floor) => {
      // A section uses the ID of its floor's location: floor index 0 gives number 100. The rooms
      // compute their sectionID by the same formula, and the two have to agree.
      const ID = roomID(zubID, (floor + 1) * 100)
      return { ID, zubID, name: nameOf(ID) }
    }),
  )
  const rooms = zubIDs.flatMap((zubID) =>
    ROOM_NUMBERS[zubID].flatMap((numbers, floor, floors) =>
      numbers.map((number): DemoUnit => {
        // Room numbers can occur in both hotels, so the zub is checked as well.
        const is = (special: number) => zubID === ZUB.city && number === special
        // The top floor of each hotel gets type 2, the others type 1. In zub 1 that makes 12 and
        // 11. The choice of attendants relies on the last digit being 2 for these rooms.
        return {
          ...place(zubID, roomID(zubID, number), floor === floors.length - 1 ? 2 : 1),
          roomType: 'room',
          sectionID: roomID(zubID, (floor + 1) * 100),
          housekeepingStatus: is(SPECIAL_ROOM.outOfOrder) ? 'out_of_order' : 'dirty',
          frontOfficeStatus: is(SPECIAL_ROOM.outOfOrder) ? 'out_of_order' : 'vacant',
          tagCodes: is(SPECIAL_ROOM.tagged) ? ['room212'] : [],
        }
      }),
    ),
  )

  // Works are planned in the order of the units, and a member's works are played through in that
  // same order.
  return {
    sections,
    units: [
      ...rooms,
      place(ZUB.city, PLACE.lobby, 3),
      place(ZUB.city, PLACE.gym, 3),
      place(ZUB.resort, PLACE.sauna, 3),
      asset(ASSET.boiler, 'Boiler 1', PLACE.boilerRoom),
      asset(ASSET.lift, 'Guest lift', PLACE.lifts),
    ],
  }
}
