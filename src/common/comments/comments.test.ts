/*
 * Checks comments from the wire format through to what the member sees and what is sent. Most
 * tests build a small pool with the helpers below, hand it to `commentsApi.getApi` and compare the
 * bodies that the fake server recorded. Others call the pure functions for conversations, hidden
 * counts, markup and cutting directly. The thread tests guard the rule that notes for colleagues
 * and messages to a guest never mix.
 */
import { describe, expect, it, vi } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { rootBus } from '@/lib/rootBus'
import { hasText } from '../editor/content'
import { toComment, type WireComment } from './commentRecord'
import { commentsApi } from './commentsApi'
import { reportEntityOf } from './commentWrites'
import { countHidden, toConversations } from './conversations'
import { cutMarkup } from './form/commentText'

const task = { taskID: 3, dayID: 0, zubID: 1, type: 'REPAIR' }
const news = { subjectID: 3, itemType: 'news', zubID: 1 }

/**
 * Times follow from IDs, so comment 3 is written at 30. A read time of 35 therefore falls between
 * comments 3 and 4. The ID is a string, as the wire allows, so the conversion to numbers is tested
 * as well.
 */
const comment = (ID: number, isReplyTo?: number): WireComment => ({
  ID: String(ID),
  createrID: '7',
  createTime: ID * 10,
  isReplyTo,
})
const poolOf = (comments: WireComment[], type = 'STANDARD') => ({
  ID: '50',
  threads: [{ ID: '60', type, open: '1', comments }],
})
const upTo = (count: number) => Array.from({ length: count }, (_, index) => comment(index + 1))

describe('the list', () => {
  it('keeps the replies to a deleted comment under one placeholder, in its place', () => {
    // Comment 1 is missing, yet 3 and 4 answer it. Its placeholder takes the time of its first
    // reply, 30, and sorts by its own ID, so it comes before comment 2.
    const conversations = toConversations([comment(2), comment(3, 1), comment(4, 1)].map(toComment))
    expect(conversations).toMatchObject([
      { comment: { ID: 1, createrID: false, createTime: 30 }, replies: [{ ID: 3 }, { ID: 4 }] },
      { comment: { ID: 2, createrID: 7 }, replies: [] },
    ])
  })

  // The columns are the comments, the read time, the count hidden before (-1 for none yet) and the
  // count expected. With 10 comments read until 35, the first three are hidden. In the fourth case
  // the new reply 41 belongs to comment 2, so only comment 1 may be hidden. A previous count of 0
  // stays 0, even where 11 comments would otherwise hide some.
  it.each([
    ['all but four of a first reading', upTo(5), 0, -1, 1],
    ['what was read before the first new one', upTo(10), 35, -1, 3],
    ['all but four when nothing is new', upTo(10), 500, -1, 6],
    ['nothing from a new reply on', [...upTo(40), comment(41, 2)], 405, -1, 1],
    ['nothing that was uncovered', upTo(11), 500, 0, 0],
    ['nothing that was uncovered during a first reading', upTo(11), 0, 0, 0],
  ])('hides %s', (_, comments, readTime, before, expected) => {
    expect(countHidden(toConversations(comments.map(toComment)), readTime, before)).toBe(expected)
  })

  // Inline tags such as `<b>` do not make a text markup, so its line breaks are converted, whereas
  // a block tag or the type `text/html` leaves the text as it is. In `a<b and c>d` the bracket
  // opens no valid tag and is escaped.
  it.each([
    [{ text: 'Done.\r\nSee you <b>later</b>', contentType: 'text/plain' }, 'Done.<br>See you <b>later</b>'],
    [{ text: 'Only if a<b and c>d', contentType: 'text/plain' }, 'Only if a&lt;b and c>d'],
    [{ text: '<p>Done.</p>\n<p>Bye</p>', contentType: 'text/plain' }, '<p>Done.</p>\n<p>Bye</p>'],
    [{ text: 'Done.\nBye', contentType: 'text/html' }, 'Done.\nBye'],
  ])('keeps the lines of a plain text: %j', (written, text) => {
    expect(toComment({ ...comment(1), ...written }).text).toBe(text)
  })

  it('marks what came after the previous reading, until it has been seen', () => {
    const api = commentsApi.getApi('news/comments', { ...news, previousReadTime: 15 }, poolOf(upTo(3)))
    const read = vi.fn()
    const off = rootBus.on('commentRead', ({ allRead }) => void read(allRead))
    const marks = () => api.conversations.map((one) => api.isNew(one.comment))
    api.snapshotInitialComments(15)
    // Comment 1, from time 10, was already read by 15, so this call changes no mark.
    api.removeHighlighting(toComment(comment(1)))
    expect(marks()).toEqual([false, true, true])
    api.removeHighlighting(toComment(comment(2)))
    expect(marks()).toEqual([false, false, true])
    api.removeHighlighting()
    api.removeHighlighting()
    off()
    expect(marks()).toEqual([false, false, false])
    // Four calls raise only two events: one for a partial reading and one when the rest is seen.
    // Repeating the last call stays silent.
    expect(read.mock.calls).toEqual([[false], [true]])
  })
})

