import type { UserRecord } from '@/core/members/records'
import type { FollowUp } from '@/core/session/sessionInfo'
import { DAY, now } from '../clock'
import { picturePath } from '../files/pictures'
import type { DemoOptions } from '../state'
import { departmentGroup } from './groups'
import { GROUP, USER, ZUB } from './ids'
import { cast, extra, type Person } from './people'
import type { Role } from './rights'

const DEMO_PIN = '1234'

interface DemoMembership {
  zubID: number
  isActivated: number
  states?: string[]
  managedBy?: number[]
  /** The customer's own user management maintains the member, so the zub's locked fields hold. */
  isSynced?: boolean
  hidesImage?: boolean
}

export interface DemoMember {
  ID: number
  /** What the API tells about the member. Everything else here stays on the server. */
  record: UserRecord
  login?: string
  /** None for a member who signs on at the identity provider. */
  password?: string
  pin?: string
  /** What the member has to do before they may go on. */
  followUp?: FollowUp
  /** Until then the member may skip confirming the privacy terms. Unix seconds. */
  skipEnd?: number
  role: Role
  memberships: DemoMembership[]
  groupIDs: number[]
}

type Login = keyof typeof USER

const otherZubs: Partial<Record<string, number[]>> = {
  manager: [ZUB.city, ZUB.resort],
  dispatcher: [ZUB.city, ZUB.resort],
  resort: [ZUB.resort],
}

const peculiarities: Partial<Record<string, (member: DemoMember) => void>> = {
  manager(member) {
    member.record.isAdmin = true
    member.groupIDs.push(GROUP.admin, GROUP.mainAdmin, GROUP.resortAdmin)
  },
  resort(member) {
    member.record.isAdmin = true
    member.groupIDs.push(GROUP.resortAdmin, GROUP.resortMainAdmin)
  },
  newcomer(member) {
    member.followUp = 'acceptionRequired'
    member.record.gender = 'unknown'
  },
  privacy(member) {
    member.followUp = 'reconfirmPrivacy'
    member.skipEnd = now() + 14 * DAY
  },
  pin(member) {
    member.groupIDs.push(GROUP.nightAudit)
    member.pin = DEMO_PIN
    member.record.mobilePinNotSet = false
  },
  nopin: (member) => void member.groupIDs.push(GROUP.nightAudit),
  sso(member) {
    delete member.password
    member.record.passwordsDisabled = true
  },
  outside(member) {
    member.record.role = 'external'
    const states = [
      'external',
      'noTasks',
      'noGuestRequest',
      'noGlitch',
      'noNews',
      'noIdeas',
      'noHandovers',
      'noCalendar',
      'noHousekeeping',
    ]
    member.memberships = [{ zubID: ZUB.city, isActivated: 1, states, managedBy: [USER.dispatcher] }]
  },
  former: (member) => {
    member.memberships = [{ zubID: ZUB.city, isActivated: 0 }]
    member.groupIDs = []
  },
} satisfies Partial<Record<Login, (member: DemoMember) => void>>

function createMember(ID: number, person: Person, zubIDs: number[], password: string): DemoMember {
  const [givenName, surName, gender, position, department, role] = person
  const name = `${givenName} ${surName}`
  const mailbox = `${givenName}.${surName}`.normalize('NFD').replace(/[^\w.]/g, '')
  const record: UserRecord = {
    ID,
    name,
    givenName,
    surName,
    gender,
    position,
    department,
    homezubID: zubIDs[0] ?? ZUB.city,
    // Not everybody uploads a picture.
    image: ID % 5 === 0 ? '' : picturePath('portrait', name),
    lastChange: 1,
    email: `${mailbox.toLowerCase()}@hotel.example`,
    telefon: `+49 40 66969 ${100 + ID}`,
    birthDate: Date.UTC(1968 + ((ID * 7) % 36), (ID * 5) % 12, 1 + ((ID * 11) % 28)) / 1000,
    startDate: (Math.floor(Date.now() / 1000 / DAY) - 30 - ((ID * 397) % 2000)) * DAY,
    language: 'en_US.utf8.quivora',
    startingPage: 'home',
    autoLogout: '-1',
    iconCounter: true,
    mobilePinNotSet: true,
    externalLinkClickAllowedList: [],
  }
  const memberships = zubIDs.map((zubID) => ({ zubID, isActivated: 1 }))
  const groupIDs = zubIDs.flatMap((zubID) => departmentGroup(department, zubID) ?? [])
  return { ID, record, password, role, memberships, groupIDs }
}

export function seedMembers({ members: count, password }: DemoOptions): DemoMember[] {
  const logins = Object.keys(USER)
  const named = cast.map((person, index) => {
    const login = logins[index] ?? ''
    const member = { ...createMember(index + 1, person, otherZubs[login] ?? [ZUB.city], password), login }
    peculiarities[login]?.(member)
    return member
  })
  const others = Array.from({ length: Math.max(0, count - cast.length) }, (_, index) => {
    const { person, inResort } = extra(index)
    return createMember(cast.length + index + 1, person, [inResort ? ZUB.resort : ZUB.city], password)
  })
  return [...named, ...others]
}
