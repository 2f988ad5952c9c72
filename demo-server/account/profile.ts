/*
 * Shows and changes member profiles and registers new members. Both writing routes check rights
 * and the name first, then leave the fields to applyPersonal and applyMemberships, which change
 * the member object they are given. Absences are kept apart from the record, in the reference
 * data, and are set or deleted with each save of a profile.
 */
import type { ConnectAnswer, ProfileAnswer } from '@/home/profile/profileApi'
import type { Api } from '../api'
import type { Fields } from '../fields'
import { hasRight, hotelOf, memberOf, zubIDsOf } from '../hotel/hotel'
import type { DemoMember } from '../hotel/members'
import { referenceOf } from '../reference/seed'
import { badRequest, refuse } from '../refusals'
import { findByName } from '../session/login'
import { applyMemberships, applyPersonal, readAbsence } from './profileChanges'

export function profileRoutes(api: Api): void {
  const { demo } = api
  const isAdmin = (userID: number) => memberOf(demo, userID).record.isAdmin

  /** The full name is what members log in with. */
  function ensureNameIsFree(body: Fields, member?: DemoMember): void {
    // The name is put together just as applyPersonal does it, so what is checked is what will be
    // stored. On a change the member is passed along, so that keeping one's own name is no clash;
    // on registration any holder counts.
    const holder = findByName(demo, `${body.text('givenName')} ${body.text('surName')}`)
    if (holder && holder !== member)
      refuse('nameTaken', { errors: ['Another member already has this name.'] })
  }

  api.get('user/settings.json', ({ query }): ProfileAnswer => {
    const { ID, record, memberships } = memberOf(demo, query.number('userID'))
    const { autoLogout, hideEmail, hideTitles, forceDateForTimeago, startingPage } = record
    const absence = referenceOf(demo).absences.get(ID)
    // In user2zubs, states becomes one comma-separated text: a membership with the state external
    // and a visible picture gives external,showUserImage.
    return {
      success: true,
      autoLogout,
      hideEmail,
      hideTitles,
      forceDateForTimeago,
      startingPage,
      absence,
      user: { ...record, hasImage: Boolean(record.image) },
      absenceStandIn: absence?.standInList,
      user2zubs: memberships.map(({ zubID, isActivated, states = [], isSynced, hidesImage }) => ({
        zubID,
        isActivated,
        managedBy: isSynced ? 'apiCustomer' : null,
        states: [...states, ...(hidesImage ? [] : ['showUserImage'])].join(),
      })),
    }
  })

  api.get('admin/getConnectForProfile.json', ({ userID, zubID }): ConnectAnswer => {
    const otherIDs = zubIDsOf(memberOf(demo, userID)).filter((ID) => ID !== zubID)
    const groupsOf = (ID: number) =>
      hotelOf(demo)
        .groups.filter((group) => group.zubID === ID && group.isPublic === 1)
        .map((group) => ({ ...group, meta: { color: group.color } }))
    // Each group ID maps to null here; the groups themselves go under groupsByZub, by the same zub
    // IDs. The zub of the call is in neither.
    return {
      connectClearances: Object.fromEntries(
        otherIDs.map((ID) => [ID, Object.fromEntries(groupsOf(ID).map((group) => [group.ID, null]))]),
      ),
      groupsByZub: Object.fromEntries(otherIDs.map((ID) => [ID, groupsOf(ID)])),
    }
  })

  api.post('user/changeUserSettings', ({ body, userID, zubID }) => {
    const member = memberOf(demo, body.number('userID'))
    // Members may edit themselves; for anyone else they need the right to edit profiles in the zub
    // of the call.
    if (member.ID !== userID && !hasRight(memberOf(demo, userID), zubID, 'profile', 'edit'))
      refuse('no rights')
    ensureNameIsFree(body, member)

    applyPersonal(demo, member, body)
    // When the caller is no administrator, membership fields in the body are passed over without
    // an error.
    if (isAdmin(userID)) applyMemberships(demo, member, zubID, body)
    const absence = readAbsence(body)
    if (absence) referenceOf(demo).absences.set(member.ID, absence)
    else referenceOf(demo).absences.delete(member.ID)
    member.record.lastChange = Number(member.record.lastChange) + 1
    return { success: true, userChanged: member.record }
  })

  api.post('user/register', ({ body, userID, zubID }) => {
    if (!isAdmin(userID)) refuse('no rights')
    if (body.text('pwd1') !== body.text('pwd2')) badRequest('the passwords differ')
    ensureNameIsFree(body)

    const { members } = hotelOf(demo)
    // One above the highest ID in use: 40 after 39.
    const ID = Math.max(...members.keys()) + 1
    // The name stays empty until applyPersonal fills it in. The followUp makes the first settings
    // ask for the agreements and a new password.
    const member: DemoMember = {
      ID,
      record: { ID, name: '', homezubID: zubID, lastChange: 1, iconCounter: true, mobilePinNotSet: true },
      password: body.text('pwd1'),
      followUp: 'acceptionRequired',
      role: body.has('isExternal') ? 'outside' : 'staff',
      memberships: [{ zubID, isActivated: 1 }],
      groupIDs: [],
    }
    applyPersonal(demo, member, body)
    applyMemberships(demo, member, zubID, body)
    // Added last, so a bad date in the form leaves no half-made member behind.
    members.set(ID, member)
    return { success: true, userID: ID }
  })
}