describe('writes', () => {
  it('send the subject, the thread and the newest comment that the member has seen', async () => {
    // An answer without `success` counts as accepted.
    const seen = fakeServer(() => ({}))
    const api = commentsApi.getApi('tasks2/comments', task, poolOf([comment(10), comment(9)]))
    await api.saveComment({ text: 'New', reply: 9 })
    await api.saveComment({ text: 'Changed', ID: 9 })
    await api.deleteComment(toComment(comment(9)))
    await api.closeComments()

    const about = { ...task, poolID: 50 }
    const written = { ...about, contentType: 'text/html', threadID: 60 }
    // The new comment reports 10 as the newest although the pool listed 10 before 9, since the
    // newest is the highest ID. An edit sends `commentID` and a deletion `id`.
    expect(seen.map(({ path, body }) => [path, body])).toEqual([
      ['tasks2/comments/create', { ...written, text: 'New', reply: 9, mostRecentComment: 10 }],
      ['tasks2/comments/saveComment', { ...written, text: 'Changed', commentID: 9 }],
      ['tasks2/comments/delete', { ...about, id: 9 }],
      ['tasks2/comments/close', about],
    ])
    // Two comments less the deleted one leave 1. The created one is not counted until the owner
    // hands over a new pool.
    expect([api.commentCount, api.closed]).toEqual([1, true])
  })

  const members = { ID: 60, type: 'STANDARD', comments: [comment(1)] }
  const guest = { ID: 61, type: 'BOT', comments: [comment(2)] }
  // `toMembers` is the thread that a note must go to, with null where the members have none yet.
  // Null must be sent then, never the guest's ID 61.
  const ORDERS = {
    none: { threads: [], toMembers: null },
    "the guest's": { threads: [guest], toMembers: null },
    "the guest's first": { threads: [guest, members], toMembers: 60 },
    "the members' first": { threads: [members, guest], toMembers: 60 },
    "the members'": { threads: [members], toMembers: 60 },
  }
  const orders = Object.keys(ORDERS) as (keyof typeof ORDERS)[]

  // Each arrangement is paired with each other and with itself, which makes 25 cases, as a fresh
  // pool may add, drop or reorder threads while the member writes.
  it.each(orders.flatMap((first) => orders.map((fresh) => [first, fresh] as const)))(
    'for colleagues never reach the guest, with %s of the threads and then %s',
    async (before, after) => {
      const [first, fresh] = [ORDERS[before], ORDERS[after]]
      const seen = fakeServer(() => ({ success: true }))
      const api = commentsApi.getApi('handover/comments', news, { ID: 50, threads: first.threads })
      await api.saveComment({ text: 'Internal' })
      api.setCommentPool({ ID: 50, threads: fresh.threads })
      await api.saveComment({ text: 'Internal' })
      expect(seen.map(({ body }) => body)).toMatchObject([
        { threadID: first.toMembers },
        { threadID: fresh.toMembers },
      ])
      // Without a members' thread the list is empty and does not fall back to the guest's.
      expect(api.conversations.map((one) => one.comment.ID)).toEqual(fresh.toMembers ? [1] : [])
    },
  )

  it('for the guest never reach colleagues, and what is deleted or closed is what is on show', async () => {
    const seen = fakeServer(() => ({ success: true }))
    const api = commentsApi.getApi('handover/comments', news, { ID: 50, threads: [members, guest] })
    api.setThread('BOT')
    // The fresh pool swaps the order, so a choice remembered by position would now point at the
    // members' thread.
    api.setCommentPool({ ID: 50, threads: [guest, members] })
    await api.saveComment({ text: 'Hello' })
    expect(seen[0]?.body).toMatchObject({ threadID: 61 })
    await api.deleteComment(toComment(comment(2)))
    expect([api.commentCount, api.commentPool?.threads.map(({ comments }) => comments.length)]).toEqual([
      0,
      [0, 1],
    ])

    // A second members' thread shares the type of the first. Closing must change only the one on
    // show, 60, so matching by type alone would fail here.
    const next = { ...members, ID: 62, comments: [] }
    api.setThread('STANDARD')
    api.setCommentPool({ ID: 50, threads: [members, next, guest] })
    await api.closeComments()
    expect(api.commentPool?.threads.map(({ open }) => open)).toEqual([false, true, true])
  })

  it('change nothing when they are refused', async () => {
    fakeServer(() => ({ success: false, error: 'No.' }))
    const api = commentsApi.getApi('news/comments', news, poolOf(upTo(1)))
    const events: string[] = []
    for (const name of ['commentCreated', 'commentDeleted', 'commentsClosed', 'commentError'] as const) {
      api.on(name, () => void events.push(name))
    }
    await expect(api.saveComment({ text: 'x' })).rejects.toThrow('No.')
    await expect(api.deleteComment(toComment(comment(1)))).rejects.toThrow('No.')
    await expect(api.closeComments()).rejects.toThrow('No.')
    // Only the refused save raises `commentError`. Deleting and closing just reject, and no
    // success event comes from any of the three.
    expect([events, api.commentCount, api.closed]).toEqual([['commentError'], 1, false])
  })
})

