/*
 * Turns the server's chat endpoints into typed promises. Reading calls go through `ajax`, have
 * `ensureHolds` check the answer for the field they need, and map the wire shapes to the app's own
 * records; writing calls hand their answer to `ensureNotRefused`. Nothing is cached or caught
 * here, so a failure reaches the caller as a rejected promise, and the caller decides whether to
 * report it or let it go. `getMembers` and `readParticipants` are the shared requests behind the
 * contact, group and participant listings.
 */
import { ajax } from '@/core/http/ajax'
import { ensureHolds, ensureNotRefused } from '@/core/http/answers'
import { path } from '@/lib/path'
import { toFlag, toList, toNumber, type WireFlag, type WireList, type WireNumber } from '@/lib/wire'
import { toChatRightsTable, type ChatRightsTable } from './chatRights'
import { generateChatObject, type ChatRecord, type ChatType, type WireChat } from './chatRecord'
import {
  getEnrichedParticipants,
  isActive,
  isChatManager,
  toChatUser,
  type ChatParticipant,
  type ChatUser,
  type WireChatUser,
  type WireParticipant,
} from './participants'
import { toChatRecipients, type ChatRecipients, type WireRecipient } from './recipients'

/**
 * Both the page size asked for and the sign that another page may follow. The two uses have to
 * agree: if a full page held fewer rows than this, `getAllParticipants` would stop after the first
 * one.
 */
const MOST_PARTICIPANTS = 1000

/** Someone to chat with. */
export interface ChatContact extends ChatUser {
  /** The networks in which the member can chat with them. */
  chatZubIds: number[]
}

type WireContact = WireChatUser & { chatZubIds?: WireList<WireNumber> }
type WireGroup = { ID: WireNumber; name?: string | null }

interface WireMembers {
  users?: { data?: WireList<WireContact>; hasMoreListing?: WireFlag } | null
  groups?: { data?: WireList<WireGroup>; hasMoreListing?: WireFlag } | null
}

interface MembersRequest {
  zubId?: number | null
  /** From 1. */
  page: number
  limit?: number
  searchTerm?: string
}

const toContact = (wire: WireContact): ChatContact => ({
  ...toChatUser(wire),
  chatZubIds: toList(wire.chatZubIds).map(toNumber),
})

/**
 * One endpoint lists both people and groups. Each call asks for one kind and switches the other
 * off, so the two listings page independently of each other.
 */
async function getMembers(
  kind: 'users' | 'groups',
  { zubId, page, limit = 20, searchTerm }: MembersRequest,
): Promise<WireMembers> {
  const isUsers = kind === 'users'
  // For kind 'groups', page 2 and no limit given, this sends groupsPageNo 2 and groupsLimit 20,
  // with usersPageNo null and usersLimit 0. An empty search term goes out as null, the same as no
  // search.
  const params = {
    zubId,
    loadUsers: isUsers,
    loadGroups: !isUsers,
    usersPageNo: isUsers ? page : null,
    usersLimit: isUsers ? limit : 0,
    groupsPageNo: isUsers ? null : page,
    groupsLimit: isUsers ? 0 : limit,
    searchTerm: searchTerm || null,
  }
  // `kind` is also the name of the answer's field, so the check fits whichever listing was asked
  // for.
  return ensureHolds(await ajax<WireMembers>('v2/chat/members', { params }).get(), kind)
}

/**
 * What is left out falls back to the first ten rows, with user data and without a search.
 */
interface ParticipantsPart {
  offset?: number
  limit?: number
  loadUsers?: boolean
  searchTerm?: string
}

/** As the server counts them: who was added again may stand there twice. */
async function readParticipants(
  chatID: number,
  { offset = 0, limit = 10, loadUsers = true, searchTerm = '' }: ParticipantsPart,
): Promise<WireParticipant[]> {
  const params = { offset, limit, loadUsers, distinctUsers: true, searchTerm: searchTerm || null }
  const answer = await ajax<{ participants?: WireList<WireParticipant> }>(
    path`v2/chat/${chatID}/participants`,
    { params },
  ).get()
  return toList(ensureHolds(answer, 'participants').participants)
}

