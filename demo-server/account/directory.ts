/*
 * Serves the member directory one page at a time. Members who share a zub with the caller are
 * narrowed by group and by a search in the name, then sorted, and only then cut to the page, so
 * the order holds across pages.
 */
import type { DirectoryAnswer } from '@/home/members/directory/directoryApi'
import type { Api } from '../api'
import { hotelOf, memberOf, zubIDsOf } from '../hotel/hotel'
import type { DemoMember } from '../hotel/members'
import { badRequest } from '../refusals'
import { sessionsOf } from '../session/sessions'

const PAGE_SIZE = 25
const textOrders = ['surName', 'givenName', 'position', 'department'] as const

const namesOf = (records: { ID: number; name: string }[]) =>
  Object.fromEntries(records.map(({ ID, name }) => [ID, { name }]))

export function directoryRoutes(api: Api): void {
  const { demo } = api

  function orderBy(sortBy: string): (a: DemoMember, b: DemoMember) => number {
    // The later a member's last session stands in the list, the higher that member comes. With
    // logins 7, 3, 7, member 7 has index 2 and member 3 index 1; one without a session has -1 and
    // comes last.
    if (sortBy === 'lastLogin') {
      const logins = [...sessionsOf(demo).values()].map(({ userID }) => userID)
      return (a, b) => logins.lastIndexOf(b.ID) - logins.lastIndexOf(a.ID)
    }
    const field = textOrders.find((name) => name === sortBy) ?? badRequest(`cannot sort by ${sortBy}`)
    return (a, b) => (a.record[field] ?? '').localeCompare(b.record[field] ?? '')
  }

  api.post('zub/userslisting', ({ body, userID }): DirectoryAnswer => {
    const { members, zubs, groups } = hotelOf(demo)
    // A requested zub can only narrow the caller's own. One the caller does not belong to leaves
    // no zubs, and so an empty listing.
    const zubIDs = zubIDsOf(memberOf(demo, userID)).filter((ID) => ID === body.number('zubID', ID))
    // Pages count from 1: page 1 starts at index 0, page 3 at 50.
    const first = (body.number('pageNumber') - 1) * PAGE_SIZE
    const found = [...members.values()]
      .filter((member) => zubIDsOf(member).some((ID) => zubIDs.includes(ID)))
      .filter(({ groupIDs }) => !body.has('groupID') || groupIDs.includes(body.number('groupID')))
      .filter(({ record }) => record.name.toLowerCase().includes(body.text('searchUser', '').toLowerCase()))
      .sort(orderBy(body.text('sortBy')))
    return {
      userListing: found.slice(first, first + PAGE_SIZE).map(({ record }) => record),
      zubsInfo: namesOf(zubs),
      groupsInfo: namesOf(groups.filter(({ isPublic }) => isPublic === 1)),
    }
  })
}
