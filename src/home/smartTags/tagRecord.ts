/*
 * Describes smart tags as the server sends them and turns them into records for the screens.
 * `toSmartTag` is the way in: it calls `toRoom` if the tag has a room, and both take IDs and names
 * from `toLinked`. The record types are derived from what these functions return, so a field added
 * there appears in the types by itself.
 */
import type { WireAsset } from '@/common/assets/assetRecord'
import type { WorkLike } from '@/common/housekeeping/status/workStatusTexts'
import { readEach, toFlag, toList, toNumber, type WireFlag, type WireNumber } from '@/lib/wire'
import { toTask } from '@/tasks/item/toTask'
import type { WireTask } from '@/tasks/item/wireTask'

export type LinkKind = 'roomLocation' | 'article' | 'asset'

/** How the server knows a tag. */
export interface TagInfo {
  type: string
  code: string
}

interface WireLinked {
  ID: WireNumber
  name?: string
  title?: string
}

export interface WireRoom {
  roomLocation?: WireLinked | null
  /** From the top of the tree. */
  roomLocationPath?: WireLinked[]
  events?: WireTask[]
  todos?: WireTask[]
  repairs?: WireTask[]
  repairChanges?: WireTask[]
  works?: (WireLinked & WorkLike)[]
}

export interface WireSmartTag {
  ID?: WireNumber
  zubID?: WireNumber | null
  isInitiated?: WireFlag
  code?: string
  typeName?: string
  currentUserRights?: { read?: WireFlag; edit?: WireFlag }
  articleCount?: WireNumber
  articles?: WireLinked[]
  assets?: (WireLinked & Pick<WireAsset, 'locationID' | 'status' | 'displayStatus'>)[]
  location?: WireRoom | null
}

/**
 * `title` counts only where `name` is null or absent.
 */
const toLinked = ({ ID, name, title }: WireLinked) => ({ ID: toNumber(ID), name: name ?? title ?? '' })

/**
 * `room` is passed beside `wire` because the caller has already ruled out that it is null.
 */
function toRoom(wire: WireRoom, room: WireLinked) {
  const { ID, name } = toLinked(room)
  // The path may end with the room itself, which `above` then leaves out. House, Floor 1, Room 5
  // gives "House > Floor 1" for Room 5. The two are compared by name, not by ID.
  const path = readEach(wire.roomLocationPath, (place) => toLinked(place).name)
  return {
    ID,
    name,
    above: (path.at(-1) === name ? path.slice(0, -1) : path).join(' > '),
    tasks: readEach([...toList(wire.events), ...toList(wire.todos)], toTask),
    repairs: readEach(wire.repairs, toTask),
    repairChanges: readEach(wire.repairChanges, toTask),
    works: readEach(wire.works, (work) => ({ ...work, ...toLinked(work) })),
  }
}

export type TagRoom = ReturnType<typeof toRoom>
export type SmartTagRecord = ReturnType<typeof toSmartTag>

/**
 * `isEmpty` looks at the article count besides the list, so a tag with an `articleCount` of 2 and
 * no `articles` is not empty.
 */
export function toSmartTag(wire: WireSmartTag) {
  // Without a `roomLocation` there is no room, and the tasks, repairs and works of the location
  // are dropped with it.
  const room = wire.location?.roomLocation ? toRoom(wire.location, wire.location.roomLocation) : undefined
  const articles = readEach(wire.articles, toLinked)
  const assets = readEach(wire.assets, (asset) => ({
    ...toLinked(asset),
    locationID: toNumber(asset.locationID),
    status: toList(asset.status),
    displayStatus: toList(asset.displayStatus),
  }))
  return {
    ID: toNumber(wire.ID),
    /** 0 until the tag has been assigned. */
    zubID: toFlag(wire.isInitiated) ? toNumber(wire.zubID) : 0,
    code: wire.code ?? '',
    typeName: wire.typeName ?? 'vessup',
    mayRead: toFlag(wire.currentUserRights?.read),
    mayEdit: toFlag(wire.currentUserRights?.edit),
    room,
    articles,
    assets,
    isEmpty: !room && !toNumber(wire.articleCount) && !articles.length && !assets.length,
  }
}
