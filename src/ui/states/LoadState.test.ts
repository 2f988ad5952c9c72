/*
 * Plays the part of the parent of `LoadState`: the props `loading` and `failed` are set by hand,
 * and a fake clock runs the waits. In the first two tests `onRetry` returns a promise that stays
 * open until `end` is called, so a test decides whether the props change before or after the retry
 * settles. What counts is how often `onRetry` ran and which text shows.
 */
import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import LoadState from './LoadState.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

test('tries again until a load goes through, and lets the failure stand meanwhile', async () => {
  let end: () => void = () => undefined
  const onRetry = vi.fn(() => new Promise<void>((resolve) => (end = resolve)))
  const view = mount(LoadState, { props: { empty: true, failed: true, onRetry } })
  // The wait doubles after a failed retry: 5 s, then 10 s.
  for (const [pause, tries] of [
    [5000, 1],
    [10_000, 2],
  ] as const) {
    await vi.advanceTimersByTimeAsync(pause)
    expect(onRetry).toHaveBeenCalledTimes(tries)
    await view.setProps({ loading: true, failed: false })
    expect(view.text()).toContain('Could not load')
    await view.setProps({ loading: false, failed: true })
    // Settles only after the props report the failure again, so this retry counts as failed.
    end()
  }
  await view.find('button').trigger('click')
  await view.setProps({ loading: true, failed: false })
  expect(view.text()).not.toContain('Could not load')
  await view.setProps({ loading: false })
  await vi.advanceTimersByTimeAsync(200_000)
  // Two tries by the clock and one by the tap; the load that went through ends the series.
  expect(onRetry).toHaveBeenCalledTimes(3)
})

test('does not take a retry that a list with entries has begun for one that went through', async () => {
  let end: () => void = () => undefined
  const onRetry = vi.fn(() => new Promise<void>((resolve) => (end = resolve)))
  const view = mount(LoadState, { props: { empty: false, failed: true, onRetry } })
  for (const [pause, tries] of [
    [5000, 1],
    [10_000, 2],
  ] as const) {
    await vi.advanceTimersByTimeAsync(pause)
    expect(onRetry).toHaveBeenCalledTimes(tries)
    // The failure is gone while the promise is still open, which must not pass for success: the
    // message stays and the next wait is the longer one.
    await view.setProps({ failed: false })
    expect(view.text()).toContain('Could not refresh')
    await view.setProps({ failed: true })
    end()
  }
  // The third wait is 20 s. This time `failed` is still false when the promise settles, so the
  // message goes and no fourth try follows.
  await vi.advanceTimersByTimeAsync(20_000)
  await view.setProps({ failed: false })
  end()
  await vi.advanceTimersByTimeAsync(200_000)
  expect(view.text()).not.toContain('Could not refresh')
  expect(onRetry).toHaveBeenCalledTimes(3)
})

test('offers another try where the line is silent, and says nothing of it before', async () => {
  const onRetry = vi.fn()
  const view = mount(LoadState, { props: { empty: true, loading: true, onRetry } })
  // The second round shows that a tap starts the 10 s of silence again, although `loading` never
  // changed.
  for (const tries of [1, 2]) {
    await vi.advanceTimersByTimeAsync(9000)
    expect(view.text()).toBe('')
    await vi.advanceTimersByTimeAsync(1000)
    await view.get('button').trigger('click')
    expect(onRetry).toHaveBeenCalledTimes(tries)
  }
  await view.setProps({ loading: false, empty: false })
  await vi.advanceTimersByTimeAsync(20_000)
  expect(view.text()).toBe('')
})
