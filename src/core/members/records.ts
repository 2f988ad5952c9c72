import { toFlag, toNumber, toText, type WireFlag, type WireList, type WireNumber } from '@/lib/wire'

export interface UserRecord {
  ID: number
  /** Empty while the record is a placeholder. */
  name: string
  homezubID: number
  /** Only the ID and the home zub are known so far; `userService` loads the rest. */
  isDummy?: boolean

  givenName?: string
  surName?: string
  titlePrefix?: string
  titleSuffix?: string
  position?: string
  department?: string
  /** "female", "male" or "diverse". */
  gender?: string
  /** The member's own gender; `gender` is the form in which texts speak of them. */
  chosenGender?: string
  image?: string
  /** Goes into picture addresses, so that a new picture is not hidden by a cached one. */
  lastChange?: WireNumber
  /** Fitted picture addresses; only the current member has them. */
  image30px?: string
  image100px?: string
  email?: string
  telefon?: string
  personnelNumber?: string
  birthDate?: WireNumber | null
  startDate?: WireNumber | null

  /** "external" marks an outside member. */
  role?: string
  isAdmin?: boolean
  isBot?: boolean
  /** Staff of the service itself, not of a hotel. */
  support?: boolean
  passwordsDisabled?: boolean
  mobilePinNotSet?: boolean

  language?: string
  /** "home", an area key or a task tool's key. */
  startingPage?: string | null
  /** Whether the app icon carries a badge. */
  iconCounter?: boolean
  /** Minutes; "-1" for never. */
  autoLogout?: string
  hideEmail?: boolean
  hideTitles?: boolean
  forceDateForTimeago?: boolean
  /** Hosts that the member opens without being warned again. */
  externalLinkClickAllowedList?: WireList<string>
  /** Origins whose embedded pages load without a question. */
  iframeEmbedAllowedUrl?: WireList<string>
}

/** What differs from zub to zub for one member. */
export interface Membership {
  /** 1 and 4 mean active, 0 inactive. */
  isActivated: number
  managedBy?: number[]
  /** "external" and the areas that an outside member is kept from ("noTasks"). */
  states?: string[]
  isExternal?: boolean
}

/** A member as one zub lists them. */
export type MemberEntry = UserRecord & Membership

const flagFields = [
  'isAdmin',
  'isBot',
  'support',
  'passwordsDisabled',
  'mobilePinNotSet',
  'iconCounter',
  'hideEmail',
  'hideTitles',
  'forceDateForTimeago',
] as const

type FlagField = (typeof flagFields)[number]

export type WireUser = Omit<UserRecord, 'ID' | 'homezubID' | FlagField> &
  Partial<Record<FlagField, WireFlag>> & { ID: WireNumber; homezubID: WireNumber }

export interface WireMembership {
  userID: WireNumber
  homezubID: WireNumber
  isActivated: WireNumber
  /** Comma-separated, like `states`. A single ID may come as a number. */
  managedBy?: WireNumber | null
  states?: string | null
}

/** A flag that the server left out stays out, so that laying the record over a fuller one erases nothing. */
export function toUser(wire: WireUser): UserRecord {
  const flags: Partial<Record<FlagField, boolean>> = {}
  for (const field of flagFields) {
    if (field in wire) flags[field] = toFlag(wire[field])
  }
  const fields: Omit<WireUser, FlagField> = wire
  const name = 'name' in wire ? { name: toText(wire.name) } : {}
  return { ...fields, ...name, ...flags, ID: toNumber(wire.ID), homezubID: toNumber(wire.homezubID) }
}

export function toMembership({ isActivated, managedBy, states }: WireMembership): Membership {
  const membership: Membership = { isActivated: toNumber(isActivated) }
  if (managedBy) membership.managedBy = toText(managedBy).split(',').map(toNumber)
  if (states) {
    membership.states = states.split(',')
    membership.isExternal = membership.states.includes('external')
  }
  return membership
}

export function isActive({ isActivated }: Membership): boolean {
  return isActivated === 1 || isActivated === 4
}
