/*
 * Keeps a demo's chats in memory, and creates and finds what belongs to them: participants,
 * messages and feed entries. One counter numbers all of these, so a message added later has a
 * higher ID, and read marks and visibility limits work by comparing message IDs. addChat turns the
 * recipients into participants once, at creation; the lookups then search the chat's own arrays
 * and refuse when nothing matches.
 */
import { now } from '../clock'
import { hasRight, hotelOf, memberOf, membersOfGroup, zubIDsOf } from '../hotel/hotel'
import { refuse } from '../refusals'
import { defineState, type Demo } from '../state'
import type { ChatRole, DemoChat, DemoFeedEntry, DemoMessage, DemoParticipant } from './model'

/**
 * Room for the counter's numbers within one zub. With the counter at 7, a chat in zub 1 gets ID 7
 * and one in zub 2 gets 4294967303.
 */
const IDS_PER_ZUB = 2 ** 32

const stateOf = defineState(() => ({ lastID: 0, chats: new Map<number, DemoChat>() }))

export const chatsOf = (demo: Demo) => stateOf(demo).chats

/** Chat IDs tell the zub; the rest count through. */
const nextID = (demo: Demo) => ++stateOf(demo).lastID

export function hasChat(demo: Demo, userID: number, zubID: number): boolean {
  return hasRight(memberOf(demo, userID), zubID, 'chat', 'accessChat')
}

/** The zubs in which the member can chat. */
export function chatZubIDsOf(demo: Demo, userID: number): number[] {
  const zubs = hotelOf(demo).zubs.filter(({ products }) => products.includes('chat'))
  // Two conditions must hold: the zub has the chat product, and the member has the right to use it
  // there.
  return zubIDsOf(memberOf(demo, userID)).filter(
    (ID) => zubs.some((zub) => zub.ID === ID) && hasChat(demo, userID, ID),
  )
}

export type Recipients = DemoChat['recipients']

/** Everybody whom the recipients stand for. */
export function usersAmong(demo: Demo, zubID: number, { userIDs, groupIDs }: Recipients): number[] {
  const inGroups = groupIDs.flatMap((ID) => membersOfGroup(demo, ID)).map(({ ID }) => ID)
  // A member who is named and also belongs to a group appears once. Whoever lacks the chat right
  // in this zub drops out, even when named.
  return [...new Set([...userIDs, ...inGroups])].filter((ID) => hasChat(demo, ID, zubID))
}

export function addParticipant(demo: Demo, chat: DemoChat, userID: number, role: ChatRole): DemoParticipant {
  const participant: DemoParticipant = {
    ID: nextID(demo),
    userID,
    role,
    status: 'active',
    lastReadMessageID: 0,
    pinTime: 0,
    isMarkedUnread: false,
    hasNewMention: false,
    hasNewReaction: false,
  }
  chat.participants.push(participant)
  return participant
}

export function addChat(
  demo: Demo,
  {
    zubID,
    type,
    name = '',
    createrID,
    recipients,
    createTime = now(),
  }: Pick<DemoChat, 'zubID' | 'type' | 'createrID' | 'recipients'> &
    Partial<Pick<DemoChat, 'name' | 'createTime'>>,
): DemoChat {
  // The creator goes first among the recipients, and the Set drops a second mention: creator 5
  // with users [3, 5] gives [5, 3].
  const chat: DemoChat = {
    ID: (zubID - 1) * IDS_PER_ZUB + nextID(demo),
    zubID,
    type,
    name,
    createrID,
    createTime,
    recipients: { ...recipients, userIDs: [...new Set([createrID, ...recipients.userIDs])] },
    participants: [],
    messages: [],
    feed: [],
  }
  for (const userID of usersAmong(demo, zubID, chat.recipients)) {
    // Both sides of a 1To1 chat get role 1. Elsewhere only the creator does, and the others get 2.
    addParticipant(demo, chat, userID, type === '1To1' || userID === createrID ? 1 : 2)
  }
  stateOf(demo).chats.set(chat.ID, chat)
  return chat
}

export function addMessage(
  demo: Demo,
  chat: DemoChat,
  message: Omit<DemoMessage, 'ID' | 'reactions' | 'createTime'> & Partial<Pick<DemoMessage, 'createTime'>>,
): DemoMessage {
  // The default time stands before the spread so that a given one replaces it; ID and reactions
  // stand after it so that the caller's fields cannot.
  const added = { createTime: now(), ...message, ID: nextID(demo), reactions: new Map<number, number>() }
  chat.messages.push(added)
  return added
}

export function addFeedEntry(
  demo: Demo,
  chat: DemoChat,
  entry: Omit<DemoFeedEntry, 'ID' | 'createTime'> & Partial<Pick<DemoFeedEntry, 'createTime'>>,
): DemoFeedEntry {
  const added = { createTime: now(), ...entry, ID: nextID(demo) }
  chat.feed.push(added)
  return added
}

/** A member's own participation; refuses whoever has no part in the chat. */
export function participantOf(chat: DemoChat, userID: number): DemoParticipant {
  return chat.participants.find((participant) => participant.userID === userID) ?? refuse('chat not found')
}

/**
 * Takes the ID of the participation, not of the member, as participantOf does.
 */
export function findParticipant(chat: DemoChat, ID: number): DemoParticipant {
  return chat.participants.find((participant) => participant.ID === ID) ?? refuse('participant not found')
}

export function findMessage(chat: DemoChat, ID: number): DemoMessage {
  return chat.messages.find((message) => message.ID === ID) ?? refuse('message not found')
}

export const activeIn = ({ participants }: DemoChat): DemoParticipant[] =>
  participants.filter(({ status }) => status === 'active')

/**
 * The limit is inclusive: with 40, message 40 is visible and 41 is not. Without a limit everything
 * is visible.
 */
export const mayStillSee = ({ lastVisibleID = Infinity }: DemoParticipant, { ID }: { ID: number }): boolean =>
  ID <= lastVisibleID

/** The messages that the member has not read. */
export function unreadOf(chat: DemoChat, participant: DemoParticipant): DemoMessage[] {
  // With a read mark of 10, messages 10, 11 and 12, and 11 the member's own, only 12 is unread.
  return chat.messages.filter(
    (message) =>
      message.ID > participant.lastReadMessageID &&
      message.participantID !== participant.ID &&
      mayStillSee(participant, message),
  )
}

/**
 * A chat without messages counts from its creation. Feed entries do not make it livelier.
 */
const lastActivity = ({ messages, createTime }: DemoChat) => messages.at(-1)?.createTime ?? createTime

/** A member's chats, the liveliest first. */
export function chatsFor(demo: Demo, userID: number): DemoChat[] {
  // A chat that one member has deleted disappears from that member's list only. Sorting works on a
  // copy, so the map keeps its order.
  return [...chatsOf(demo).values()]
    .filter(({ participants }) =>
      participants.some((own) => own.userID === userID && own.status !== 'chatDeleted'),
    )
    .sort((a, b) => lastActivity(b) - lastActivity(a))
}
