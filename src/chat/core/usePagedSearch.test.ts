/*
 * Checks how refreshing a paged list treats what it holds. The pages, two entries each, are cut
 * from an array that the tests change. They page forward, alter the array or cut the network, and
 * then compare rows and flags.
 */
import { effectScope } from 'vue'
import { expect, test } from 'vitest'
import { usePagedSearch } from './usePagedSearch'

interface Entry {
  ID: number
  text: string
}

/** A list in pages of two over entries that the test changes. */
function setUp(IDs: number[]) {
  const server = { entries: IDs.map((ID) => ({ ID, text: 'old' })), isDown: false, asked: [] as number[] }
  const list = effectScope().run(() =>
    usePagedSearch<Entry>(
      async ({ offset }) => {
        server.asked.push(offset)
        // Cut before the await, so a page shows the entries at the time of asking, while isDown
        // can still fail a request under way.
        const items = server.entries.slice(offset, offset + 2)
        const hasMore = server.entries.length > offset + 2
        await Promise.resolve()
        if (server.isDown) throw new Error('No network')
        return { items, hasMore }
      },
      ({ ID }) => ID,
    ),
  )
  if (!list) throw new Error('No list')
  return { server, list, shown: () => list.items.value.map(({ ID, text }) => `${ID} ${text}`) }
}

test('a refresh goes as far as the list was held, and keeps only what is there, or has come in meanwhile', async () => {
  const { server, list, shown } = setUp([9, 8, 7, 6, 5, 4])
  await list.loadMore()
  await list.loadMore()
  server.entries = [9, 7, 6, 5, 4].map((ID) => ({ ID, text: 'new' }))
  const refreshed = list.refresh()
  list.merge([{ ID: 10, text: 'told' }], 'before')
  await refreshed
  // 8 was held and not found again, so it goes; 10 came in after the refresh began, so it stays.
  expect(shown()).toEqual(['10 told', '9 new', '7 new', '6 new', '5 new'])
  expect([server.asked, list.hasMore.value]).toEqual([[0, 2, 0, 2], true])
})

test('a refresh outlasts a page that is on its way, and a failure', async () => {
  const { server, list, shown } = setUp([3, 2, 1])
  await list.loadMore()
  const more = list.loadMore()
  server.entries = [{ ID: 3, text: 'new' }]
  server.isDown = true
  await Promise.all([more, list.refresh()])
  expect([shown(), list.hasFailed.value]).toEqual([['3 old', '2 old'], true])

  server.isDown = false
  // The failed refresh left the list outdated, so this reads from offset 0 and drops 2.
  await list.loadMore()
  expect([shown(), list.hasFailed.value, list.hasMore.value]).toEqual([['3 new'], false, false])
})
