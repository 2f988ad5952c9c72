import type { MemberPage } from '@/common/pickers/recipients/memberCache'
import type { LanguagesAnswer } from '@/core/language/languageChoice'
import type { WireMembership, WireUser } from '@/core/members/records'
import type { BaseData, CurrentZubAnswer } from '@/core/zubs/api'
import { offeredLanguages } from '../../tools/texts/languages'
import type { Api } from '../api'
import { Fields } from '../fields'
import { HANDBOOK_CATEGORY } from '../reference/categories'
import { badRequest, refuse } from '../refusals'
import { hotelOf, memberOf, membersOfGroup, zubIDsOf, zubOf } from './hotel'
import { HELP_ZUB } from './ids'
import type { DemoMember } from './members'
import { grantsByRole, toRightsTable } from './rights'
import { toZubGlobals } from './zubs'

const MAX_MEMBERS_PER_REQUEST = 100

/** The languages that the client beside this server can show. */
export const languages: LanguagesAnswer['languages'] = Object.fromEntries(
  offeredLanguages(process.cwd()).map(({ id, name, native }) => [id, { ID: id, name, native }]),
)

function mapOf<Item, Value>(items: Item[], entry: (item: Item) => [number, Value]): Record<string, Value> {
  return Object.fromEntries(items.map(entry))
}

/** Numbers travel as text here, as they do from the real server. */
function membershipsIn(zubID: number, members: DemoMember[]): WireMembership[] {
  return members.flatMap(({ ID, record, memberships }) =>
    memberships
      .filter((membership) => membership.zubID === zubID)
      .map(({ isActivated, managedBy = [], states = [] }) => ({
        userID: String(ID),
        homezubID: String(record.homezubID),
        isActivated: String(isActivated),
        managedBy: managedBy.join(),
        states: states.join(),
      })),
  )
}

function slim({ ID, name, position, department, homezubID, image, lastChange, gender }: WireUser): WireUser {
  return { ID, name, position, department, homezubID, image, lastChange, gender }
}

export function hotelRoutes(api: Api): void {
  const { demo } = api
  const hotel = hotelOf(demo)
  const allMembers = () => [...hotel.members.values()]
  const zubIDsFor = (userID: number) => zubIDsOf(memberOf(demo, userID)).filter((ID) => !hotel.lockedZubs[ID])
  const groupsFor = (userID: number) => hotel.groups.filter(({ zubID }) => zubIDsFor(userID).includes(zubID))

  api.get('zub.json', ({ userID }): BaseData['zub.json'] => ({
    success: true,
    zubs: zubIDsFor(userID).map((ID) => {
      const { settings, ...zub } = zubOf(demo, ID)
      return zub
    }),
    names: mapOf(hotel.zubs, ({ ID, name }) => [ID, name]),
    helpZubs: {
      [HELP_ZUB]: { ID: HELP_ZUB, name: 'Morvaine guide', handbookRoot: { ID: HANDBOOK_CATEGORY.helpRoot } },
    },
    lockedZubs: hotel.lockedZubs,
  }))

  api.get('zub/current.json', ({ zubID }): CurrentZubAnswer => ({
    success: true,
    zub: toZubGlobals(zubOf(demo, zubID)),
  }))

  api.get('group.json', ({ userID }): BaseData['group.json'] => ({
    success: true,
    groups: mapOf(groupsFor(userID), (group) => [
      group.ID,
      { ...group, meta: { color: group.color, tagList: JSON.stringify(group.isPublic ? [group.name] : []) } },
    ]),
  }))

  api.get('zub2user.json', ({ userID }): BaseData['zub2user.json'] => ({
    success: true,
    zub2user: mapOf(zubIDsFor(userID), (zubID) => [zubID, membershipsIn(zubID, allMembers())]),
  }))

  api.get('group2user.json', ({ userID }): BaseData['group2user.json'] => {
    const groupIDs = groupsFor(userID).map(({ ID }) => ID)
    return {
      success: true,
      group2user: mapOf(groupIDs, (ID) => [ID, membersOfGroup(demo, ID).map((member) => member.ID)]),
      user2group: mapOf(allMembers(), (member) => [
        member.ID,
        member.groupIDs.filter((ID) => groupIDs.includes(ID)),
      ]),
    }
  })

  api.get('user/rightInfo.json', ({ userID }) => {
    const table = toRightsTable(grantsByRole[memberOf(demo, userID).role])
    return { rights: mapOf(zubIDsFor(userID), (zubID) => [zubID, table]) }
  })

  api.post('user/multiple.json', ({ body }) => {
    const userIDs = body.numbers('userIDs')
    if (userIDs.length > MAX_MEMBERS_PER_REQUEST) badRequest('too many userIDs')
    return { success: true, users: userIDs.flatMap((ID) => hotel.members.get(ID)?.record ?? []) }
  })

  api.get('user.json', ({ query, userID, request }): MemberPage => {
    const asked = [query.raw['zubIds[]'] ?? query.raw.zubIds ?? []].flat().map(Number)
    const zubIDs = zubIDsFor(userID).filter((ID) => !asked.length || asked.includes(ID))
    const members = allMembers().filter(({ memberships }) =>
      memberships.some(({ zubID }) => zubIDs.includes(zubID)),
    )
    const offset = query.number('offset', 0)
    const end = offset + query.number('limit')
    return {
      success: true,
      users: members
        .slice(offset, end)
        .map(({ record }) => (query.flag('slimVersion') ? slim(record) : record)),
      next: end < members.length ? request.url.slice(1).replace(/offset=\d+/, `offset=${end}`) : null,
    }
  })

  api.get('user/:userID.json', ({ params }) => memberOf(demo, params.number('userID')).record)

  api.post('user/saveUserOption', ({ body, userID }) => {
    const { record } = memberOf(demo, userID)
    if (body.text('valueType') !== 'array') badRequest('only lists can be added to')
    const key = body.text('key')
    Object.assign(record, { [key]: [...new Fields(record).list(key), body.text('value')] })
    return { success: true }
  })

  api.post('admin/requestDeviceApproval', ({ body }) => {
    body.text('deviceID')
    const zubID = body.number('zubID')
    if (hotel.lockedZubs[zubID] !== 'no_request') refuse('nothing to request')
    hotel.lockedZubs[zubID] = 'requested'
    return { success: true }
  })

  api.post('admin/changeRole', ({ body, userID }) => {
    if (!memberOf(demo, userID).record.isAdmin) refuse('no rights')
    const { record, memberships } = memberOf(demo, body.number('userID'))
    record.role = body.text('role')
    const states = record.role === 'external' ? ['external', ...body.list('externalOptions').map(String)] : []
    for (const membership of memberships) membership.states = states
    return { success: true }
  })

  api.open.get('gettext/getAvailableLanguages', () => ({ success: true, languages }))
}
