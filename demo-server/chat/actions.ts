/*
 * Holds the rules for what a member may do in a chat and carries the actions out. An action first
 * finds the participant or message it concerns, refuses if the member may not act, changes the
 * chat in place, and then signals the members concerned. Because signals go to whoever is active
 * at that moment, the order of status changes and signals decides who hears of an action.
 * Participants who leave or are removed keep their record with another status, and read positions
 * and visible history hang on that record.
 */
import { now } from '../clock'
import { mentionedIn } from '../comments/mentions'
import type { DemoItem } from '../items/registry'
import { markRead, notify } from '../notifications/notify'
import { Refusal, refuse } from '../refusals'
import type { Demo } from '../state'
import { plainText } from '../tasks/names'
import { attachmentsOf, bindTicket } from '../uploads/pools'
import type { DemoChat, DemoMessage } from './model'
import { toReactions } from './toWire'
import { tell, tellOfFeed, tellOfMessage, tellOfParticipants, usersIn } from './signals'
import {
  activeIn,
  addFeedEntry,
  addMessage,
  addParticipant,
  chatsOf,
  findMessage,
  participantOf,
  unreadOf,
  usersAmong,
  type Recipients,
} from './store'

// What members do in a chat. Browser tests call these too, as a second member whose phone they need not see.

export function chatOf(demo: Demo, chatID: number): DemoChat {
  // `refuse` does not return, so callers get a chat without having to test for undefined.
  return chatsOf(demo).get(chatID) ?? refuse('chat not found')
}

/** A chat, as notifications name its messages. */
const toDemoItem = ({ ID, zubID, name, createrID, createTime }: DemoChat): DemoItem => ({
  itemType: 'chMessage',
  itemID: ID,
  routeFields: { chatID: ID },
  zubID,
  title: name || 'Chat',
  authorID: createrID,
  createTime,
})

/**
 * The gate for actions that need present membership. Having a participant record is not enough,
 * since members who left, were removed or deleted the chat keep theirs.
 */
export function activeParticipant(chat: DemoChat, userID: number) {
  const participant = participantOf(chat, userID)
  return participant.status === 'active' ? participant : refuse('no longer in this chat')
}

export function sendMessage(
  demo: Demo,
  chat: DemoChat,
  userID: number,
  text: string,
  { replyToID, ticket }: { replyToID?: number; ticket?: string } = {},
): DemoMessage {
  const author = activeParticipant(chat, userID)
  // The result is dropped: the lookup is made so that a reply to an unknown message stops here,
  // before anything is stored.
  if (replyToID) findMessage(chat, replyToID)
  const filePoolID = ticket ? bindTicket(demo, ticket) : undefined
  // A ticket without files is refused before the message exists, so no empty attachment message
  // appears.
  if (ticket && attachmentsOf(demo, filePoolID).length === 0)
    throw new Refusal(403, { success: false, error: 'invalidTicket' })

  // Whoever has deleted the chat for themselves gets it back.
  const returning = chat.participants.filter(({ status }) => status === 'chatDeleted' && chat.type === '1To1')
  for (const participant of returning) participant.status = 'active'
  const message = addMessage(demo, chat, { participantID: author.ID, text, replyToID, filePoolID })
  // Authors have read their own message, so it must not count as unread for them.
  author.lastReadMessageID = message.ID
  tellOfMessage(demo, 'message', chat, message)

  const mentioned = mentionedIn(demo, text)
  for (const participant of activeIn(chat)) {
    // Mentions reach active participants alone, and authors who mention themselves hear nothing.
    if (participant === author || !mentioned.includes(participant.userID)) continue
    participant.hasNewMention = true
    tell(demo, [participant.userID], 'messageMentions', { chatID: chat.ID })
    const quote = plainText(text)
    notify(demo, [participant.userID], toDemoItem(chat), {
      actorID: userID,
      actionType: 'messageMention',
      text: 'mentioned you in a chat',
      quote,
    })
  }
  return message
}

export function editMessage(
  demo: Demo,
  chat: DemoChat,
  userID: number,
  messageID: number,
  text: string,
): DemoMessage {
  const message = findMessage(chat, messageID)
  // Messages belong to a participant ID, which is not the user ID, so the caller's participant is
  // looked up for the comparison.
  if (message.participantID !== activeParticipant(chat, userID).ID) refuse('not your message')
  if (message.trashByParticipantID) refuse('the message was deleted')
  Object.assign(message, { text, editTime: now() })
  tellOfMessage(demo, 'editMessage', chat, message)
  return message
}

export function deleteMessage(demo: Demo, chat: DemoChat, userID: number, messageID: number): void {
  const message = findMessage(chat, messageID)
  const remover = activeParticipant(chat, userID)
  // Role 1 is the manager. In a group managers may delete the messages of others; in a private
  // chat each side may delete just their own.
  const isManager = chat.type === 'group' && remover.role === 1
  if (message.participantID !== remover.ID && !isManager) refuse('no permission')
  // The message stays in the chat, marked with who deleted it. `editMessage` tests this mark.
  message.trashByParticipantID = remover.ID
  tell(demo, usersIn(activeIn(chat)), 'deleteMessage', {
    ID: message.ID,
    chatID: chat.ID,
    trash: 1,
    trashByParticipantID: remover.ID,
    text: 'deleted_message',
  })
}

