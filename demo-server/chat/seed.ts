/*
 * Builds the demo's chats from the scripted conversations through the same store functions that
 * create chats, messages and feed entries. For each conversation it works out the times backwards
 * from now, creates the chat and its photo, adds the messages in order, and finally sets read
 * marks, pins and a possible departure. That order matters, since answers refer to earlier
 * messages and read marks need the finished list.
 */
import { DAY, HOUR, now } from '../clock'
import { withMentions } from '../comments/mentions'
import { addFile, addPicture } from '../files/store'
import { ZUB } from '../hotel/ids'
import type { Demo } from '../state'
import { createPool } from '../uploads/pools'
import { conversations, type Conversation, type Line } from './conversations'
import type { DemoChat } from './model'
import { addChat, addFeedEntry, addMessage, participantOf } from './store'

/**
 * Three minutes between two lines of the same day.
 */
const PAUSE = HOUR / 20

function seedMessage(
  demo: Demo,
  chat: DemoChat,
  [authorID, text, more = {}]: Line,
  createTime: number,
): void {
  const files = [
    ...(more.picture ? [addPicture(demo, ...more.picture)] : []),
    ...(more.file
      ? [addFile(demo, { title: more.file[0], mimeType: 'text/plain', content: more.file[1] })]
      : []),
  ]
  // Lines name user IDs, while messages store the membership in this chat.
  const author = participantOf(chat, authorID)
  const message = addMessage(demo, chat, {
    participantID: author.ID,
    text: withMentions(demo, text),
    createTime,
    editTime: more.isEdited ? createTime + 20 : undefined,
    replyToID: more.answers ? chat.messages.at(-more.answers)?.ID : undefined,
    filePoolID: files.length > 0 ? createPool(demo, files) : undefined,
    trashByParticipantID: more.isDeleted ? author.ID : undefined,
  })
  author.lastReadMessageID = message.ID
  // Object keys come back as strings, so the user ID is turned into a number again for the map.
  for (const [userID, typeID] of Object.entries(more.reactions ?? {})) {
    message.reactions.set(Number(userID), typeID)
  }
}

function seedChat(demo: Demo, conversation: Conversation): void {
  const { name, zubID = ZUB.city, people, groupIDs = [], photo, age, days, unread = 0 } = conversation
  const [createrID = 0, ...userIDs] = people
  const end = now() - age
  // Each day's last line falls on the same time of day as `end`. With three days, the second one
  // having 12 lines, that day starts one day and 33 minutes before the end.
  const startOf = (lines: Line[], day: number) =>
    end - (days.length - 1 - day) * DAY - (lines.length - 1) * PAUSE
  const createTime = startOf(days[0] ?? [], 0) - HOUR
  const type = people.length > 2 || groupIDs.length > 0 ? 'group' : '1To1'
  const chat = addChat(demo, { zubID, type, name, createrID, recipients: { userIDs, groupIDs }, createTime })

  if (photo) {
    chat.photoPoolID = createPool(demo, [addPicture(demo, name ?? photo, photo)])
    const actor = { actionBy: 'participant', actionByID: participantOf(chat, createrID).ID } as const
    addFeedEntry(demo, chat, { feedType: 'editedNameAndPhoto', ...actor, participantIDs: [], createTime })
  }
  days.forEach((lines, day) => {
    lines.forEach((line, index) => seedMessage(demo, chat, line, startOf(lines, day) + index * PAUSE))
  })

  // With 35 messages and 3 unread, this is the 32nd. Whoever wrote a later one keeps their own,
  // higher mark. If all are unread, nothing is found and 0 stands for none.
  const lastRead = chat.messages.at(-1 - unread)?.ID ?? 0
  for (const participant of chat.participants) {
    participant.lastReadMessageID = Math.max(participant.lastReadMessageID, lastRead)
  }
  for (const userID of conversation.pinnedBy ?? []) participantOf(chat, userID).pinTime = createTime
  if (conversation.leftBy) {
    const leaver = participantOf(chat, conversation.leftBy)
    const { ID } = addFeedEntry(demo, chat, {
      feedType: 'left',
      actionBy: 'participant',
      actionByID: leaver.ID,
      participantIDs: [],
      createTime: end,
    })
    Object.assign(leaver, { status: 'left', lastVisibleID: ID })
  }
}

/** The oldest first, as their IDs count up. */
export function seedChats(demo: Demo): void {
  for (const conversation of conversations.toReversed()) seedChat(demo, conversation)
}
