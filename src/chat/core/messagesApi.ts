/*
 * Asks the server for what is in a chat and turns its answers into the records that the rest of
 * the chat code uses. Methods that read check that the answer holds the expected field, and
 * methods that write check that it was not refused, before anything is converted. Pages pass
 * through messageNews, so an old answer cannot undo a newer signal. Participants, reaction types
 * and file hashes are remembered for ten minutes by address.
 */
import { ajax } from '@/core/http/ajax'
import { ensureHolds, ensureNotRefused } from '@/core/http/answers'
import {
  toReactionPool,
  type MemberReaction,
  type ReactionPool,
  type ReactionType,
  type WireReactionPool,
} from '@/common/reactions/reactionRecord'
import { path } from '@/lib/path'
import { isRecord, toList, toNumber, type WireList, type WireNumber } from '@/lib/wire'
import { toFeedEntry, type ChatFeedEntryRecord, type WireFeedEntry } from './feedRecord'
import { keepFor } from './keepFor'
import { asItStands } from './messageNews'
import {
  toMessage,
  toMessageChange,
  type ChatMessageRecord,
  type MessageChange,
  type WireMessage,
} from './messageRecord'
import { toParticipant, type ChatParticipant, type WireParticipant } from './participants'

const TEN_MINUTES = 600_000
const HALF_A_MINUTE = 30_000

/**
 * The key is the finished address, because keepFor looks it up in a Map, where two equal strings
 * match but two equal objects would not. A change to the participant may therefore show up to ten
 * minutes late.
 */
const loadParticipant = keepFor(TEN_MINUTES, async (address: string): Promise<ChatParticipant> => {
  const answer = await ajax<{ participant?: WireParticipant }>(address, { params: { loadUser: true } }).get()
  return toParticipant(ensureHolds(answer, 'participant').participant ?? {})
})

type WireReactionType = Omit<ReactionType, 'id' | 'count'> & { id: WireNumber; count?: WireNumber }

/**
 * IDs become strings, as reactionTypeID is one elsewhere: 3 on the wire is compared as "3".
 * Callers within the ten minutes receive the same array, so it must not be altered in place.
 */
const loadReactionTypes = keepFor(TEN_MINUTES, async (address: string): Promise<ReactionType[]> => {
  const answer = await ajax<{ data?: WireList<WireReactionType> }>(address).get()
  return toList(ensureHolds(answer, 'data').data).map((type) => ({
    ...type,
    id: String(type.id),
    count: toNumber(type.count),
  }))
})

/**
 * Maps a file's ID to its hash. The time limit matters doubly here: keepFor shares a pending
 * request for as long as it is pending, and the abort makes it a failure, which is forgotten and
 * can be asked again.
 */
const loadHashes = keepFor(TEN_MINUTES, async (address: string): Promise<Record<string, string>> => {
  const answer = await ajax<{ attachmentHashes?: Record<string, string> }>(address, limited()).get()
  return ensureHolds(answer, 'attachmentHashes').attachmentHashes ?? {}
})

/**
 * Stops an answer without a usable message before it becomes a record full of defaults. An ID that
 * reads as 0 is refused too.
 */
function messageIn(wire: WireMessage | null | undefined): WireMessage {
  if (!isRecord(wire) || !toNumber(wire.ID)) throw new Error('The answer holds no message')
  return wire
}

const reactionAt = (chatID: number, messageID: number) => path`chat/${chatID}/messages/${messageID}/reaction`

/** Where the network is poor a request may hang, and whatever waits its turn behind it with it. */
const limited = () => ({ signal: AbortSignal.timeout(HALF_A_MINUTE) })

