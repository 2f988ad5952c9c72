import { expect, test } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { isRecord } from '@/lib/wire'
import type { PageAnswer } from './pages'
import { usePagedList } from './usePagedList'

/** Gives numbers below a limit, the same ones in each run. */
function dice(seed: number) {
  let state = seed * 7919
  return (limit: number): number => {
    state = (state * 48271) % 2147483647
    return Math.floor((state / 2147483647) * limit)
  }
}

/** A long list, of which a member has the rows around one in sight while others add and remove entries. */
async function openList(seed: number) {
  const upTo = dice(seed)
  let requests = 0
  let created = 0
  const create = () => `entry ${++created}`
  const names = Array.from({ length: 300 }, create)
  fakeServer(({ body }) => {
    requests++
    const first = isRecord(body) ? Number(body.first ?? 0) : 0
    const next = Math.min(first + 5, names.length)
    return { entries: names.slice(first, next), next, showMore: next < names.length }
  })
  const list = usePagedList({
    request: () => ({ url: 'list', query: {} }),
    entries: ({ entries }: PageAnswer & { entries?: string[] }) => entries,
    keyOf: (name) => name,
  })
  await list.reload()
  const shown = () => list.items.value
  let row = 0

  /** Does what the view does for the rows in sight, in any order. */
  async function settle(): Promise<void> {
    const before = requests
    for (;;) {
      const outdated = list.outdatedKeys()
      const due = shown()
        .slice(Math.max(0, row - 4), row + 8)
        .filter((name) => outdated.has(name))
      const isAtEnd = list.hasMore.value && row + 8 >= shown().length
      if (!due.length && !isAtEnd) return
      expect(requests - before, 'requests for what is in sight').toBeLessThan(20)
      await (due.length && (!isAtEnd || upTo(2)) ? list.renew(due) : list.loadMore())
    }
  }

  return {
    upTo,
    settle,
    scroll: (by: number) => void (row = Math.min(Math.max(0, row + by), shown().length - 1)),
    change: async (): Promise<void> => {
      const place = upTo(2) && upTo(names.length)
      if (upTo(2)) names.splice(place, 0, ...Array.from({ length: 1 + upTo(4) }, create))
      else names.splice(place, 1 + upTo(4))
      const reading = shown()[row] ?? ''
      await list.refresh({ background: true })
      // The view stays with what is being read.
      if (row && shown().includes(reading)) row = shown().indexOf(reading)
    },
    /** What is shown down to here, once all of it has been in sight, and what the server has. */
    readDown: async () => {
      const end = row
      for (row = 0; row < end; row += 4) await settle()
      return [shown().slice(0, end), names.slice(0, end)]
    },
  }
}

test('a list that others change while it is read misses no entry, and reads no more than what comes into sight', async () => {
  for (let seed = 1; seed <= 200; seed++) {
    const { upTo, settle, scroll, change, readDown } = await openList(seed)
    for (let step = 0; step < 12; step++) {
      if (upTo(2)) await change()
      else scroll(upTo(12) - 4)
      if (upTo(3)) await settle()
    }
    const [shown, present] = await readDown()
    expect(shown, `seed ${seed}`).toEqual(present)
  }
})
