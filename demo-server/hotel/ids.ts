/** The IDs that the seeds of all areas refer to. */
export const ZUB = { city: 1, resort: 2 } as const

/** Has nothing but a handbook, which everybody may read. */
export const HELP_ZUB = 90

/** The members who have a login of their own, by login name. Everybody can also log in with their full name. */
export const USER = {
  manager: 1,
  reception: 2,
  technician: 3,
  attendant: 4,
  /** Has yet to go through the first-login settings. */
  newcomer: 5,
  /** Has to confirm the privacy terms again. */
  privacy: 6,
  /** Both are in the night audit, for which the city hotel locks the app; the second has set no PIN. */
  pin: 7,
  nopin: 8,
  /** Has no password and signs on at the identity provider. */
  sso: 9,
  /** A lift engineer from another company. */
  outside: 10,
  /** Heads housekeeping and inspects rooms. */
  supervisor: 11,
  /** Heads maintenance and dispatches repairs. */
  dispatcher: 12,
  /** Runs the resort. */
  resort: 13,
  /** Has left, and is active in no zub. */
  former: 14,
} as const

export const GROUP = {
  admin: 1,
  mainAdmin: 2,
  management: 3,
  frontOffice: 4,
  housekeeping: 5,
  maintenance: 6,
  kitchen: 7,
  service: 8,
  nightAudit: 9,
  contractors: 10,
  deleted: 11,
  resortAdmin: 21,
  resortMainAdmin: 22,
  resortManagement: 23,
  resortFrontOffice: 24,
  resortHousekeeping: 25,
  resortMaintenance: 26,
  resortKitchen: 27,
  resortService: 28,
  resortSpa: 29,
} as const

/** The member under whose ID outside guests write to a hotel. Nobody can log in as them. */
export const GUEST = 9000
