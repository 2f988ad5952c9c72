/*
 * Checks which messages from the server count as the arrival of a pending entry. Each row pairs an
 * entry with the fields that set its wire message apart; toMessage turns those into a record, and
 * isArrivalOf compares the two.
 */
import { expect, test } from 'vitest'
import { toMessage, type WireMessage } from '../../core/messageRecord'
import { isArrivalOf, type PendingMessage } from './pendingMessage'

/**
 * Title and role are alike for every photo, so only the ID and the number within file_name tell
 * two apart. The first row changes the ID to 90 and still expects a match.
 */
const photo = (ID: number) => ({
  ID,
  title: 'image.jpg',
  role: 'image',
  file_name: `uploads/f/${ID}/image.jpg`,
})
/**
 * Tried, and with 4 as newest known ID, so that message 5 passes those checks and the rows turn on
 * content and reply alone.
 */
const entry = (
  text: string,
  files: number[] = [],
  selectedMessage: number | null = null,
): PendingMessage => ({
  ID: 'a',
  chatID: 1,
  userID: 7,
  participantID: 70,
  text,
  attachmentID: files.length ? 'T' : null,
  attachements: files.map(photo),
  contextMenuState: { replyMode: selectedMessage !== null, selectedMessage },
  createTime: 1,
  pending: true,
  newestKnownID: 4,
  wasTried: true,
  hasFailed: true,
  isRefused: false,
})
const THUMB = '<img src="/images/tw-emoticons/20/1f44d.png" alt="👍">'

test.each<[string, PendingMessage, Partial<WireMessage>, boolean]>([
  ['its own photo', entry('', [3]), { attachements: [{ ...photo(3), ID: 90 }] }, true],
  ['a photo from another phone', entry('', [3]), { attachements: [photo(5)] }, false],
  ['only one of its photos', entry('', [3, 4]), { attachements: [photo(3)] }, false],
  ['a message without a word', entry('', [3]), { text: '' }, false],
  ['its words, tidied', entry('<p>On my  way</p>'), { text: 'On my way' }, true],
  ['its words under a photo', entry('Done'), { text: 'Done', attachements: [photo(5)] }, false],
  ['its emoticon', entry(THUMB), { text: `<p>${THUMB}</p>` }, true],
  ['the same answer to something else', entry('Yes', [], 2), { text: 'Yes', replyToID: 3 }, false],
  ['its own answer', entry('Yes', [], 2), { text: 'Yes', replyToID: '2' }, true],
])('a message whose answer was lost has arrived with %s: %#', (_, sent, wire, isArrival) => {
  expect(isArrivalOf(sent, toMessage({ ID: 5, chatID: 1, userID: 7, ...wire }))).toBe(isArrival)
})
