import type { ChatMessageRecord, MessageChange } from './messageRecord'

// Signals come late, twice or in another order, and an answer may be older than a signal. What this phone has heard of
// a message settles which of them are news, before any screen hears of them.

const told = new Set<number>()
const newest = new Map<number, number>()
/** How edited and deleted messages stand. */
const latest = new Map<number, Partial<ChatMessageRecord>>()

const isOutdated = (message: MessageChange, known: Partial<ChatMessageRecord> | undefined) =>
  (known?.isDeleted && !message.isDeleted) || (message.editTime ?? Infinity) < (known?.editTime ?? 0)

function remember({ ID, text, editTime, isDeleted, trashByParticipantID }: MessageChange): void {
  if (isDeleted) latest.set(ID, { text, isDeleted, trashByParticipantID, attachements: [] })
  else if (editTime) latest.set(ID, { text, editTime })
}

export const newestIn = (chatID: number): number => newest.get(chatID) ?? 0

/** What has been deleted is not to be read in an answer to it either. */
function withQuoteAsItStands(message: ChatMessageRecord): ChatMessageRecord {
  const quote = message.repliedToMessage
  const known = latest.get(quote?.ID ?? 0)
  if (!quote || quote.isDeleted || !known?.isDeleted) return message
  const { text = '', trashByParticipantID = 0 } = known
  return { ...message, repliedToMessage: { ...quote, text, isDeleted: true, trashByParticipantID } }
}

/** A message as it stands by now, for one that the server sent at some time. */
export function asItStands(message: ChatMessageRecord): ChatMessageRecord {
  const { ID, chatID } = message
  newest.set(chatID, Math.max(ID, newestIn(chatID)))
  const known = latest.get(ID)
  if (isOutdated(message, known)) return withQuoteAsItStands({ ...message, ...known })
  remember(message)
  return withQuoteAsItStands(message)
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
