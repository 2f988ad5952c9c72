/*
 * Builds the objects in which chats, messages, participants and feed entries are sent. toChat
 * draws on most of the others and shapes its result for one viewer, whose participation decides
 * the unread count and the last message shown. It refuses a viewer who has no part in the chat,
 * because participantOf does.
 */
import { memberOf } from '../hotel/hotel'
import type { Demo } from '../state'
import { embedAttachments } from '../uploads/pools'
import type { DemoChat, DemoFeedEntry, DemoMessage, DemoParticipant } from './model'
import { findMessage, mayStillSee, participantOf, unreadOf } from './store'

// Some numbers travel as text here, as they do from the real server.

function toUser(demo: Demo, userID: number) {
  const { ID, name, givenName, position, department, image, homezubID } = memberOf(demo, userID).record
  return { ID, name, givenName, position, department, image, homeZubID: String(homezubID) }
}

/**
 * With hasUser false, the `user` key is left out altogether rather than sent as null.
 */
export function toParticipant(demo: Demo, participant: DemoParticipant, hasUser = true) {
  const { ID, userID, role, status, lastReadMessageID, pinTime, isMarkedUnread } = participant
  return {
    ID,
    userID,
    chatRightID: String(role),
    participantStatus: status,
    muteUntil: null,
    pinChatTime: String(pinTime),
    unread: isMarkedUnread ? 'Y' : 'N',
    lastReadMessageID,
    hasNewMention: participant.hasNewMention,
    hasNewReaction: participant.hasNewReaction,
    ...(hasUser ? { user: toUser(demo, userID) } : {}),
  }
}

/**
 * Each member has at most one reaction, as the map's key is the user. Members 5 and 8 with type 1
 * and member 9 with type 3 give { 1: 2, 3: 1 }. Without reactions the result is an empty array,
 * not an empty object.
 */
export function toReactions({ reactions }: DemoMessage): Record<string, number> | [] {
  const counts = new Map<number, number>()
  for (const typeID of reactions.values()) counts.set(typeID, (counts.get(typeID) ?? 0) + 1)
  return counts.size > 0 ? Object.fromEntries(counts) : []
}

/**
 * A trashed message keeps its ID and author, but its text is replaced by a fixed marker. The
 * `trash` key exists only in that case.
 */
function toQuote({ ID, participantID, text, trashByParticipantID }: DemoMessage) {
  return trashByParticipantID
    ? { ID, participantID, text: 'deleted_message', trash: 1, trashByParticipantID }
    : { ID, participantID, text }
}

export function toMessage(demo: Demo, chat: DemoChat, message: DemoMessage, viewerID: number) {
  const { createTime, editTime, replyToID, filePoolID, reactions } = message
  const author = chat.participants.find(({ ID }) => ID === message.participantID)
  const userID = author?.userID ?? 0
  // A read mark covers everything up to it: a reader whose mark is 12 has seen message 9 too. The
  // author is left out.
  const readers = chat.participants.filter(
    (reader) => reader !== author && reader.lastReadMessageID >= message.ID,
  )
  // The message replied to goes through toQuote, so quotes are one level deep and a trashed
  // original shows only the marker. findMessage refuses if the original is not in this chat.
  // Trashing also empties the attachments, while reactions and readers stay.
  return {
    ...toQuote(message),
    chatID: chat.ID,
    userID,
    createTime: String(createTime),
    editTime: editTime ?? 0,
    replyToID: replyToID ?? null,
    repliedToMessage: replyToID ? toQuote(findMessage(chat, replyToID)) : null,
    attachements: message.trashByParticipantID ? [] : embedAttachments(demo, filePoolID).attachements,
    reactions: [
      { reactionTypeID: reactions.get(viewerID) ?? null, reactionPoolSummary: toReactions(message) },
    ],
    seenInfoList: readers.map((reader) => ({ seenByUserId: reader.userID })),
    creator: toUser(demo, userID),
  }
}

export function toFeedEntry({ participantIDs, ...entry }: DemoFeedEntry) {
  return { ...entry, participants: participantIDs, feedIDs: [entry.ID] }
}

/**
 * Users come first, then groups. Groups are sent as such, not resolved into members.
 */
export const toRecipients = ({ recipients: { userIDs, groupIDs } }: Pick<DemoChat, 'recipients'>) => [
  ...userIDs.map((objID) => ({ objType: 'user', objID })),
  ...groupIDs.map((objID) => ({ objType: 'group', objID })),
]

interface ChatParts {
  /**
   * Shortens only the list of participants; participantCount still covers the whole chat.
   */
  participantsLimit: number
  withLastMessage: boolean
}

export function toChat(demo: Demo, chat: DemoChat, viewerID: number, parts: ChatParts) {
  const own = participantOf(chat, viewerID)
  // The first participant other than the viewer. Only a 1To1 chat uses it, as otherUser.
  const partner = chat.participants.find(({ userID }) => userID !== viewerID)
  const photo = embedAttachments(demo, chat.photoPoolID).attachements
  // For a viewer whose lastVisibleID is 8, messages 5, 8 and 12 give 8 as the last one.
  const last = chat.messages.findLast((message) => mayStillSee(own, message))
  // The participants listed may have any status, but participantCount counts active ones, so the
  // two can differ even without a limit.
  return {
    ID: chat.ID,
    zubID: String(chat.zubID),
    chatType: chat.type,
    createrID: chat.createrID,
    createTime: String(chat.createTime),
    name: chat.name,
    imageUrl: photo[0]?.fileName ?? null,
    attachements: photo,
    messages: parts.withLastMessage && last ? [toMessage(demo, chat, last, viewerID)] : [],
    unreadMessagesCount: unreadOf(chat, own).length,
    participants: chat.participants
      .slice(0, parts.participantsLimit)
      .map((participant) => toParticipant(demo, participant)),
    participantCount: chat.participants.filter(({ status }) => status === 'active').length,
    recipients: toRecipients(chat),
    currentParticipant: toParticipant(demo, own),
    otherUser: chat.type === '1To1' && partner ? toUser(demo, partner.userID) : null,
    muted: false,
  }
}
