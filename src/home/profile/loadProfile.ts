/*
 * Gathers what the profile form opens with. It waits for the zub, then loads the member or a blank
 * start, the languages and the connections side by side, and last adds the locale and the
 * connections, which depend on more than one of these results. Failed connections or password
 * rules have a fallback; a failed read of the member or the languages rejects the whole load.
 */
import type { PasswordRule } from '@/common/password/passwordPolicy'
import type { Recipient } from '@/common/pickers/recipients/recipientRef'
import type { PictureFacts } from '@/common/profile/profilePicture'
import { fromServerDay } from '@/core/dates/hotelClock'
import type { LanguagesAnswer } from '@/core/language/languageChoice'
import { toUser, type UserRecord } from '@/core/members/records'
import { externalRestrictions } from '@/core/members/role/restrictions'
import { user } from '@/core/session/user'
import type { ZubGlobalsRecord } from '@/core/zubs/records'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { zubs } from '@/core/zubs/zubs'
import { getToday } from '@/lib/dates/calendar'
import { fromUtcDay, toStamp } from '@/lib/dates/stamps'
import { readEach, toFlag, toNumber, toText } from '@/lib/wire'
import { storedGroup, storedMember } from '@/shell/recipients/recipientSet'
import { credentialsApi, DEFAULT_PASSWORD_RULES } from '../credentials/credentialsApi'
import { toConnections } from './connections'
import { emptyProfile, type Profile } from './profile'
import { profileApi, type ConnectAnswer, type ProfileAnswer } from './profileApi'

/** All that the form opens with. */
export interface ProfileSource {
  zub: ZubGlobalsRecord
  profile: Profile
  languages: LanguagesAnswer['languages']
  /** The member as loaded; none for a new one. */
  member?: UserRecord
  picture?: PictureFacts
  /** A customer's own user management maintains this member of the house, so the zub's locks hold. */
  managedByUserSync?: boolean
  /** For a new member. */
  securitySettings?: PasswordRule[]
}

/**
 * The part that differs between an existing and a new member; loadProfile adds the rest.
 */
type Start = Omit<ProfileSource, 'zub' | 'languages'>

/**
 * A setting that is missing or null grants the right, so a zub without restrictions allows both
 * kinds of member.
 */
export function creationRights({ userProfileRestrictions }: ZubGlobalsRecord) {
  const { createInternalUser, canCreateExternalUser } = userProfileRestrictions?.actions ?? {}
  return {
    canCreateInternalUser: toFlag(createInternalUser ?? true),
    canCreateExternalUser: toFlag(canCreateExternalUser ?? true),
  }
}

/**
 * Every type other than 'group' is read as a member.
 */
const readStandIns = ({ absenceStandIn }: Pick<ProfileAnswer, 'absenceStandIn'>): Recipient[] =>
  readEach(absenceStandIn, ({ type, standInID }) =>
    (type === 'group' ? storedGroup : storedMember)(toNumber(standInID)),
  )

/** One that is over is none. It would have to be mended before anything else could be saved. */
export function absenceOf(answer: Pick<ProfileAnswer, 'absence' | 'absenceStandIn'>): Profile['absence'] {
  // The server's days begin at its own midnight; the form needs the start of the same calendar day
  // on this device.
  const startTime = fromServerDay(answer.absence?.startTime)
  const endTime = fromServerDay(answer.absence?.endTime)
  // The last day still counts: an absence ending on 5 March is kept on the 5th and dropped on the
  // 6th. One without an end is not over.
  const isOver = endTime !== null && endTime < toStamp(getToday())
  return isOver ? emptyProfile().absence : { startTime, endTime, standIn: readStandIns(answer) }
}

/**
 * `addTitle` is on as soon as either title is filled, `chosenGender` falls back to `gender`, and
 * `emailConfirm` starts as a copy of the address.
 */
function personalFields(member: UserRecord) {
  const { titlePrefix, titleSuffix, gender = '' } = member
  const text = (value?: string) => value ?? ''
  return {
    givenName: text(member.givenName),
    surName: text(member.surName),
    addTitle: [titlePrefix, titleSuffix].some(Boolean),
    titlePrefix: text(titlePrefix),
    titleSuffix: text(titleSuffix),
    gender,
    chosenGender: [member.chosenGender, gender].find(Boolean) ?? '',
    position: text(member.position),
    department: text(member.department),
    telefon: text(member.telefon),
    personnelNumber: text(member.personnelNumber),
    email: text(member.email),
    emailConfirm: text(member.email),
    birthDate: fromUtcDay(member.birthDate),
    startDate: fromUtcDay(member.startDate),
  }
}

