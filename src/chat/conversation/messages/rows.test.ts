/*
 * Checks how toRows orders and marks the rows of a conversation, and that createRowBlocks hands
 * back the same block objects where nothing has changed. Small helpers build messages and feed
 * entries, which become rows and are then either spelled out as short words or cut into blocks
 * compared by identity.
 */
import { expect, test } from 'vitest'
import { toFeedEntry } from '../../core/feedRecord'
import { toMessage } from '../../core/messageRecord'
import { createRowBlocks } from './rowBlocks'
import { toRows, type Row, type RowSource } from './rows'

const at = (day: number, hour: number) => new Date(2026, 4, day, hour).getTime() / 1000
const message = (ID: number, participantID: number, createTime: number) =>
  toMessage({ ID, chatID: 1, participantID, createTime })
const source = (parts: Partial<RowSource>): RowSource => ({
  messages: [],
  feed: [],
  pending: [],
  keyOf: String,
  firstUnreadID: undefined,
  ...parts,
})
const look = (row: Row) =>
  [
    row.day && 'day',
    row.isFirstUnread && 'unread',
    row.kind === 'feed' ? row.feed.feedType : `${row.showSender ? 'sender ' : ''}${row.message.ID}`,
  ]
    .filter(Boolean)
    .join(' ')

test('days, runs of one sender, group changes and unread messages are told apart', () => {
  const rows = toRows(
    source({
      messages: [
        message(5, 2, at(3, 9)),
        message(4, 2, at(3, 8)),
        message(3, 1, at(3, 8)),
        message(2, 1, at(2, 23)),
        message(1, 1, at(2, 22)),
      ],
      feed: [toFeedEntry({ feedType: 'left', createTime: at(3, 9), actionByID: 7 })],
      firstUnreadID: 4,
    }),
  )
  // Messages 3 and 4 share a second, so the lower ID goes first; the feed entry goes before
  // message 5 of its own second. It also ends the run of member 2, which is why 5 shows its sender
  // again.
  expect(rows.map(look)).toEqual(['day sender 1', '2', 'day 3', 'unread sender 4', 'left', 'sender 5'])
})

test('a new message leaves every block but the last as it was, and older ones change only the first', () => {
  const toBlocks = createRowBlocks()
  const all = Array.from({ length: 151 }, (_, index) => message(index + 1, 1, at(2, 8)))
  const show = (from: number, to: number) => toBlocks(toRows(source({ messages: all.slice(from - 1, to) })))

  const before = show(101, 150)
  const after = show(101, 151)
  expect(after.slice(0, -1)).toEqual(before.slice(0, -1))
  expect(after.slice(0, -1).every((block, index) => block === before[index])).toBe(true)
  expect(after.at(-1)).not.toBe(before.at(-1))

  // The blocks began at 101, 121 and 141 and still do, so 91 to 100 make a short block of ten. Row
  // 101 loses its day and sender, which makes its block a new one too: the comparison starts at
  // 121.
  const older = show(91, 151)
  expect(older.slice(2).every((block, index) => block === after[index + 1])).toBe(true)
})
