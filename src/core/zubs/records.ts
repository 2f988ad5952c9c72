import type { MemberEntry } from '@/core/members/records'
import { toList, toNumber, withoutNulls, type WireFlag, type WireList, type WireNumber } from '@/lib/wire'
import type { TmToolRecord } from './tmTools'

export interface GroupRecord {
  ID: number
  zubID: number
  name: string
  /** 0 for the system groups "Admin" and "MainAdmin", 1 for an ordinary group, 2 for a deleted one. */
  isPublic: number
  color?: string
  /** `tagList` is a list of words in JSON text; a job title with one of them suggests the group. */
  meta?: { color?: string; tagList?: string }
  /** The counts cover only members that the group's zub lists. */
  userCount: number
  externalUserCount: number
  userStatesCount: Record<string, number>
}

export interface CategoryNode {
  ID: WireNumber
  name: string
  children?: CategoryNode[]
}

/** The zub's own words; `quivora` is its word for the product. */
export type Wording = Partial<
  Record<'handover' | 'handovers' | 'user' | 'members' | 'handbook' | 'housekeeping' | 'quivora', string>
>

export interface DateFormat {
  key: string
  name: string
  example: string
  formats: { date: string; time: string; datetime: string; dateonly: string }
}

interface ParkingState {
  /** The state's key, which the map has too. */
  type?: string
  label: string
  disabled?: WireFlag
  requiresReason?: WireFlag
}

interface FormSettings {
  categoryRequired?: WireFlag
  locationRequired?: WireFlag
}

type TemplateKind = 'News' | 'Idea' | 'Handover' | 'Article' | 'Task' | 'Walk' | 'Inspection' | 'Calendar'

/** What the zub list and the current zub's settings both tell about a zub. */
interface ZubBasics {
  ID: number
  name: string
  products: string[]
  language?: string
  lastChange?: WireNumber
  wording?: Wording
  defaultStreamType?: string
  momentSettings?: { shareWording?: string; shareWordingText?: string }
  userProfileRestrictions?: {
    lockedProfileFields?: Record<string, WireFlag>
    actions?: Partial<Record<'createInternalUser' | 'canCreateExternalUser', WireFlag>>
  }
  personnelNumberActive?: WireFlag
}

interface ZubSettings
  extends ZubBasics, Partial<Record<`default${TemplateKind}Template`, WireNumber | null>> {
  type?: string
  logo?: string
  /** Six hex digits without "#". */
  mainColor?: string
  customCss?: string
  /** The zub's web host is `subDomain`, a full stop and `domain`. */
  subDomain?: string
  domain?: string
  timezone?: string
  /** Minutes to add to local time to get UTC, on 1 January and on 1 July. */
  timezoneInfo?: { offset_winter: WireNumber; offset_summer: WireNumber }
  createTime?: WireNumber

  hasExternalLinkFeature?: WireFlag
  /** "always-alert", "alert-once" or empty. */
  externalLinkClickPermission?: string
  hasHTTPImageFeature?: WireFlag
  embeddedVideosAllowed?: WireList<string>
  hasIframePermissionFeature?: WireFlag
  /** "always-allow", "user-confirmation" or "never-allow". */
  iframeEmbedPermission?: string
  iframeEmbedPermissionType?: string
  iframeEmbedWhiteList?: WireList<string>
  editorOptions?: { charCount?: number } & Record<string, unknown>
  hideAtUserAddressing?: WireFlag
  reactionSettings?: { reactTo?: WireList<string>; reactToComments?: WireList<string> }

  tmTools?: TmToolRecord[]
  taskForm?: FormSettings
  repairForm?: FormSettings
  guestForm?: FormSettings
  repairSettings?: { numeration?: string }
  guestSettings?: { numeration?: string }
  repairParkingStates?: Record<string, ParkingState>
  hasRepairDispatcher?: WireFlag
  /** Seconds. */
  checklistTimeLimit?: WireNumber
  tmStatsVisible?: Record<string, boolean | WireNumber[]>
  disabledTmExportFields?: string[]

  handoverSettings?: { allowRecipientMessage?: WireFlag; recipientpercentageforwarning?: WireNumber }
  handbookRoot?: { ID: WireNumber }
  /** "Y" when a new article version needs a comment. */
  versionCommentsRequired?: string
  welcomeTemplate?: WireNumber | null
  hideUserPieCharts?: WireFlag
  hideGroupMemberPopup?: WireFlag
  facebookUser?: WireNumber
  facebookHotelUser?: WireNumber
}

/** One tenant network, with its members and groups. */
export interface ZubRecord extends ZubSettings {
  users: Record<number, MemberEntry>
  groups: Record<number, GroupRecord>
  logo40px?: string
  ideaCategories?: CategoryNode[]
}

export type ZubMap = Record<number, ZubRecord>

/** A zub whose handbook the member may read without belonging to it. */
export interface HelpZub {
  ID: WireNumber
  name: string
  handbookRoot: { ID: WireNumber }
}

/** The settings of the member's current zub. */
export interface ZubGlobalsRecord extends ZubBasics {
  /** Empty where the zub has no format of its own. */
  dateformat?: Partial<DateFormat>
  /** Six hex digits without "#". */
  color?: string
  image?: string
  countryCode?: string
  /** Minutes without activity after which the PIN is asked; empty or "false" turns the lock off. */
  mobilePinExpiration?: WireNumber | null
  /** "all", "onlyGroups" or "notGroups". */
  mobilePinGroupSetting?: string
  mobilePinGroupList?: WireNumber[]
  /** "sso" or "password". */
  preferredLoginView?: string
  ssoOptions?: unknown
  housekeepingZubID?: number
  ppmZubID?: number
  /** Who may reset a member's password: "enabled" for administrators, or "enabledForMainAdmin". */
  resetPassword?: { value?: string }
  /** The profile fields that members may hide, and whether administrators see them all the same (`showForAdmins`). */
  hideProfileInfos?: Record<string, WireFlag>
  zubEmailSettings?: { hideEmail?: WireFlag }
}

/** `Shape` as the server sends it: the named fields may be digits in a text. */
type WithWireNumbers<Shape, Field extends keyof Shape> = Omit<Shape, Field> & {
  [Key in keyof Pick<Shape, Field>]: WireNumber
}

export type WireZub = WithWireNumbers<ZubSettings, 'ID'>
export type WireZubGlobals = WithWireNumbers<ZubGlobalsRecord, 'ID' | 'housekeepingZubID' | 'ppmZubID'>
export type WireGroup = WithWireNumbers<
  Omit<GroupRecord, 'userCount' | 'externalUserCount' | 'userStatesCount'>,
  'ID' | 'zubID' | 'isPublic'
>

export function toZubGlobals(wire: WireZubGlobals): ZubGlobalsRecord {
  return {
    ...withoutNulls(wire),
    ID: toNumber(wire.ID),
    products: toList(wire.products),
    housekeepingZubID: toNumber(wire.housekeepingZubID) || undefined,
    ppmZubID: toNumber(wire.ppmZubID) || undefined,
  }
}