/** The server's endpoints for chats and those who take part in them. What is in a chat is the `messagesApi`'s. */
export const chatApi = {
  async getChatsV2(offset = 0, limit = 10): Promise<ChatRecord[]> {
    const params = { loadLastMessage: true, participantsLimit: 20, offset, limit }
    const answer = await ajax<{ chats?: WireList<WireChat> }>('v2/chat', { params }).get()
    return toList(ensureHolds(answer, 'chats').chats).map(generateChatObject)
  },

  async getChatDetailsV2(chatID: number): Promise<ChatRecord> {
    const params = { participantsLimit: 20 }
    const answer = await ajax<Partial<WireChat> & { chat?: WireChat }>(path`v2/chat/${chatID}`, {
      params,
    }).get()
    // What the server puts beside `chat`, such as the member's own status, is merged in first, so
    // that a field inside `chat` wins where both name it.
    const { chat, ...beside } = ensureHolds(answer, 'chat')
    // The type allows an answer without a chat. Throwing here keeps `generateChatObject` from
    // building a record out of the leftovers.
    if (!chat) throw new Error('The answer holds no chat')
    return generateChatObject({ ...beside, ...chat })
  },

  async getChatIdsWithUnreadMessages(): Promise<number[]> {
    const answer = await ajax<{ chatIds?: WireList<WireNumber> }>('v2/chat/ids-with-unread-messages').get()
    return toList(ensureHolds(answer, 'chatIds').chatIds).map(toNumber)
  },

  /** The member's chat networks. */
  async getChatZubs(): Promise<number[]> {
    const params = { idOnly: true }
    const answer = await ajax<{ zubs?: WireList<WireNumber> }>('chat/zubs/group-chat', { params }).get()
    return toList(ensureHolds(answer, 'zubs').zubs).map(toNumber)
  },

  async getChatRights(): Promise<ChatRightsTable> {
    const answer = await ajax<{ chatRights?: unknown }>('v2/chat/rights').get()
    return toChatRightsTable(ensureHolds(answer, 'chatRights').chatRights)
  },

  getChatParticipants: async (chatID: number, part: ParticipantsPart): Promise<ChatParticipant[]> =>
    getEnrichedParticipants(await readParticipants(chatID, part)),

  /** Everybody in the chat, by their IDs and roles. A chat's own record names only the first few. */
  async getAllParticipants(chatID: number): Promise<ChatParticipant[]> {
    // Holds the raw rows, repeats included, because its length is the next offset. Counting
    // distinct people instead would shift the window: after 1000 rows with 999 people, offset 999
    // would read the last row again.
    const all: WireParticipant[] = []
    let page: WireParticipant[]
    do {
      page = await readParticipants(chatID, {
        offset: all.length,
        limit: MOST_PARTICIPANTS,
        loadUsers: false,
      })
      // Must come before the loop's test and the next request, which takes its offset from the new
      // length. A chat of exactly 2000 rows costs a third request, whose empty page ends the loop;
      // 1001 rows take two.
      all.push(...page)
    } while (page.length >= MOST_PARTICIPANTS)
    // Done once over all pages, so that somebody listed on two of them is still seen as one
    // person.
    return getEnrichedParticipants(all)
  },

  /** Whether the chat would lose its last manager if that participant went. */
  async isOnlyManager(chatID: number, participant: ChatParticipant): Promise<boolean> {
    // Answers at once for an ordinary member, without loading the list.
    if (!isChatManager(participant)) return false
    // Reads the full list, since a manager may stand beyond the few participants in the chat's
    // record. It goes through `chatApi` rather than `this`, so the method also works when passed
    // on as a bare function.
    const others = (await chatApi.getAllParticipants(chatID)).filter(({ ID }) => ID !== participant.ID)
    // A manager who is no longer active does not count. With nobody else in the chat the answer is
    // true. If the list cannot be read, the promise rejects instead of answering false.
    return !others.some((other) => isActive(other) && isChatManager(other))
  },

  async getChatRecipientsV2(chatID: number, groupsOnly = false): Promise<ChatRecipients> {
    const params = { groupsOnly, loadObjects: false }
    const answer = await ajax<{ recipients?: WireList<WireRecipient> }>(path`v2/chat/${chatID}/recipients`, {
      params,
    }).get()
    return toChatRecipients(toList(ensureHolds(answer, 'recipients').recipients))
  },

  async getUserMembers(request: MembersRequest): Promise<{ data: ChatContact[]; hasMoreListing: boolean }> {
    // `users` may be null even in an accepted answer, hence the optional access below.
    const { users } = await getMembers('users', request)
    return { data: toList(users?.data).map(toContact), hasMoreListing: toFlag(users?.hasMoreListing) }
  },

  async getGroupMembers(
    request: MembersRequest,
  ): Promise<{ data: { ID: number; name: string }[]; hasMoreListing: boolean }> {
    const { groups } = await getMembers('groups', request)
    // A group without a name gets an empty string, so callers can search or sort by name without a
    // null check.
    const data = toList(groups?.data).map(({ ID, name }) => ({ ID: toNumber(ID), name: name ?? '' }))
    return { data, hasMoreListing: toFlag(groups?.hasMoreListing) }
  },

  /** Answers the new chat's ID. */
  async createChat(chat: {
    zubID: number | undefined
    name: string
    chatType: ChatType
    memberUserIDs: number[]
    memberGroupIDs: number[]
    /** The upload ticket of the group photo. */
    ticket: string | null
  }): Promise<number> {
    const answer = await ajax<{ newChat?: { ID?: WireNumber } | null }>('v2/chat').post(chat)
    // A refusal is thrown first, with its own error. What remains is an accepted answer that names
    // no usable ID.
    const chatID = toNumber(ensureNotRefused(answer).newChat?.ID)
    // Zero and NaN both end here, so a caller that gets a number can open the chat with it.
    if (!chatID) throw new Error('Failed to create chat or retrieve chat ID.')
    return chatID
  },

  // Flags travel as 'Y' and 'N', not as booleans. `useReadMarking` sends false here when the
  // member comes back to a chat they had put aside.
  markChatAsUnread: (chatID: number, unread: boolean) =>
    ajax(path`/chat/${chatID}/unread`)
      .patch({ unread: unread ? 'Y' : 'N' })
      .then(ensureNotRefused),

  pinChat: (chatID: number, pinned: boolean) =>
    ajax(path`chat/${chatID}/pin`)
      .patch({ pinFlag: pinned ? 'Y' : 'N' })
      .then(ensureNotRefused),

  leaveChat: (chatID: number) =>
    ajax(path`/chat/${chatID}/leave`)
      .delete()
      .then(ensureNotRefused),

  /** For the member only. */
  deleteChat: (chatID: number) =>
    ajax(path`/chat/${chatID}`)
      .delete()
      .then(ensureNotRefused),

  editGroupChatName: (chatID: number, name: string) =>
    ajax(path`/chat/${chatID}/edit/name`)
      .patch({ name })
      .then(ensureNotRefused),

  editGroupChatImage: (chatID: number, ticket: string) =>
    ajax(path`/chat/${chatID}/edit/image`)
      .patch({ ticket })
      .then(ensureNotRefused),

  // The form's `userIDs` and `groupIDs` go out under the same names that `createChat` uses for its
  // members.
  editGroupChatRecipients: (chatID: number, { userIDs, groupIDs }: ChatRecipients) =>
    ajax(path`/chat/${chatID}/edit/recipients`)
      .patch({ memberUserIDs: userIDs, memberGroupIDs: groupIDs })
      .then(ensureNotRefused),

  changeParticipantRole: (chatID: number, participantId: number, newRole: 'manager' | 'member') =>
    ajax(path`chat/${chatID}/participant/role`)
      .patch({ participantId, newRole })
      .then(ensureNotRefused),

  // Sent again on each connection, by `register` in the chat events, because the server ties the
  // subscription to the connection.
  subscribeToChatEvents: () => ajax('v2/chat/subscribe-to-chat-events').put({}, false).then(ensureNotRefused),
}
