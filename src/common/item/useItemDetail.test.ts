/*
 * Runs `useItemDetail` in a bare effect scope and drives it the way the app would: through stubbed
 * reads, events on `rootBus` and `openActivity`. Each test waits for the first answer or failure
 * before sending events, because the listeners ignore what comes earlier. Counting the calls of
 * `read` then shows which events lead to a new read and which do not.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { effectScope, nextTick } from 'vue'
import { router } from '@/core/navigation/router'
import { DeferredWithUpdate } from '@/lib/DeferredWithUpdate'
import { rootBus } from '@/lib/rootBus'
import { openActivity } from '@/shell/items/openActivity'
import { toNotification } from '@/shell/notifications/notificationRecord'
import { useItemDetail, type ItemDetailOptions } from './useItemDetail'

interface Post {
  title: string
}

/**
 * Later options replace the defaults, and stopping the scope at the end of the test also clears
 * the highlighting timer.
 */
function open(options: Partial<ItemDetailOptions<Post>> = {}) {
  const scope = effectScope()
  onTestFinished(() => scope.stop())
  const detail = scope.run(() =>
    useItemDetail<Post>({
      read: () => Promise.resolve({ title: 'Read anew' }),
      isAbout: ({ itemType, itemID }) => itemType === 'news' && itemID === 7,
      ...options,
    }),
  )
  if (!detail) throw new Error('The scope has ended')
  // A getter, so that `waitUntil` can poll it: it gives undefined until the first answer is there.
  return { ...detail, title: () => detail.data.value?.title }
}

test('the stored answer shows at once and the fresh one after it, but not over a later read', async () => {
  const answers = new DeferredWithUpdate<Post>()
  const markRead = vi.fn()
  const { title, reload } = open({ cachedRead: () => answers.promise, markRead })
  answers.resolve({ title: 'Stored' })
  await vi.waitUntil(title)
  answers.resolve({ title: 'Fresh' })
  await vi.waitUntil(() => title() === 'Fresh')
  // Neither answer came with a `storedAt` or from a background read, so `take` passes both to
  // `markRead`.
  expect(markRead.mock.calls).toEqual([[{ title: 'Stored' }], [{ title: 'Fresh' }]])

  // The second request goes past `cachedRead` to `read`, so the first one's deferred answer is out
  // of date from here on.
  await reload()
  answers.resolve({ title: 'Too late' })
  await Promise.resolve()
  expect(title()).toBe('Read anew')
})

test('a failure is told once, leaves the item on show, and ends with the next answer', async () => {
  const onFailure = vi.fn()
  const refusal = new Error('Refused')
  const read = vi.fn().mockResolvedValueOnce({ title: 'First' }).mockRejectedValueOnce(refusal)
  const { title, failure, reload, show } = open({ read, onFailure })
  await vi.waitUntil(title)
  await reload()
  expect(onFailure).toHaveBeenCalledExactlyOnceWith(refusal)
  expect([title(), failure.value]).toEqual(['First', refusal])
  // `show` puts in a changed item without reading, and that alone ends the failure.
  show({ title: 'Changed' })
  expect([title(), failure.value]).toEqual(['Changed', undefined])
})

test('what the bell says of the open item is read once, and not with each later notification', async () => {
  const read = vi.fn(() => Promise.resolve({ title: 'News' }))
  const { title } = open({ read, showsStateOf: (_, { itemID }) => itemID === 9 })
  await vi.waitUntil(title)
  const comment = { itemType: 'news', itemID: 7, hash: 'news-7', timestamp: 1, notificationIDs: [1] }
  const other = { ...comment, itemID: 8, hash: 'news-8' }
  // Only the first entry counts as just arrived; the others were in the list before.
  const load = (...wire: (typeof comment)[]) =>
    rootBus.emit('notificationChange', {
      notifications: wire.map(toNotification),
      notificationCount: wire.length,
      change: 'load',
      arrived: wire.slice(0, 1).map(toNotification),
    })
  load(comment)
  // Item 8 is neither this item nor one whose state it shows, and the comment equals the last one
  // by content although its record is new. So the count stays at 2.
  load(other, comment)
  expect(read).toHaveBeenCalledTimes(2)
  // Another notification ID makes it differ from the last one, which is news again.
  load({ ...comment, notificationIDs: [1, 2] }, other)
  expect(read).toHaveBeenCalledTimes(3)
  load({ ...comment, itemID: 9 }, comment)
  expect(read).toHaveBeenCalledTimes(4)
})

