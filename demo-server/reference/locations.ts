/*
 * Seeds the location tree of each hotel: floors with their rooms, then shared areas with their
 * places. Room IDs are computed from the zub and the room number, while places are numbered by
 * `branch` from their area's ID. `PLACE` repeats some of those IDs by hand, so the order of the
 * names in `seedLocations` has to agree with it.
 */
import { ZUB } from '../hotel/ids'
import { branch, node, type DemoForest, type DemoNode } from './tree'

/** A room's location ID: room 204 is 1204 in the city hotel and 2204 in the resort. */
export const roomID = (zubID: number, roomNumber: number): number => zubID * 1000 + roomNumber

/** The numbers of each zub's rooms, floor by floor. */
export const ROOM_NUMBERS = {
  [ZUB.city]: [1, 2, 3, 4].map((floor) => numbered(floor, floor === 4 ? 6 : 12)),
  [ZUB.resort]: [1, 2, 3].map((floor) => numbered(floor, floor === 3 ? 6 : 10)),
}

/** The places besides rooms that other seeds refer to. */
export const PLACE = {
  cityRoot: 1000,
  lobby: 1011,
  reception: 1012,
  restaurant: 1013,
  bar: 1014,
  conferenceRoom: 1015,
  gym: 1016,
  lifts: 1017,
  garage: 1018,
  kitchen: 1031,
  laundry: 1032,
  boilerRoom: 1033,
  resortRoot: 2000,
  resortLobby: 2011,
  resortRestaurant: 2012,
  indoorPool: 2031,
  sauna: 2032,
  outdoorPool: 2051,
  beachBar: 2052,
} as const

/**
 * Numbers start at 1 on each floor: floor 2 with 12 rooms gives 201 to 212.
 */
function numbered(floor: number, count: number): number[] {
  return Array.from({ length: count }, (_, index) => floor * 100 + index + 1)
}

/**
 * `kindOn` gets the floor counted from 1 and gives the word before the room number, as in "Suite
 * 401".
 */
function floors(
  zubID: keyof typeof ROOM_NUMBERS,
  names: string[],
  kindOn: (floor: number) => string,
): DemoNode[] {
  // A floor takes the number that ends in 00, which no room has: the city's second floor is 1200
  // and its rooms are 1201 to 1212. A floor without an entry in `names` gets an empty name.
  return ROOM_NUMBERS[zubID].map((numbers, index) =>
    node(
      roomID(zubID, (index + 1) * 100),
      names[index] ?? '',
      numbers.map((number) => node(roomID(zubID, number), `${kindOn(index + 1)} ${number}`)),
    ),
  )
}

export function seedLocations(): DemoForest {
  // Area IDs stay below 1100, where the first floor begins. The bar is the fourth leaf of 1010 and
  // so 1014, as `PLACE.bar` says; a name inserted before it would make that constant point to
  // another place.
  const city = node(PLACE.cityRoot, 'Hotel Lindenkai', [
    ...floors(ZUB.city, ['1st floor', '2nd floor', '3rd floor', '4th floor'], (floor) =>
      floor === 4 ? 'Suite' : 'Room',
    ),
    branch(1010, 'Public areas', [
      'Lobby',
      'Reception',
      'Restaurant',
      'Bar',
      'Conference room',
      'Gym',
      'Lifts',
      'Garage',
    ]),
    branch(1030, 'Back of house', ['Kitchen', 'Laundry', 'Boiler room', 'Staff canteen', 'Loading bay']),
  ])
  // The same tie to `PLACE` holds here: the beach bar is the second leaf of 2050, hence 2052.
  const resort = node(PLACE.resortRoot, 'Silberbucht Resort', [
    ...floors(ZUB.resort, ['Garden wing', 'Sea wing', 'Dune bungalows'], (floor) =>
      floor === 3 ? 'Bungalow' : 'Room',
    ),
    branch(2010, 'Main house', ['Lobby', 'Restaurant', 'Kitchen', "Kids' club"]),
    branch(2030, 'Spa', ['Indoor pool', 'Sauna', 'Treatment rooms', 'Changing rooms']),
    branch(2050, 'Grounds', ['Outdoor pool', 'Beach bar', 'Tennis court', 'Car park']),
  ])
  return new Map([
    [ZUB.city, city],
    [ZUB.resort, resort],
  ])
}
