/*
 * Describes what the chat backend sends over the socket and translates it into the events the chat
 * screens listen for. `relay` in the chat events registers one listener for each entry of
 * `signalNames`, runs the signal through its reader in `signalReaders`, and passes the result on
 * to the bus. `SocketSignals` types the raw side and `ChatEvents` the translated one, so a new
 * signal needs an entry in both, a name in the list and a reader. The readers keep no state;
 * dropping what is already known happens later, in the sieves.
 */
import { toReactionPool, type ReactionPool, type WireReactionPool } from '@/common/reactions/reactionRecord'
import type { SocketSignals } from '@/core/socket/websocket'
import { toFlag, toList, toNumber, type WireFlag, type WireList, type WireNumber } from '@/lib/wire'
import { toFeedEntry, type ChatFeedEntryRecord, type WireFeedEntry } from './feedRecord'
import { toGroupName } from './groupName'
import {
  toMessage,
  toMessageChange,
  type ChatMessageRecord,
  type MessageChange,
  type WireMessage,
} from './messageRecord'
import { getEnrichedParticipants, type ChatParticipant, type WireParticipant } from './participants'
import { toChatRecipients, type ChatRecipients, type WireRecipient } from './recipients'

interface InChat {
  chatID: WireNumber
}

/**
 * Merges into the socket's own interface, so that `websocket.addListener` knows the arguments of
 * each chat signal without the socket code importing anything from the chat.
 */
declare module '@/core/socket/websocket' {
  /** What the chat backend sends. */
  interface SocketSignals {
    message: [WireMessage]
    editMessage: [WireMessage]
    deleteMessage: [WireMessage]
    reactMessage: [InChat & WireReactionPool & { messageID: WireNumber }]
    chatMessagesRead: [InChat & { seenData?: WireList<{ messageId: WireNumber; seenByUserId: WireNumber }> }]
    feedEntries: [InChat & { feedEntries?: WireList<WireFeedEntry> }]
    typing: [InChat & { userID: WireNumber; typing: WireFlag }]
    /**
     * Unlike the others, this one names the chat by `ID`.
     */
    editChat: [{ ID: WireNumber; name?: string | null; imageUrl?: string | null }]
    /**
     * The bare chat ID, not an object.
     */
    newChatId: [WireNumber]
    participantsAndRecipientsUpdate: [
      InChat & {
        chatName?: string | null
        participants?: WireList<WireParticipant>
        recipients?: WireList<WireRecipient>
      },
    ]
    messageReactions: [InChat]
    messageMentions: [InChat]
  }
}

/** What happens in the member's chats. */
export interface ChatEvents {
  /** Each message is told once. One that comes late is not the chat's newest. */
  message: [message: ChatMessageRecord, isNewest?: boolean]
  editMessage: [change: MessageChange]
  deleteMessage: [change: MessageChange]
  /** Without the own reaction, which only the member's own requests tell. */
  reactMessage: [event: { chatID: number; messageID: number; reactions: Partial<ReactionPool> }]
  chatMessagesRead: [event: { chatID: number; seenData: { messageID: number; userID: number }[] }]
  feedEntries: [event: { chatID: number; feedEntries: ChatFeedEntryRecord[] }]
  typing: [event: { chatID: number; userID: number; typing: boolean }]
  /** A new photo does not come with it: a change that names one asks for the chat to be read again. */
  editChat: [event: { chatID: number; name?: string; hasNewImage: boolean }]
  /** The member was added to a chat. */
  newChatId: [event: { chatID: number }]
  participantsAndRecipientsUpdate: [
    event: {
      chatID: number
      chatName: string
      participants: ChatParticipant[]
      recipients: ChatRecipients
    },
  ]
  /** Somebody reacted to one of the member's messages, or mentioned the member. */
  messageReactions: [event: { chatID: number }]
  messageMentions: [event: { chatID: number }]

  /** These are told by one screen of this phone to the others. */
  unreadMessagesCount: [event: { chatID: number; count: number }]
  unsetHasMentionAndHasReaction: [event: { chatID: number }]
  pinChat: [event: { chatID: number; pinChatTime: number }]
  deletedChat: [event: { chatID: number }]
}

/**
 * Gives the bare chat ID as a number, to be spread into events whose signal names the chat by
 * `chatID`.
 */
const chatOf = ({ chatID }: InChat) => ({ chatID: toNumber(chatID) })

/**
 * A signal that is not listed here gets no listener. `as const` keeps the literal names, from
 * which `SignalName` is derived.
 */
export const signalNames = [
  'message',
  'editMessage',
  'deleteMessage',
  'reactMessage',
  'chatMessagesRead',
  'feedEntries',
  'typing',
  'editChat',
  'newChatId',
  'participantsAndRecipientsUpdate',
  'messageReactions',
  'messageMentions',
] as const

export type SignalName = (typeof signalNames)[number]

/**
 * Each reader answers the argument list of its event, hence the arrays. The first argument must
 * carry `chatID`: `relay` drops an event where it is 0 or missing, and `on` filters by it. The
 * mapped type makes a listed name without a reader a type error.
 */
export const signalReaders: {
  [Name in SignalName]: (...signal: SocketSignals[Name]) => ChatEvents[Name]
} = {
  message: (wire) => [toMessage(wire)],
  editMessage: (wire) => [toMessageChange(wire)],
  // `isDeleted` comes after the spread, so it holds whatever the wire says about it.
  deleteMessage: (wire) => [{ ...toMessageChange(wire), isDeleted: true }],
  reactMessage: (wire) => {
    const { reactionPoolSummary } = toReactionPool(wire)
    // Passes on the summary alone. A receiver that merges it into the pool it holds keeps the
    // member's own reaction.
    return [{ ...chatOf(wire), messageID: toNumber(wire.messageID), reactions: { reactionPoolSummary } }]
  },
  chatMessagesRead: (wire) => {
    const seenData = toList(wire.seenData).map(({ messageId, seenByUserId }) => ({
      messageID: toNumber(messageId),
      userID: toNumber(seenByUserId),
    }))
    return [{ ...chatOf(wire), seenData }]
  },
  feedEntries: (wire) => [{ ...chatOf(wire), feedEntries: toList(wire.feedEntries).map(toFeedEntry) }],
  typing: (wire) => [{ ...chatOf(wire), userID: toNumber(wire.userID), typing: toFlag(wire.typing) }],
  // A null or absent name leaves the key out, so merging the event does not wipe the known name;
  // an empty string is kept as a change. { ID: 7, name: null, imageUrl: 'a.png' } becomes {
  // chatID: 7, hasNewImage: true }.
  editChat: ({ ID, name, imageUrl }) => [
    {
      chatID: toNumber(ID),
      ...(name != null && { name: toGroupName(name) }),
      hasNewImage: Boolean(imageUrl),
    },
  ],
  // Wrapped in an object so that `relay` finds `chatID` here as in the other events.
  newChatId: (chatID) => [{ chatID: toNumber(chatID) }],
  participantsAndRecipientsUpdate: (wire) => [
    {
      ...chatOf(wire),
      chatName: toGroupName(wire.chatName),
      participants: getEnrichedParticipants(toList(wire.participants)),
      recipients: toChatRecipients(toList(wire.recipients)),
    },
  ],
  messageReactions: (wire) => [chatOf(wire)],
  messageMentions: (wire) => [chatOf(wire)],
}