test('where every read counts as the own, what comes is told, and read when the member asks', async () => {
  // It never reports anything as visible, so no comment is met just by being on the screen.
  class NoObserver {
    disconnect = () => undefined
  }
  vi.stubGlobal('IntersectionObserver', NoObserver)
  onTestFinished(() => void vi.unstubAllGlobals())
  const written = ['Two more pillows']
  // `map` passes the index as the ID: the first comment gets 0, which becomes the newest seen, and
  // one pushed later gets 1 and counts as unseen.
  const toWritten = (text: string, ID: number) => ({ ID, text, createrID: 5, createTime: ID })
  const read = vi.fn(() => Promise.resolve({ title: 'Room 204' }))
  const room = open({
    read,
    everyReadCounts: true,
    showsStateOf: (_, { itemID }) => itemID === 8,
    commentsOf: () => ({
      base: 'news/comments',
      subject: { subjectID: 7, itemType: 'news', zubID: 1 },
      pool: { ID: 1, threads: [{ ID: 1, type: 'STANDARD', comments: written.map(toWritten) }] },
      readPool: () => Promise.resolve(undefined),
      allowComment: true,
    }),
  })
  await vi.waitUntil(room.title)
  const told = () => room.unread.entries.map(({ hash }) => hash)
  const bring = (itemID: number, actionTypes: string[]) => {
    const entry = {
      itemType: 'news',
      itemID,
      hash: actionTypes.join(),
      timestamp: 1,
      notificationIDs: [`${itemID}${actionTypes.join()}`],
    }
    const arrived = [toNotification({ ...entry, actionTypes })]
    rootBus.emit('notificationChange', {
      notifications: arrived,
      notificationCount: 1,
      change: 'load',
      arrived,
    })
  }
  bring(7, ['addComment'])
  bring(8, ['statusChange'])
  bring(8, ['commentMention'])
  bring(9, ['statusChange'])
  // Newest first. The mention is left out because it concerns a comment on another item, and item
  // 9 because the page does not show it. Nothing was read beyond the first time.
  expect([told(), read.mock.calls.length]).toEqual([['statusChange', 'addComment'], 1])

  // Whatever the member does shows how the room stands, but nobody has seen the comment, of which the bell tells no more.
  written.push('No lilies')
  await room.reload()
  await nextTick()
  const unseen = () => room.unread.comments.map(({ text }) => text)
  expect([told(), unseen()]).toEqual([[], ['No lilies']])
  await room.unread.show()
  expect([unseen(), read.mock.calls.length]).toEqual([[], 3])
})

test('a notification of the open item reads it anew in place of opening it, and so does a change', async () => {
  router.addRoute({ path: '/:any(.*)', component: { render: () => null } })
  const read = vi.fn(() => Promise.resolve({ title: 'News' })).mockRejectedValueOnce(new Error('Not theirs'))
  const { title, failure } = open({ read })
  // `openingActivity` is taken over only once there is data or a failure; before that the router
  // would move on.
  await vi.waitUntil(() => failure.value)
  await openActivity({ itemType: 'news', itemID: 7 })
  await vi.waitUntil(title)
  rootBus.emit('itemChanged', { itemType: 'news', itemID: 7 })
  await vi.waitUntil(() => read.mock.calls.length === 3)
  expect(router.currentRoute.value.path).toBe('/')

  await openActivity({ itemType: 'news', itemID: 8 })
  // No open item claims number 8, so the event is not prevented and the router goes there.
  expect(router.currentRoute.value.path).toBe('/news/detail/8')
})
