import { flushPromises } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { effectScope, reactive } from 'vue'
import { fakeServer } from '@/core/http/fakeServer'
import { useAnnouncements } from './useAnnouncements'

afterEach(() => {
  vi.useRealTimers()
  localStorage.clear()
})

function setUp() {
  const stream = reactive({ isLoaded: false, loading: null as 'reload' | null, reloads: 0 })
  const found = effectScope().run(() => useAnnouncements(() => true, stream))
  const shown = () => found?.isSettled.value && found.announcements.value.map(({ ID }) => ID)
  return { stream, shown }
}

test('the stream waits for the first answer, and a later one for the next reload of the stream', async () => {
  const seen = fakeServer(() => ({ announcements: [{ ID: seen.length }] }))
  const first = setUp()
  expect(first.shown()).toBe(false)
  await vi.waitFor(() => expect(first.shown()).toEqual([1]))

  // What the phone has kept is there at once.
  await vi.waitFor(() => expect(localStorage.length).toBeGreaterThan(0))
  const { stream, shown } = setUp()
  await vi.waitFor(() => expect(shown()).toEqual([1]))
  stream.isLoaded = true
  await flushPromises()
  expect([seen.length, shown()]).toEqual([2, [1]])

  stream.loading = 'reload'
  await vi.waitFor(() => expect(seen).toHaveLength(3))
  await flushPromises()
  expect(shown()).toEqual([1])
  stream.reloads++
  await vi.waitFor(() => expect(shown()).toEqual([3]))
})

test('an answer that never comes does not hold the stream up', async () => {
  vi.useFakeTimers()
  fakeServer(() => new Promise(() => undefined))
  const { shown } = setUp()
  await vi.advanceTimersByTimeAsync(2000)
  expect(shown()).toEqual([])
})
