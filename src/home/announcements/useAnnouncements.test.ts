/*
 * Runs useAnnouncements against a fake server and a hand-made stream object. Each test calls setUp
 * for a fresh instance and then steers when answers, failures or time arrive. Kept announcements
 * live in localStorage and fake timers are global, so both are reset after each test.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { effectScope, reactive } from 'vue'
import { fakeServer } from '@/core/http/fakeServer'
import { startDays } from '@/lib/dates/currentTime'
import { useAnnouncements } from './useAnnouncements'

afterEach(() => {
  vi.useRealTimers()
  localStorage.clear()
})

/**
 * `shown` gives false until the announcements have settled and a list of IDs after that, so an
 * empty list means settled without any.
 */
function setUp() {
  const stream = reactive({ isLoaded: false, loading: null as 'reload' | null })
  const found = effectScope().run(() => useAnnouncements(() => true, stream))
  const shown = () => found?.isSettled.value && found.announcements.value.map(({ ID }) => ID)
  return { stream, shown }
}

test('the stream waits for what the phone has kept, and the server has the last word', async () => {
  // Holds the resolver of the newest request. The ID is read when the answer is given, so 1, 2 and
  // 3 tell which answer is on show.
  let answer: () => void = () => undefined
  const seen = fakeServer(
    () => new Promise((resolve) => (answer = () => resolve({ announcements: [{ ID: seen.length }] }))),
  )
  const first = setUp()
  await vi.waitFor(() => expect(seen).toHaveLength(1))
  expect(first.shown()).toBe(false)
  answer()
  await vi.waitFor(() => expect(first.shown()).toEqual([1]))
  // The second instance below starts from what is kept, so it must not be set up before something
  // is there.
  await vi.waitFor(() => expect(localStorage.length).toBeGreaterThan(0))

  const { stream, shown } = setUp()
  await vi.waitFor(() => expect(shown()).toEqual([1]))
  answer()
  await vi.waitFor(() => expect(shown()).toEqual([2]))

  Object.assign(stream, { isLoaded: true, loading: 'reload' })
  await vi.waitFor(() => expect(seen).toHaveLength(3))
  answer()
  await vi.waitFor(() => expect(shown()).toEqual([3]))
})

test('while they cannot be had, the tries of the stream do not add to their own', async () => {
  vi.useFakeTimers()
  const seen = fakeServer(() => new Response('', { status: 503 }))
  const { stream } = setUp()
  stream.isLoaded = true
  for (const pause of [5000, 10_000]) {
    await vi.advanceTimersByTimeAsync(pause)
    // Set and cleared within one tick. The watcher on `loading` is sync and sees it all the same,
    // but must not reload while there is a failure.
    stream.loading = 'reload'
    stream.loading = null
  }
  await vi.advanceTimersByTimeAsync(0)
  // The first request and one after each pause. More would mean that the stream's reloads had
  // added theirs.
  expect(seen).toHaveLength(3)
})

test('an answer that never comes does not hold the stream up', async () => {
  vi.useFakeTimers()
  fakeServer(() => new Promise(() => undefined))
  const { shown } = setUp()
  await vi.advanceTimersByTimeAsync(2000)
  expect(shown()).toEqual([])
})

test('one that ends while the home page is open leaves it', async () => {
  vi.useFakeTimers({ now: new Date(2027, 0, 15, 9) })
  // In seconds, as a string: 9:01:30. Two minutes on it is 9:02, so ID 2 goes, while ID 1 has no
  // expiration and stays.
  const expirationTime = String(Date.now() / 1000 + 90)
  fakeServer(() => ({ announcements: [{ ID: 1 }, { ID: 2, expiration: 'time', expirationTime }] }))
  startDays()
  const { shown } = setUp()
  await vi.advanceTimersByTimeAsync(0)
  expect(shown()).toEqual([1, 2])
  await vi.advanceTimersByTimeAsync(120_000)
  expect(shown()).toEqual([1])
})
