import type { ChatMessageRecord, MessageChange, QuotedMessage } from './messageRecord'

// Signals come late, twice or in another order, and an answer may be older than a signal. What this phone has heard of
// a message settles which of them are news, before any screen hears of them.

const told = new Set<number>()
const newest = new Map<number, number>()
/** How edited and deleted messages stand. */
const latest = new Map<number, Partial<ChatMessageRecord>>()

const isOutdated = (message: Partial<ChatMessageRecord>, known: Partial<ChatMessageRecord> | undefined) =>
  (known?.isDeleted && !message.isDeleted) || (message.editTime ?? Infinity) < (known?.editTime ?? 0)

function remember({ ID, text = '', editTime, isDeleted, trashByParticipantID = 0 }: MessageChange): void {
  if (isDeleted) latest.set(ID, { text, isDeleted, trashByParticipantID, attachements: [] })
  else if (editTime) latest.set(ID, { text, editTime })
}

export const newestIn = (chatID: number): number => newest.get(chatID) ?? 0

function withNews<Message extends QuotedMessage>(message: Message): Message {
  const known = latest.get(message.ID)
  return isOutdated(message, known) ? { ...message, ...known } : message
}

/** A message as it stands by now, for one that the server sent at some time. So does the one that it answers. */
export function asItStands(message: ChatMessageRecord): ChatMessageRecord {
  const { ID, chatID, repliedToMessage } = message
  newest.set(chatID, Math.max(ID, newestIn(chatID)))
  const current = withNews(message)
  remember(current)
  const quote = repliedToMessage && withNews(repliedToMessage)
  return quote === repliedToMessage ? current : { ...current, repliedToMessage: quote }
}

/** Nothing for what has been told. A message that comes late is not its chat's newest. */
export function newsOf(message: ChatMessageRecord): [ChatMessageRecord, boolean] | undefined {
  if (told.has(message.ID)) return undefined
  told.add(message.ID)
  const isNewest = message.ID >= newestIn(message.chatID)
  return [asItStands(message), isNewest]
}

/** Nothing for an edit or a deletion that has been overtaken. */
export function changeIn(change: MessageChange): [MessageChange] | undefined {
  if (isOutdated(change, latest.get(change.ID))) return undefined
  remember(change)
  return [change]
}