async function existingMember(userID: number, zub: ZubGlobalsRecord): Promise<Start> {
  const answer = await profileApi.read(userID)
  const member = toUser(answer.user)
  // `states` arrives as one text, so 'external,showUserImage' becomes two entries. Memberships in
  // zubs that the session does not list are dropped before anything is derived from them.
  const memberships = readEach(answer.user2zubs, ({ zubID, isActivated, states, managedBy }) => ({
    ID: toNumber(zubID),
    state: toNumber(isActivated),
    states: states?.split(',') ?? [],
    managedBy,
  })).filter(({ ID }) => ID in zubs.get())
  // Found only if the membership in the current zub has the state 'external' and is not in state
  // 0. Otherwise the member counts as one of the house.
  const outside = memberships.find(
    ({ ID, state, states }) => ID === zub.ID && state !== 0 && states.includes('external'),
  )
  // Filters the membership's states below, so that 'external' and the like reach `isExternal` only
  // if they are restrictions themselves.
  const restrictions = externalRestrictions({ complete: true }).map(({ value }) => value)

  // The defaults come first and are overwritten. `locale` and `connections` keep theirs until
  // loadProfile sets them. Groups that the lookup in this zub does not find drop out through the
  // empty array.
  const profile: Profile = {
    ...emptyProfile(),
    ...personalFields(member),
    userID,
    hideEmail: toFlag(answer.hideEmail),
    hideTitles: toFlag(answer.hideTitles),
    forceDateForTimeago: toFlag(answer.forceDateForTimeago),
    startingPage: [answer.startingPage].find(Boolean) ?? null,
    autoLogout: String(answer.autoLogout ?? -1),
    zubs: memberships
      .filter(({ state }) => [0, 1, 4].includes(state))
      .map(({ ID, states }) => ({ ID, showImage: states.includes('showUserImage') })),
    groups: zubs
      .getUser2Groups(userID)
      .flatMap((ID) => zubs.getGroup(ID, zub.ID) ?? [])
      .filter(({ isPublic }) => isPublic !== 0),
    isExternal: creationRights(zub).canCreateExternalUser
      ? outside?.states.filter((state) => restrictions.includes(state))
      : undefined,
    absence: absenceOf(answer),
  }
  // The query after the image changes with `lastChange`, so a browser does not show a cached older
  // picture.
  return {
    profile,
    member,
    picture: {
      hasImage: answer.user.hasImage,
      image: `${member.image ?? ''}?v=${member.lastChange ?? ''}`,
      imageInfos: answer.imageInfos,
    },
    managedByUserSync: !outside && memberships.some(({ managedBy }) => managedBy === 'apiCustomer'),
  }
}

/**
 * If the rules cannot be read, the defaults let the form open all the same. Where no internal
 * member may be created, `isExternal` starts as an empty list: an outside member without
 * restrictions.
 */
async function newMember(zub: ZubGlobalsRecord): Promise<Start> {
  return {
    securitySettings: await credentialsApi.rulesOfZub().catch(() => DEFAULT_PASSWORD_RULES),
    profile: {
      ...emptyProfile(),
      zubs: [{ ID: zub.ID, showImage: true }],
      hideEmail: toFlag(zub.zubEmailSettings?.hideEmail),
      isExternal: creationRights(zub).canCreateInternalUser ? undefined : [],
    },
  }
}

/** Without `userID`, the start for a new member of the current zub. */
export async function loadProfile(userID?: number): Promise<ProfileSource> {
  const zub = zubGlobals.zub ?? (await zubGlobals.promise)
  const noConnections: ConnectAnswer = {}
  // Those who are not administrators of the zub get the empty answer without a request.
  const [start, languages, connect] = await Promise.all([
    userID ? existingMember(userID, zub) : newMember(zub),
    // A form that could not name the member's language would save the default in its place.
    user.getAvailableLanguages(),
    user.getUserIsAdmin(user.get(), zub.ID)
      ? profileApi.readConnections().catch(() => noConnections)
      : noConnections,
  ])
  // The member refers to a language by its ID, the form by its key in `languages`, hence the
  // search. Without a match the locale is empty.
  const language = toText(start.member?.language)
  const locale = Object.keys(languages).find((key) => toText(languages[key]?.ID) === language) ?? ''
  const connections = toConnections(connect, zubs.getUser2Groups(userID ?? 0))
  // The two late values must follow the spread of `start.profile`, or its empty defaults would
  // replace them.
  return { ...start, zub, languages, profile: { ...start.profile, locale, connections } }
}
