import { getDayStart, plusDays } from '@/lib/dates/calendar'
import type { ChatFeedEntryRecord } from '../../core/feedRecord'
import type { ChatMessageRecord } from '../../core/messageRecord'
import { toShownMessage, type PendingMessage } from '../queue/pendingMessage'

interface RowPlace {
  key: string
  /** Set on the first row of a day: its time, for the line above it. */
  day: number | undefined
  isFirstUnread: boolean
}

export interface MessageRow extends RowPlace {
  kind: 'message'
  message: ChatMessageRecord
  pending: PendingMessage | undefined
  /** Begins a run of messages by one member. */
  showSender: boolean
  /** The newest of the conversation: it says how far it has got. */
  isLast: boolean
}

interface FeedRow extends RowPlace {
  kind: 'feed'
  feed: ChatFeedEntryRecord
}

export type Row = MessageRow | FeedRow

export interface RowSource {
  messages: Iterable<ChatMessageRecord>
  feed: Iterable<ChatFeedEntryRecord>
  /** Stand at the end whatever the phone's clock says. */
  pending: readonly PendingMessage[]
  keyOf: (messageID: number) => string
  firstUnreadID: number | undefined
}

type Entry = { message: ChatMessageRecord; pending?: PendingMessage } | { feed: ChatFeedEntryRecord }

const timeOf = (entry: Entry) => ('feed' in entry ? entry.feed : entry.message).createTime
/** Of the same second, what changed in the group comes first. */
const rankOf = (entry: Entry) => ('feed' in entry ? 0 : entry.message.ID)

/** The conversation from its oldest message on. */
export function toRows({ messages, feed, pending, keyOf, firstUnreadID }: RowSource): Row[] {
  const entries: Entry[] = [
    ...Array.from(messages, (message) => ({ message })),
    ...Array.from(feed, (change) => ({ feed: change })),
  ].sort((a, b) => timeOf(a) - timeOf(b) || rankOf(a) - rankOf(b))
  entries.push(...pending.map((entry) => ({ message: toShownMessage(entry), pending: entry })))

  let nextDay = -Infinity
  let sender: number | undefined
  return entries.map((entry, index) => {
    const time = timeOf(entry)
    const isNewDay = time * 1000 >= nextDay
    if (isNewDay) nextDay = plusDays(getDayStart(time * 1000), 1).getTime()
    const day = isNewDay ? time : undefined

    if ('feed' in entry) {
      sender = undefined
      return { kind: 'feed', key: entry.feed.key, day, isFirstUnread: false, feed: entry.feed }
    }
    const { message } = entry
    const showSender = message.participantID !== sender
    sender = message.participantID
    return {
      kind: 'message',
      key: entry.pending?.ID ?? keyOf(message.ID),
      day,
      isFirstUnread: message.ID !== 0 && message.ID === firstUnreadID,
      message,
      pending: entry.pending,
      showSender,
      isLast: index === entries.length - 1,
    }
  })
}
