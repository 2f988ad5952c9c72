/*
 * Runs `memorized` against a fake server, through loading, adding and removing. Most of the later
 * tests are about order in time: a removal shows before the server has answered, a read may
 * overlap it, and the list must still end up right when the server refuses or its answer is lost.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { rootBus } from '@/lib/rootBus'
import { memorized } from './memorized'
import { filterByTag } from './watchListEntry'

/**
 * IDs and times come both as strings and as numbers, and a lookup with the number 1 must still
 * find the news with "1". The expected order is by `remindTime`, 100 before 300, with the news,
 * which has none, last.
 */
const news = { itemType: 'news', itemID: '1', zubID: 1, tags: 'todo,Door' }
const idea = { itemType: 'idea', itemID: 1, zubID: 1, tags: 'Door', remindTime: 300 }
const walk = { itemType: 'walk', itemID: 70, zubID: 1, remindTime: '100', info: { taskID: 7, dayID: 2 } }

const types = () => memorized.get().map(({ itemType }) => itemType)

/**
 * Read anew at each request, so a test changes what the server says by assigning it.
 */
let answer: unknown
let requests: ReturnType<typeof fakeServer>

// `memorized` is shared by all tests, so the stored data is cleared and a forced load brings back
// the same three entries before each one.
beforeEach(async () => {
  localStorage.clear()
  answer = { items: [news, idea, walk], favList: [news] }
  requests = fakeServer(() => answer)
  await memorized.load(true)
  await vi.waitFor(() => expect(types()).toEqual(['walk', 'idea', 'news']))
})

it('reads again only when forced, and matches a part of a tag in any case', async () => {
  await memorized.load()
  expect(requests).toHaveLength(1)
  expect(filterByTag(memorized.get(), 'DO').map(({ itemType }) => itemType)).toEqual(['idea', 'news'])
})

it('replaces an edited entry in its place, with its note as it was typed, and counts its new tags', async () => {
  const notes = 'Order if a < b and c > d'
  answer = { success: true, item: { ...idea, tags: 'a,b', notes } }
  // The empty tag is not sent: `['a', '', 'b']` becomes "a,b". The tags are then listed in the
  // order of the entries, the idea's before those of the news.
  await memorized.add('idea', { ID: 1 }, { tags: ['a', '', 'b'], notes })
  expect(requests.at(-1)).toMatchObject({
    path: 'watchList/add/idea',
    body: { id: 1, tags: 'a,b', notes },
  })
  expect(memorized.getSingle('idea', { ID: 1 })?.notes).toBe(notes)
  expect(types()).toEqual(['walk', 'idea', 'news'])
  expect(memorized.getTagArray()).toEqual(['a', 'b', 'todo', 'Door'])
})

it('leaves an entry as it is that another phone has made meanwhile', async () => {
  const article = { itemType: 'article', itemID: 4, zubID: 1, notes: 'Ask first' }
  answer = { items: [news, idea, walk, article] }
  // The article is not in the local list yet, only in what the server now returns. It must be
  // found there before anything is posted, or the other phone's note could be overwritten.
  await memorized.add('article', { ID: 4 })
  expect(requests.map(({ method }) => method)).not.toContain('POST')
  expect(memorized.getSingle('article', { ID: 4 })?.notes).toBe('Ask first')
})

it('removes a walk that was opened as a task, by its task and day', async () => {
  answer = { success: true }
  // The entry is stored as a `walk`, so its type does not match; `taskID` 7 and `dayID` 2 in its
  // `info` do.
  await memorized.remove('task', { eventID: 70, taskID: 7, dayID: 2 })
  expect(requests.at(-1)).toMatchObject({ path: 'watchList/remove/tm2', body: { taskID: 7, dayID: 2 } })
  expect(types()).toEqual(['idea', 'news'])
})

it('does not go back to what was stored, or asked for, before a change', async () => {
  let arrive: (lists: object) => void = () => undefined
  const stale = { items: [news, idea, walk], favList: [] }
  // Reads stay open until the test calls `arrive`, which belongs to the latest read.
  fakeServer(({ method }) =>
    method === 'POST' ? { success: true } : new Promise((resolve) => (arrive = resolve)),
  )
  await new Promise((resolve) => setTimeout(resolve, 5))
  const loading = memorized.load(true)
  // Gives the read time to reach the server, so that it is under way before the removal starts.
  await new Promise((resolve) => setTimeout(resolve, 5))
  await memorized.remove('news', { ID: 1 })
  // This answer was asked for before the removal and still holds the news, so it must not bring it
  // back.
  arrive(stale)
  await loading
  await new Promise((resolve) => setTimeout(resolve, 5))
  expect(types()).toEqual(['walk', 'idea'])
  // A promise resolves only once, so this answer can take effect only through a further read, made
  // after the stale one.
  arrive({ items: [walk], favList: [] })
  await vi.waitFor(() => expect(types()).toEqual(['walk']))
})

it('lets nothing come back that was read while its removal was on its way', async () => {
  let finish: (answer: object) => void = () => undefined
  fakeServer(({ method }) =>
    method === 'POST' ? new Promise((resolve) => (finish = resolve)) : { items: [news, idea], favList: [] },
  )
  const removal = memorized.remove('news', { ID: 1 })
  // This read starts and ends while the removal is still open, so the server still lists the news
  // and it shows again. Once the removal succeeds, it has to go for good.
  await memorized.load(true)
  await vi.waitFor(() => expect(types()).toEqual(['idea', 'news']))
  finish({ success: true })
  await removal
  expect(types()).toEqual(['idea'])
})

it('keeps the two lists apart', async () => {
  answer = { success: true }
  // The news is in both lists; removing it from `favList` must leave the other entry alone.
  await memorized.remove('news', { ID: 1 }, 'favList')
  expect([memorized.size('favList'), memorized.isMemorized('news', { ID: 1 })]).toEqual([0, true])
})

it('takes back what the server refuses', async () => {
  const changes: string[] = []
  const off = rootBus.on('memorizedChange', ({ type }) => changes.push(type))
  answer = { success: false }

  const removal = memorized.remove('idea', { ID: 1 })
  // The idea is gone before the server has answered, and comes back in its old place after the
  // refusal.
  expect(types()).toEqual(['walk', 'news'])
  await expect(removal).rejects.toThrow('refused')
  await expect(memorized.add('article', { ID: 4 })).rejects.toThrow('refused')
  await expect(memorized.setShowOptions('watchList', false)).rejects.toThrow('refused')

  expect([types(), changes, memorized.getShowOptions()]).toEqual([
    ['walk', 'idea', 'news'],
    ['remove', 'add'],
    true,
  ])
  // The bus outlives the test, so the listener has to be taken off.
  off()
})

it('shows what the server has, although the answer was lost', async () => {
  // After a lost answer nobody knows whether the removal was carried out, so the lists must be
  // read again and shown as the server has them.
  fakeServer(({ method }) => {
    if (method === 'POST') throw new TypeError('Failed to fetch')
    return { items: [idea, walk], favList: [] }
  })
  await expect(memorized.remove('news', { ID: 1 })).rejects.toThrow('No answer came')
  await vi.waitFor(() => expect([types(), memorized.size('favList')]).toEqual([['walk', 'idea'], 0]))
})