export function markAsRead(demo: Demo, chat: DemoChat, userID: number, seenTime = now()): void {
  const reader = participantOf(chat, userID)
  // With unread messages from 100, 110 and 120 and a `seenTime` of 110, the first two are seen and
  // the read position moves to the second. This relies on `unreadOf` listing the oldest first.
  const seen = unreadOf(chat, reader).filter(({ createTime }) => createTime <= seenTime)
  // The mention and reaction flags are cleared even if no message is newly seen, which is why this
  // stands before the early return.
  Object.assign(reader, { hasNewMention: false, hasNewReaction: false })
  markRead(demo, userID, toDemoItem(chat))
  const last = seen.at(-1)
  if (!last) return
  reader.lastReadMessageID = last.ID
  tell(demo, usersIn(activeIn(chat)), 'chatMessagesRead', {
    chatID: chat.ID,
    seenData: seen.map(({ ID }) => ({ messageId: ID, seenByUserId: userID })),
  })
}

/** Without a type, takes the member's reaction back. */
export function react(demo: Demo, chat: DemoChat, userID: number, messageID: number, typeID?: number) {
  activeParticipant(chat, userID)
  const message = findMessage(chat, messageID)
  // Reactions are keyed by user, so a second one replaces the first.
  if (typeID) message.reactions.set(userID, typeID)
  else message.reactions.delete(userID)
  const counts = toReactions(message)
  const summary = { chatID: chat.ID, messageID, reactionPoolSummary: counts }
  tell(demo, usersIn(activeIn(chat)), 'reactMessage', summary)

  const author = chat.participants.find(({ ID }) => ID === message.participantID)
  // The author is told of a new reaction, but not of one taken back or of their own.
  if (typeID && author && author.userID !== userID) {
    author.hasNewReaction = true
    tell(demo, [author.userID], 'messageReactions', { chatID: chat.ID })
  }
  return counts
}

export function showTyping(demo: Demo, chat: DemoChat, userID: number, typing: boolean): void {
  const others = usersIn(activeIn(chat)).filter((ID) => ID !== userID)
  tell(demo, others, 'typing', { chatID: chat.ID, userID, typing })
}

export function leaveChat(demo: Demo, chat: DemoChat, userID: number): void {
  const leaver = activeParticipant(chat, userID)
  // The entry is written while the leaver is still active. Its ID then becomes their
  // `lastVisibleID`, so their own departure is the last thing that counts as visible to them.
  const { ID } = addFeedEntry(demo, chat, {
    feedType: 'left',
    actionBy: 'participant',
    actionByID: leaver.ID,
    participantIDs: [],
  })
  tellOfFeed(demo, chat, chat.feed.slice(-1))
  Object.assign(leaver, { status: 'left', lastVisibleID: ID })
  // Takes away the pick by name. A group they belong to may still cover them, and there the "left"
  // status keeps `changeRecipients` from bringing them back.
  chat.recipients.userIDs = chat.recipients.userIDs.filter((other) => other !== userID)
  tellOfParticipants(demo, chat)
}

/** Replaces whom a group is for. Who left stays away, unless picked by name. */
export function changeRecipients(demo: Demo, chat: DemoChat, editorID: number, recipients: Recipients): void {
  const editor = activeParticipant(chat, editorID)
  const before = chat.recipients
  // The editor is put in first, so nobody drops themselves by leaving their name out. The Set
  // removes repeats: editor 3 with picks [5, 3] gives [3, 5].
  const kept = { ...recipients, userIDs: [...new Set([editorID, ...recipients.userIDs])] }
  const wanted = usersAmong(demo, chat.zubID, kept)
  // Checks the picks as sent, not `kept`. Someone who was removed, or was never in the chat, may
  // come in through a group; someone who left must be named.
  const mayReturn = (userID: number) =>
    recipients.userIDs.includes(userID) ||
    chat.participants.find((other) => other.userID === userID)?.status !== 'left'
  const isActive = (userID: number) => usersIn(activeIn(chat)).includes(userID)

  const added = wanted.filter((userID) => !isActive(userID) && mayReturn(userID))
  const removed = activeIn(chat).filter(({ userID }) => !wanted.includes(userID))
  const joined = added.map((userID) => {
    const known = chat.participants.find((other) => other.userID === userID)
    if (!known) return addParticipant(demo, chat, userID, 2)
    // Reuses the old record, so earlier messages still point to the same participant. The member
    // returns with role 2, and the limit on visible history is lifted.
    return Object.assign(known, { status: 'active', role: 2, lastVisibleID: undefined })
  })
  chat.recipients = kept

  // If a group is newly chosen, the first such group is named as the actor for everyone added.
  // Otherwise it is the editor.
  const groupID = kept.groupIDs.find((ID) => !before.groupIDs.includes(ID))
  const actor = groupID
    ? ({ actionBy: 'group', actionByID: groupID } as const)
    : ({ actionBy: 'participant', actionByID: editor.ID } as const)
  const entries = [
    { feedType: 'added' as const, ...actor, participantIDs: joined.map(({ ID }) => ID) },
    {
      feedType: 'removed' as const,
      actionBy: 'participant' as const,
      actionByID: editor.ID,
      participantIDs: removed.map(({ ID }) => ID),
    },
  ]
    .filter(({ participantIDs }) => participantIDs.length > 0)
    .map((entry) => addFeedEntry(demo, chat, entry))
  tellOfFeed(demo, chat, entries)

  // Taken after the entries are added, so it covers the notice of the removal. The status changes
  // later than `tellOfFeed`, while those removed still count as active.
  const lastVisibleID = chat.feed.at(-1)?.ID
  for (const participant of removed) Object.assign(participant, { status: 'removed', lastVisibleID })
  tell(demo, added, 'newChatId', chat.ID)
  tellOfParticipants(demo, chat)
}
