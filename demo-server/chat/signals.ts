import { chatSocketOf, nextRefusedOf } from '../socket/chatSocket'
import type { Demo } from '../state'
import type { DemoChat, DemoFeedEntry, DemoMessage, DemoParticipant } from './model'
import { activeIn } from './store'
import { toFeedEntry, toMessage, toParticipant, toRecipients } from './toWire'

/** The connections of a member's phones that have asked for chat events. */
export const roomOf = (userID: number) => `chat events of ${userID}`

export function tell(demo: Demo, userIDs: number[], signal: string, data: unknown): void {
  if (userIDs.length > 0) chatSocketOf(demo).to(userIDs.map(roomOf)).emit(signal, data)
}

export const usersIn = (participants: DemoParticipant[]): number[] => participants.map(({ userID }) => userID)

/** Everybody sees the message with their own reaction, and fetches the signatures of its files. */
export function tellOfMessage(
  demo: Demo,
  signal: 'message' | 'editMessage',
  chat: DemoChat,
  message: DemoMessage,
): void {
  for (const userID of usersIn(activeIn(chat))) {
    const { attachements, ...fields } = toMessage(demo, chat, message, userID)
    const unsigned = attachements.map(({ hash: _hash, ...file }) => file)
    tell(demo, [userID], signal, { ...fields, attachements: unsigned })
  }
}

export function tellOfFeed(demo: Demo, chat: DemoChat, entries: DemoFeedEntry[]): void {
  const data = { chatID: chat.ID, feedEntries: entries.map(toFeedEntry) }
  if (chat.type === 'group' && entries.length > 0) tell(demo, usersIn(activeIn(chat)), 'feedEntries', data)
}

/** Also reaches those who have just been removed. */
export function tellOfParticipants(demo: Demo, chat: DemoChat): void {
  tell(demo, usersIn(chat.participants), 'participantsAndRecipientsUpdate', {
    chatID: chat.ID,
    chatName: chat.name,
    participants: chat.participants.map((participant) => toParticipant(demo, participant)),
    recipients: toRecipients(chat),
  })
}

const connectionsOf = (demo: Demo, userID: number) =>
  [...chatSocketOf(demo).sockets.sockets.values()].filter(({ data }) => data.userID === userID)

/** For browser tests: cuts a member's connections as a dead spot would. Their phones come back by themselves. */
export function dropConnections(demo: Demo, userID: number): void {
  for (const socket of connectionsOf(demo, userID)) socket.conn.close()
}

/** For browser tests: ends a member's connections and refuses the next one, as a backend that restarts does. */
export function restartFor(demo: Demo, userID: number): void {
  nextRefusedOf(demo).add(userID)
  for (const socket of connectionsOf(demo, userID)) socket.disconnect(true)
}
