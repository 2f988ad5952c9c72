/*
 * Serves the people side of the chats: whom a caller could write to, who is in a chat, and to whom
 * it is addressed. The search over members and groups gathers candidates from the caller's own
 * chat zubs, filters and sorts them by name and only then cuts out a page. The routes for one chat
 * look up the caller's membership before they answer.
 */
import type { Api } from '../api'
import type { Fields } from '../fields'
import { hotelOf, memberOf, membersOfZub } from '../hotel/hotel'
import { badRequest } from '../refusals'
import { chatOf } from './actions'
import { chatZubIDsOf, hasChat, participantOf } from './store'
import { toParticipant, toRecipients } from './toWire'

/** A page of the kind that the prefix names. Pages count from 1. */
function pageOf<Entry>(all: Entry[], query: Fields, prefix: 'users' | 'groups') {
  const limit = query.number(`${prefix}Limit`)
  const pageNo = query.number(`${prefix}PageNo`, 1)
  if (pageNo < 1) badRequest('pages count from 1')
  // With 45 entries and a limit of 20, page 2 takes entries 20 to 39 and reports more, as 40 is
  // below 45; page 3 takes the last five and reports none.
  return {
    data: all.slice((pageNo - 1) * limit, pageNo * limit),
    hasMoreListing: pageNo * limit < all.length,
  }
}

/** Who can be in a chat, and who is. */
export function participantRoutes(api: Api): void {
  const { demo } = api

  api.get('v2/chat/members', ({ query, userID }) => {
    // Without a `zubId` each ID is compared with itself, so all stay. One that the caller does not
    // have leaves the list empty, and with it both results.
    const zubIDs = chatZubIDsOf(demo, userID).filter((ID) => ID === query.number('zubId', ID))
    // An empty term is part of every name, so no search means no filter.
    const term = query.text('searchTerm', '').trim().toLowerCase()
    const isFound = ({ name }: { name: string }) => name.toLowerCase().includes(term)
    const byName = (a: { name: string }, b: { name: string }) => a.name.localeCompare(b.name)

    // The set keeps somebody who belongs to several zubs from being listed more than once.
    const memberIDs = new Set(zubIDs.flatMap((ID) => membersOfZub(demo, ID)).map(({ ID }) => ID))
    const users = [...memberIDs]
      .filter((ID) => ID !== userID && zubIDs.some((zubID) => hasChat(demo, ID, zubID)))
      .map((ID) => ({
        ...memberOf(demo, ID).record,
        chatZubIds: chatZubIDsOf(demo, ID).filter((zubID) => zubIDs.includes(zubID)),
      }))
      .map(({ ID, name, department, image, chatZubIds }) => ({ ID, name, department, image, chatZubIds }))
    const groups = hotelOf(demo).groups.filter(
      ({ zubID, isPublic }) => zubIDs.includes(zubID) && isPublic === 1,
    )
    return {
      success: true,
      users: query.flag('loadUsers') ? pageOf(users.filter(isFound).sort(byName), query, 'users') : undefined,
      groups: query.flag('loadGroups')
        ? pageOf(groups.filter(isFound).sort(byName), query, 'groups')
        : undefined,
    }
  })

  api.get('v2/chat/:chatID/participants', ({ params, query, userID }) => {
    const chat = chatOf(demo, params.number('chatID'))
    participantOf(chat, userID)
    const term = query.text('searchTerm', '').trim().toLowerCase()
    const offset = query.number('offset')
    // Filtering comes before the cut, so the offset counts matches and not participants.
    const found = chat.participants.filter((other) =>
      memberOf(demo, other.userID).record.name.toLowerCase().includes(term),
    )
    return {
      success: true,
      participants: found
        .slice(offset, offset + query.number('limit'))
        .map((participant) => toParticipant(demo, participant, query.flag('loadUsers'))),
    }
  })

  api.get('v2/chat/:chatID/participants/:participantID', ({ params, query, userID }) => {
    const chat = chatOf(demo, params.number('chatID'))
    participantOf(chat, userID)
    // This is the membership ID, not the user's. Without a match the answer has no participant.
    const participant = chat.participants.find(({ ID }) => ID === params.number('participantID'))
    return {
      success: true,
      participant: participant && toParticipant(demo, participant, query.flag('loadUser')),
    }
  })

  api.get('v2/chat/:chatID/recipients', ({ params, userID }) => {
    const chat = chatOf(demo, params.number('chatID'))
    participantOf(chat, userID)
    return { success: true, recipients: toRecipients(chat) }
  })
}
