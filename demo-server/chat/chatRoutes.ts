/*
 * Connects the chat endpoints to the stored chats and to the shared actions. Each handler reads
 * its parameters, finds the chat through `requested` or `managed`, and then either changes the
 * caller's own participant record or the chat itself. Settings such as pin and unread concern the
 * caller alone and send no signal from here, while changes to a group are signalled to its
 * members. Role 1 means manager and role 2 member throughout.
 */
import type { Api, Call } from '../api'
import { hasRight, membersOfGroup, memberOf } from '../hotel/hotel'
import { badRequest, refuse } from '../refusals'
import { bindTicket, embedAttachments } from '../uploads/pools'
import { activeParticipant, changeRecipients, chatOf, leaveChat, markAsRead } from './actions'
import { chatRights, type DemoChat, type DemoFeedEntry } from './model'
import { tell, tellOfFeed, tellOfParticipants, usersIn } from './signals'
import {
  activeIn,
  addChat,
  addFeedEntry,
  chatsFor,
  chatsOf,
  chatZubIDsOf,
  findParticipant,
  participantOf,
  unreadOf,
} from './store'
import { toChat } from './toWire'

/** The chats themselves: listing, creating, changing, leaving. */
export function chatRoutes(api: Api): void {
  const { demo } = api
  // Finds the chat but does not look at who is asking. Handlers check the caller's participation
  // themselves.
  const requested = ({ params }: Call) => chatOf(demo, params.number('chatID'))

  /** A group that the caller may change. */
  function managed(call: Call): DemoChat {
    const chat = requested(call)
    // The type is tested first, so a private chat is refused whatever role its participants have.
    if (chat.type !== 'group' || activeParticipant(chat, call.userID).role !== 1) refuse('no permission')
    return chat
  }

  function addOwnEntry(chat: DemoChat, userID: number, feedType: DemoFeedEntry['feedType']): void {
    // Feed entries name the participant ID, not the user ID.
    const actor = { actionBy: 'participant', actionByID: participantOf(chat, userID).ID } as const
    tellOfFeed(demo, chat, [addFeedEntry(demo, chat, { feedType, ...actor, participantIDs: [] })])
  }

  api.get('v2/chat', ({ query, userID }) => {
    const offset = query.number('offset')
    const parts = {
      participantsLimit: query.number('participantsLimit'),
      withLastMessage: query.flag('loadLastMessage'),
    }
    // Offset 20 with limit 10 gives chats 20 to 29, counted from 0. Past the end the page is
    // simply shorter or empty.
    const page = chatsFor(demo, userID).slice(offset, offset + query.number('limit'))
    return { success: true, chats: page.map((chat) => toChat(demo, chat, userID, parts)) }
  })

  api.get('v2/chat/ids-with-unread-messages', ({ userID }) => ({
    success: true,
    chatIds: chatsFor(demo, userID)
      .filter((chat) => unreadOf(chat, participantOf(chat, userID)).length > 0)
      .map(({ ID }) => ID),
  }))

  api.get('v2/chat/rights', () => ({ success: true, chatRights }))

  api.get('chat/zubs/group-chat', ({ query, userID }) => {
    if (!query.flag('idOnly')) badRequest('only IDs are asked for')
    return { success: true, zubs: chatZubIDsOf(demo, userID) }
  })

  // This pattern also fits the fixed paths registered above, such as v2/chat/rights.
  api.get('v2/chat/:chatID', (call) => {
    const chat = requested(call)
    const parts = { participantsLimit: call.query.number('participantsLimit'), withLastMessage: true }
    return { success: true, chat: toChat(demo, chat, call.userID, parts) }
  })

  api.post('v2/chat', ({ body, userID }) => {
    const type = body.oneOf('chatType', ['1To1', 'group'])
    const userIDs = body.numbers('memberUserIDs')
    // For a private chat the first member is the partner and further IDs play no part in the
    // search below. An empty list gives 0.
    const [partnerID = 0] = userIDs
    const sharedZubIDs = () => {
      const others = chatZubIDsOf(demo, partnerID)
      return chatZubIDsOf(demo, userID).filter((ID) => others.includes(ID))
    }
    // A group names its network. A private chat takes the first network of the caller that the
    // partner shares, and is refused if there is none: [1, 2, 3] against [3, 2] gives 2.
    const zubID = type === 'group' ? body.number('zubID') : (sharedZubIDs()[0] ?? refuse('no common network'))
    const right = type === 'group' ? 'createChatGroup' : 'createChat'
    if (!hasRight(memberOf(demo, userID), zubID, 'chat', right)) refuse('no permission')

    // Two members have one private chat. Whoever has deleted it for themselves gets it back.
    const known = [...chatsOf(demo).values()].find(
      (chat) =>
        type === '1To1' &&
        chat.type === type &&
        [userID, partnerID].every((ID) => usersIn(chat.participants).includes(ID)),
    )
    if (known) {
      // Brings the chat back for the caller alone. A partner who deleted it gets it back with the
      // next message, in `sendMessage`.
      participantOf(known, userID).status = 'active'
      return { success: true, newChat: { ID: known.ID } }
    }

    const recipients = { userIDs, groupIDs: body.numbers('memberGroupIDs') }
    const name = type === 'group' ? body.text('name', '') : ''
    const chat = addChat(demo, { zubID, type, name, createrID: userID, recipients })
    if (body.has('ticket')) chat.photoPoolID = bindTicket(demo, body.text('ticket'))
    // The caller learns the ID from the response, so the signal goes to the others.
    tell(
      demo,
      usersIn(activeIn(chat)).filter((ID) => ID !== userID),
      'newChatId',
      chat.ID,
    )
    return { success: true, newChat: { ID: chat.ID } }
  })

  api.patch('chat/:chatID/read', (call) => {
    markAsRead(demo, requested(call), call.userID, call.body.number('seenTime'))
    return { success: true }
  })

  api.patch('chat/:chatID/unread', (call) => {
    const isMarkedUnread = call.body.oneOf('unread', ['Y', 'N']) === 'Y'
    // A mark of its own: the read position stays where it is.
    Object.assign(participantOf(requested(call), call.userID), { isMarkedUnread })
    return { success: true }
  })

  api.patch('chat/:chatID/pin', (call) => {
    const isPinned = call.body.oneOf('pinFlag', ['Y', 'N']) === 'Y'
    // The time of pinning in seconds, with 0 for a chat that is not pinned.
    activeParticipant(requested(call), call.userID).pinTime = isPinned ? Math.floor(Date.now() / 1000) : 0
    return { success: true }
  })

  api.delete('chat/:chatID/leave', (call) => {
    const chat = requested(call)
    const others = activeIn(chat).filter(({ userID }) => userID !== call.userID)
    const isManager = activeParticipant(chat, call.userID).role === 1
    // A sole manager must first make someone else manager. If nobody else is active there is no
    // one to hand over to, and leaving is allowed.
    if (isManager && others.length > 0 && !others.some(({ role }) => role === 1))
      refuse('the group needs a manager')
    leaveChat(demo, chat, call.userID)
    return { success: true }
  })

  api.delete('chat/:chatID', (call) => {
    const chat = requested(call)
    const own = participantOf(chat, call.userID)
    // An active group member has to leave first, which records the departure in the feed. A
    // private chat can be deleted straight away.
    if (chat.type === 'group' && own.status === 'active') refuse('leave the group first')
    // Deletes the chat for the caller alone; the messages and the other participants are
    // untouched.
    own.status = 'chatDeleted'
    return { success: true }
  })

  api.patch('chat/:chatID/edit/name', (call) => {
    const chat = managed(call)
    chat.name = call.body.text('name')
    // Open clients get the new name at once, and the feed entry then records who changed it.
    tell(demo, usersIn(activeIn(chat)), 'editChat', { ID: chat.ID, name: chat.name })
    addOwnEntry(chat, call.userID, 'groupNameEdit')
    return { success: true }
  })

  api.patch('chat/:chatID/edit/image', (call) => {
    const chat = managed(call)
    chat.photoPoolID = bindTicket(demo, call.body.text('ticket'))
    const [photo] = embedAttachments(demo, chat.photoPoolID).attachements
    if (!photo) badRequest('the ticket holds no picture')
    tell(demo, usersIn(activeIn(chat)), 'editChat', { ID: chat.ID, imageUrl: photo.fileName })
    addOwnEntry(chat, call.userID, 'groupPhotoEdit')
    return { success: true }
  })

  api.patch('chat/:chatID/edit/recipients', (call) => {
    // Groups without members are dropped here, so they are neither kept as recipients nor named in
    // the feed as the source of new members.
    const groupIDs = call.body.numbers('memberGroupIDs').filter((ID) => membersOfGroup(demo, ID).length > 0)
    const recipients = { userIDs: call.body.numbers('memberUserIDs'), groupIDs }
    changeRecipients(demo, managed(call), call.userID, recipients)
    return { success: true }
  })

  api.patch('chat/:chatID/participant/role', (call) => {
    const chat = managed(call)
    // The body names a participant ID here, unlike the recipients route, which takes user IDs.
    const participant = findParticipant(chat, call.body.number('participantId'))
    participant.role = call.body.oneOf('newRole', ['manager', 'member']) === 'manager' ? 1 : 2
    tellOfParticipants(demo, chat)
    return { success: true }
  })
}