/** The server's endpoints for what is in a chat. */
export const messagesApi = {
  /** A page, the newest message first. A group's page also tells what changed in the group. */
  async getMessages(
    chatID: number,
    { limit, offset, loadFeed }: { limit: number; offset: number; loadFeed: boolean },
  ): Promise<{ messages: ChatMessageRecord[]; feed: ChatFeedEntryRecord[] }> {
    const answer = await ajax<{ chatMessages?: WireList<WireMessage>; chatFeed?: WireList<WireFeedEntry> }>(
      path`chat/${chatID}/messages`,
      { params: { limit, offset, loadFeed }, ...limited() },
    ).get()
    // Only chatMessages is required; chatFeed may be absent.
    const { chatMessages, chatFeed } = ensureHolds(answer, 'chatMessages')
    // Passing through asItStands also raises the chat's newest ID. After a page with 9 and 8, a
    // late signal for 7 is told as not the newest. The page does not mark its messages as told, so
    // a signal for 9 still counts as news.
    return {
      messages: toList(chatMessages).map(toMessage).map(asItStands),
      feed: toList(chatFeed).map(toFeedEntry),
    }
  },

  async createMessage(
    chatID: number,
    message: { text: string; replyToID: number | null; ticket: string | null },
  ): Promise<ChatMessageRecord> {
    const answer = await ajax<{ newMessage?: WireMessage }>(path`chat/${chatID}/messages`, limited()).post(
      message,
    )
    // Does not pass through messageNews, so the socket's signal for this same message is still
    // told afterwards. Whoever shows both must match them by ID.
    return toMessage(messageIn(ensureNotRefused(answer).newMessage))
  },

  async editMessage(chatID: number, messageID: number, text: string): Promise<MessageChange> {
    const answer = await ajax<{ message?: WireMessage }>(path`chat/${chatID}/messages/${messageID}`).patch({
      text,
      ticket: null,
    })
    // A change rather than a full message, so that fields which the answer leaves out keep their
    // values when it is merged.
    return toMessageChange(messageIn(ensureNotRefused(answer).message))
  },

  deleteMessage: (chatID: number, messageID: number) =>
    ajax(path`chat/${chatID}/messages/${messageID}`)
      .delete()
      .then(ensureNotRefused),

  /** The message, or its change, with files that can be opened. What comes over the socket lacks their signatures. */
  async signed<Message extends MessageChange>(message: Message): Promise<Message> {
    const files = message.attachements ?? []
    // Also true without files, so a change that names no attachements comes back as the same
    // object, without a request and without gaining that key.
    if (files.every(({ hash }) => hash)) return message
    const hashes = await loadHashes(path`chat/${message.chatID}/messageAttachmentHash/${message.ID}`)
    // A file that the answer does not name keeps the hash it had. Files are copied, so the message
    // passed in stays as it was.
    const attachements = files.map((file) => ({ ...file, hash: hashes[file.ID] ?? file.hash }))
    return { ...message, attachements }
  },

  /** `seenTime` keeps its milliseconds: the server compares it with the messages' times. */
  markChatAsRead: (chatID: number, seenTime = Date.now() / 1000) =>
    ajax(path`/chat/${chatID}/read`, limited())
      .patch({ seenTime }, false)
      .then(ensureNotRefused),

  getReactionTypes: (): Promise<ReactionType[]> => loadReactionTypes('chat/reactiontypes'),

  async updateMessageReaction(
    chatID: number,
    messageID: number,
    reactionTypeID: string,
  ): Promise<ReactionPool> {
    const answer = await ajax<{ data?: WireReactionPool }>(reactionAt(chatID, messageID)).put({
      reactionTypeID,
    })
    // The type just chosen is set after the spread, so it wins over whatever the pool says of the
    // member's own reaction.
    return { ...toReactionPool(ensureNotRefused(answer).data ?? {}), reactionTypeID }
  },

  async deleteMessageReaction(chatID: number, messageID: number): Promise<ReactionPool> {
    const answer = await ajax<{ data?: WireReactionPool }>(reactionAt(chatID, messageID)).delete()
    // Null, set last, records that the member now has no reaction, whatever the answer's pool
    // holds.
    return { ...toReactionPool(ensureNotRefused(answer).data ?? {}), reactionTypeID: null }
  },

  async getUserReactions(chatID: number, messageID: number): Promise<MemberReaction[]> {
    const answer = await ajax<{
      data?: WireList<{ subjectID: WireNumber; reactionType: { id: WireNumber } }>
    }>(path`chat/${chatID}/messages/${messageID}/users`).get()
    return toList(ensureHolds(answer, 'data').data).map(({ subjectID, reactionType }) => ({
      userID: toNumber(subjectID),
      reactionTypeID: String(reactionType.id),
    }))
  },

  async autoTranslate(message: {
    chatID: number
    messageID: number
    zubId: number
    text: string
  }): Promise<string> {
    const { chatID, messageID, zubId, text } = message
    const answer = await ajax<{ translation?: (string | null)[] }>('ugcTranslation/translate').post({
      item: { chatID, messageID },
      itemType: 'chatMessage',
      zubId,
      entryText: [text],
    })
    // One text was sent, so the first element is its translation. Null or an empty string counts
    // as a failure, and the caller never gets a blank text.
    const [translated] = ensureHolds(answer, 'translation').translation ?? []
    if (!translated) throw new Error('The answer holds no translation')
    return translated
  },

  /** For somebody whom the chat's list of participants lacks, such as a member who has left. */
  getChatParticipant: (chatID: number, participantID: number): Promise<ChatParticipant> =>
    loadParticipant(path`v2/chat/${chatID}/participants/${participantID}`),
}
