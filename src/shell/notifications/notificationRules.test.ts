/*
 * Checks on plain data how notification records are worded, merged and matched to what was read.
 * The records come from toNotification, so its defaults and conversions are covered as well.
 */
import { expect, it } from 'vitest'
import { toNotification, type WireNotification } from './notificationRecord'
import { isAbout, isAboutNewComment, mergeNotifications } from './notificationRules'

const entry = (fields: Partial<WireNotification>) =>
  toNotification({ hash: 'a', timestamp: 1, itemType: 'news', headline: 'Anna', ...fields })

it.each([
  [[], 'Anna', []],
  [['commented'], 'Anna commented.', []],
  [['commented', 'finished it'], 'Anna', ['commented', 'finished it.']],
])('finishes the sentence of %j', (texts, headline, finished) => {
  expect(entry({ texts })).toMatchObject({ headline, texts: finished })
})

// The result is not sorted by time. c moves up because 10 is later than 7, b stays put because 8
// is not later than 8, and d goes last as its hash is new.
it('merges by hash: a newer entry to the front, a stale one not at all, an unknown one to the end', () => {
  const at = (hash: string, timestamp: number) => entry({ hash, timestamp })
  const merged = mergeNotifications(
    [at('a', 9), at('b', 8), at('c', 7)],
    [at('d', 1), at('b', 8), at('c', 10)],
  )
  expect(merged.map(({ hash, timestamp }) => `${hash}${timestamp}`)).toEqual(['c10', 'a9', 'b8', 'd1'])
})

// IDs match as text, so "4" equals 4. For an occurrence the item type is not compared: these
// entries keep the default "news". A matching event ID is enough by itself, and an entry without a
// day matches any day of its task.
it.each([
  [{ itemID: '4' }, { itemType: 'news', itemID: 4 }, true],
  [{ itemID: 4 }, { itemType: 'idea', itemID: 4 }, false],
  [{ info: { taskID: '5', dayID: 7 } }, { itemType: 'taskEvent', itemID: { taskID: 5, dayID: 7 } }, true],
  [{ info: { taskID: 5, dayID: 8 } }, { itemType: 'taskEvent', itemID: { taskID: 5, dayID: 7 } }, false],
  [{ info: { taskID: '5' } }, { itemType: 'taskEvent', itemID: { taskID: 5, dayID: 7 } }, true],
  [
    { itemID: 3, info: { dayID: 7 } },
    { itemType: 'tmEvent', itemID: { taskID: 5, dayID: 7, eventID: 3 } },
    true,
  ],
  [{ info: { taskID: 6, dayID: 7 } }, { itemType: 'tmEvent', itemID: { taskID: 5, dayID: 7 } }, false],
])('%j is about %j: %s', (fields, read, matches) => {
  expect(isAbout(entry(fields), read)).toBe(matches)
})

// Two types of the same kind fail: adding and editing are both comments, which makes one kind out
// of two types.
it.each([
  [undefined, false],
  [['addComment'], true],
  [['commentMention', 'addComment'], true],
  [['addComment', 'editComment'], false],
  [['addComment', 'finish'], false],
])('%j tells of a new comment: %s', (actionTypes, expected) => {
  expect(isAboutNewComment({ actionTypes })).toBe(expected)
})
