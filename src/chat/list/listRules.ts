import { holdsText } from '@/lib/collections/foldText'
import { chatNameOf, type ChatRecord } from '../core/chatRecord'
import type { MessageChange } from '../core/messageRecord'
import { ALL_NETWORKS } from '../networks/networkFilter'

export interface ListFilter {
  search: string
  /** A network's ID as text, or `ALL_NETWORKS`. */
  network: string
}

const activityOf = ({ createTime, messages }: ChatRecord) =>
  Math.max(createTime, ...messages.map((message) => message.createTime))

const byActivity = (chats: readonly ChatRecord[]): ChatRecord[] =>
  [...chats].sort((a, b) => activityOf(b) - activityOf(a))

export function isListed(chat: ChatRecord, { search, network }: ListFilter): boolean {
  return holdsText(chatNameOf(chat), search) && (network === ALL_NETWORKS || String(chat.zubID) === network)
}

/** The pinned chats in the order in which they were pinned, and the others. */
export function toSections(chats: readonly ChatRecord[]): { pinned: ChatRecord[]; recent: ChatRecord[] } {
  const pinTimeOf = ({ currentParticipant }: ChatRecord) => currentParticipant.pinChatTime
  return {
    pinned: chats.filter(pinTimeOf).sort((a, b) => pinTimeOf(a) - pinTimeOf(b)),
    recent: byActivity(chats.filter((chat) => !pinTimeOf(chat))),
  }
}

const newestOf = ({ messages }: ChatRecord) => messages[0]?.ID ?? 0

/** An answer may be older than a message that came in while it was on its way, or leave out the messages. */
export function withNewerMessage(answered: ChatRecord, held: ChatRecord | undefined): ChatRecord {
  if (!held || newestOf(held) <= newestOf(answered)) return answered
  return { ...answered, messages: held.messages, unreadMessagesCount: held.unreadMessagesCount }
}

/** A row shows only the chat's last message, so a change of an earlier one leaves it as it is. */
export function withMessageChange(chat: ChatRecord, change: MessageChange): ChatRecord {
  const messages = chat.messages.map((message) =>
    message.ID === change.ID ? { ...message, ...change } : message,
  )
  return { ...chat, messages }
}
