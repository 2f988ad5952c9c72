/*
 * Registers the routes for reading, sending, editing and deleting messages, for reactions, and for
 * the files and links shared in a chat. Apart from the list of reaction types, each handler goes
 * through `requested`, which finds the chat, the caller's membership and the messages the caller
 * may still see. Changes are then left to the chat actions, and new or edited messages go back in
 * the form that toMessage gives them for this caller.
 */
import type { Api, Call } from '../api'
import { badRequest } from '../refusals'
import { reactionTypes } from '../reactions/types'
import { attachmentsOf } from '../uploads/pools'
import { chatOf, deleteMessage, editMessage, react, sendMessage } from './actions'
import { answerFor } from './colleagues'
import { findMessage, mayStillSee, participantOf } from './store'
import { toFeedEntry, toMessage } from './toWire'

/** What is said in a chat. */
export function messageRoutes(api: Api): void {
  const { demo } = api

  /** The chat, with what its caller may see of it. */
  function requested({ params, userID }: Call) {
    const chat = chatOf(demo, params.number('chatID'))
    const own = participantOf(chat, userID)
    return { chat, messages: chat.messages.filter((message) => mayStillSee(own, message)), own }
  }

  /** Removed messages keep no files and no links. */
  const standing = (call: Call) =>
    requested(call).messages.filter(({ trashByParticipantID }) => !trashByParticipantID)

  api.get('chat/:chatID/messages', (call) => {
    const { chat, messages, own } = requested(call)
    const newestFirst = messages.toReversed()
    const offset = call.query.number('offset')
    const end = offset + call.query.number('limit')
    const page = newestFirst.slice(offset, end)

    // The group's changes come with the messages between which they happened.
    const from = end < newestFirst.length ? (page.at(-1)?.createTime ?? 0) : 0
    // The page before this one began its feed at its oldest message, so this page stops just short
    // of that time and no entry comes twice. With messages at 10, 20, 30, 40 and 50 and a limit of
    // 2, the pages cover 40 and later, then 20 up to 40, then everything before 20. On the first
    // page the index is -1, which finds nothing and leaves the end open.
    const until = newestFirst[offset - 1]?.createTime ?? Infinity
    const feed = chat.feed.filter(
      (entry) =>
        call.query.flag('loadFeed') &&
        mayStillSee(own, entry) &&
        entry.createTime >= from &&
        entry.createTime < until,
    )
    // Messages stay newest first. The feed is an object keyed by entry ID, but an empty array when
    // there is nothing to tell.
    return {
      success: true,
      chatMessages: page.map((message) => toMessage(demo, chat, message, call.userID)),
      chatFeed:
        feed.length > 0 ? Object.fromEntries(feed.map((entry) => [entry.ID, toFeedEntry(entry)])) : [],
    }
  })

  api.post('chat/:chatID/messages', (call) => {
    const { chat } = requested(call)
    const { body, userID } = call
    // A reply ID of 0 and an empty ticket both count as not given.
    const message = sendMessage(demo, chat, userID, body.text('text', ''), {
      replyToID: body.number('replyToID', 0) || undefined,
      ticket: body.text('ticket', '') || undefined,
    })
    // Has to come after sending: it notes the number of messages at once and gives up later if the
    // chat has grown, which the caller's own message would otherwise cause.
    answerFor(demo, chat, userID)
    return { success: true, newMessage: toMessage(demo, chat, message, userID) }
  })

  api.patch('chat/:chatID/messages/:messageID', (call) => {
    const { chat } = requested(call)
    const { body, params, userID } = call
    const message = editMessage(demo, chat, userID, params.number('messageID'), body.text('text'))
    return { success: true, message: toMessage(demo, chat, message, userID) }
  })

  api.delete('chat/:chatID/messages/:messageID', (call) => {
    deleteMessage(demo, requested(call).chat, call.userID, call.params.number('messageID'))
    return { success: true }
  })

  api.get('chat/:chatID/messageAttachmentHash/:messageID', (call) => {
    const { filePoolID } = findMessage(requested(call).chat, call.params.number('messageID'))
    // Pairs of file ID and hash become one object. Signals about messages leave the hashes out, so
    // phones get them here.
    const hashes = attachmentsOf(demo, filePoolID).map(({ ID, hash }) => [ID, hash] as const)
    return { success: true, attachmentHashes: Object.fromEntries(hashes) }
  })

  api.get('chat/reactiontypes', () => ({
    success: true,
    data: reactionTypes.map(({ id, name, iconUrl }) => ({ id, name, type: name.toLowerCase(), iconUrl })),
  }))

  api.put('chat/:chatID/messages/:messageID/reaction', (call) => {
    const typeID = call.body.number('reactionTypeID')
    // Checked before anything is changed, so an unknown type never reaches the message.
    if (!reactionTypes.some(({ id }) => id === typeID)) badRequest('unknown reaction type')
    const messageID = call.params.number('messageID')
    const reactionPoolSummary = react(demo, requested(call).chat, call.userID, messageID, typeID)
    return { success: true, data: { reactionTypeID: typeID, reactionPoolSummary } }
  })

  api.delete('chat/:chatID/messages/:messageID/reaction', (call) => {
    const messageID = call.params.number('messageID')
    // The same call as for setting a reaction, only without a type.
    const reactionPoolSummary = react(demo, requested(call).chat, call.userID, messageID)
    return { success: true, data: { reactionPoolSummary } }
  })

  api.get('chat/:chatID/messages/:messageID/users', (call) => {
    const { reactions } = findMessage(requested(call).chat, call.params.number('messageID'))
    const data = [...reactions].map(([subjectID, id]) => ({ subjectID, reactionType: { id } }))
    return { success: true, data }
  })

  api.get('chat/:chatID/attachments', (call) => {
    const { chat } = requested(call)
    const roles = call.query.text('types').split(',')
    const offset = call.query.number('offset')
    const shared = standing(call)
      .toReversed()
      .flatMap(({ createTime, participantID, filePoolID }) => {
        // Messages name their author by membership in this chat, so the user ID has to be looked
        // up.
        const createrID = chat.participants.find(({ ID }) => ID === participantID)?.userID
        return attachmentsOf(demo, filePoolID).map((file) => ({ ...file, createTime, createrID }))
      })
      .filter(({ role }) => roles.includes(role))
    // Offset and limit count files of the wanted roles, not messages: a message with three
    // matching pictures takes three places.
    return { success: true, chatAttachments: shared.slice(offset, offset + call.query.number('limit')) }
  })

  api.get('chat/:chatID/links', (call) => ({
    success: true,
    chatLinks: standing(call).flatMap(({ text, createTime }) => {
      // Dropping the tags also drops the address inside an href, so a link whose text is its own
      // address is found once. The space keeps words on both sides of a tag from running together.
      const plain = text.replace(/<[^>]*>/g, ' ')
      return [...plain.matchAll(/\b(?:https?:\/\/|www\.)[^\s<]+/g)].map(([url]) => ({ url, createTime }))
    }),
  }))
}