it.each([
  ['tasks2/comments', task, '/repair/detail/3/0', 'comment.REPAIR', { taskID: 3, dayID: 0 }],
  ['news/comments', news, '/news/detail/3', 'comment.news', { ID: 3 }],
])('%s has an address and names its reports', (base, subject, address, entity, mapping) => {
  expect(commentsApi.getApi(base, subject).getAddress()).toBe(address)
  expect(reportEntityOf(subject, 9)).toEqual({ entity, entityMapping: { commentID: 9, ...mapping } })
})

// An empty paragraph with a break or a hard space is no comment, but a picture without words is
// one.
it.each([
  ['<p class="a"><br></p><p>&nbsp;</p>', false],
  ['<p><img src="/a.png"></p>', true],
  ['<pre>0</pre>', true],
])('%s is a comment: %s', (html, expected) => expect(hasText(html)).toBe(expected))

// The limit counts markup too: 6 leaves `<p>abc`. A cut inside a tag, an entity or a surrogate
// pair drops the whole piece, and the `>` within the quoted title does not end its tag. Open tags
// are not closed again. A limit of 0 means no limit.
it.each([
  ['<p>abcdef</p>', 6, '<p>abc'],
  ['<p>abc</p>', 8, '<p>abc'],
  ['<p>a<a title="x>y" href="z">b</a></p>', 20, '<p>a'],
  ['<p>a&nbsp;b</p>', 8, '<p>a'],
  ['<p>a👍</p>', 5, '<p>a'],
  ['<p>abc</p>', 0, '<p>abc</p>'],
])('%s cut at %i is %s', (html, limit, expected) => expect(cutMarkup(html, limit)).toBe(expected))
