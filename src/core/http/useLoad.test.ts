/*
 * Feeds `useLoad` with answers released by hand or by a fake clock, and checks what ends up in
 * `data`, `failure` and `isLoading`. All but the last test run it in a bare effect scope, which
 * holds its watcher and clean-up; coming back into view needs a mounted component. A deferred that
 * answers twice plays a cached read: first what is stored, then the server's word.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { effectScope, h, KeepAlive, ref } from 'vue'
import { DeferredWithUpdate } from '@/lib/DeferredWithUpdate'
import { rootBus } from '@/lib/rootBus'
import { trackActivity } from '../session/activity'
import { RefusedError } from './answers'
import { HttpFailure } from './request'
import { useLoad } from './useLoad'

afterEach(() => vi.useRealTimers())

test("a change of subject never shows the old subject's data, however late it arrives", async () => {
  const reads = { today: new DeferredWithUpdate<string>(), tomorrow: new DeferredWithUpdate<string>() }
  const day = ref<keyof typeof reads>('today')
  const load = effectScope().run(() => useLoad(() => reads[day.value].promise, day))
  reads.today.resolve('stored today')
  await flushPromises()
  expect(load?.data.value).toBe('stored today')

  day.value = 'tomorrow'
  await flushPromises()
  // This answer belongs to read 1, while the change of `day` has moved `oldest` to 2, so it is
  // dropped. `isLoading` stays true until tomorrow's read gives something.
  reads.today.resolve('fresh today')
  await flushPromises()
  expect([load?.data.value, load?.isLoading.value]).toEqual([undefined, true])

  reads.tomorrow.resolve('stored tomorrow')
  reads.tomorrow.reject('offline')
  await flushPromises()
  expect([load?.data.value, load?.failure.value]).toEqual(['stored tomorrow', 'offline'])
})

test('what is asked again has one answer, the first, and no answer gives way to an older one', async () => {
  const reads: ((answer: string) => void)[] = []
  const load = effectScope().run(() => useLoad(() => new Promise<string>((resolve) => reads.push(resolve))))
  const afterAnswer = async (index: number, answer: string) => {
    reads[index]?.(answer)
    await flushPromises()
    return load?.data.value
  }
  // Read 1 is still on its way, so this sends read 2 marked as a repeat, whose answer no longer
  // counts once read 1 has answered.
  void load?.askAgain()
  expect([await afterAnswer(0, 'first'), await afterAnswer(1, 'again')]).toEqual(['first', 'first'])

  // Reads 3, 4 and 5, at the indices 2 to 4. The answer to read 4 sets `oldest` to 4, which shuts
  // out read 3.
  void load?.refresh()
  void load?.refresh()
  void load?.refresh()
  expect([await afterAnswer(3, 'newer'), await afterAnswer(2, 'older')]).toEqual(['newer', 'newer'])
  // Sets `oldest` to 6 and sends read 6, so read 5 is refused although nothing newer has answered
  // yet.
  void load?.reload()
  expect([await afterAnswer(4, 'before a change'), await afterAnswer(5, 'after it')]).toEqual([
    'newer',
    'after it',
  ])
})

test('a failure is told to whoever has asked, and not of what the clock has changed', async () => {
  vi.useFakeTimers()
  trackActivity()
  const day = ref(1)
  const onFailure = vi.fn()
  effectScope().run(() =>
    useLoad(() => Promise.reject(new RefusedError({ success: false })), day, { onFailure }),
  )
  // The initial read's failure counts as 1. In the first round a tap right before the change keeps
  // the idle time under 5 seconds, so that failure is told as well; in the second the last tap is
  // 60 seconds old.
  for (const [taps, told] of [
    [true, 2],
    [false, 2],
  ] as const) {
    await vi.advanceTimersByTimeAsync(60_000)
    if (taps) document.body.click()
    day.value++
    await vi.advanceTimersByTimeAsync(0)
    expect(onFailure).toHaveBeenCalledTimes(told)
  }
})

test('a retry leaves the failure on show, beside what is stored, until the server has answered', async () => {
  vi.useFakeTimers()
  const answers: DeferredWithUpdate<string>[] = []
  const load = effectScope().run(() =>
    useLoad(() => {
      const answer = new DeferredWithUpdate<string>()
      // Provisional until the timer has listed this answer, so the push must come before
      // `resolve`. Otherwise 'fresh' would pass for a stored value and be ignored beside the one
      // on show.
      answer.isProvisional = () => !answers.includes(answer)
      answer.resolve('stored')
      setTimeout(() => {
        answers.push(answer)
        if (answers.length < 3) answer.reject(new HttpFailure({ method: 'GET', url: 'rooms' }))
        else answer.resolve('fresh')
      }, 1000)
      return answer.promise
    }),
  )
  const shown = () => [load?.data.value, load?.failure.value !== undefined, load?.isLoading.value]
  await vi.advanceTimersByTimeAsync(1500)
  expect(shown()).toEqual(['stored', true, false])
  // A retry gives 'stored' once more. Accepting it would clear the failure, so it is skipped while
  // something is shown.
  await vi.advanceTimersByTimeAsync(5000)
  expect(shown()).toEqual(['stored', true, false])
  await vi.advanceTimersByTimeAsync(12_000)
  expect([answers.length, ...shown()]).toEqual([3, 'fresh', false, false])
})

test.each([403, 404])('a refusal with %i is not asked for again', async (status) => {
  vi.useFakeTimers()
  const read = vi.fn(() =>
    Promise.reject(
      new HttpFailure({ method: 'GET', url: 'rooms' }, { status, data: null, headers: new Headers() }),
    ),
  )
  effectScope().run(() => useLoad(read))
  await vi.advanceTimersByTimeAsync(200_000)
  expect(read).toHaveBeenCalledOnce()
})

test('what comes back into view is read anew, and stays on show meanwhile', async () => {
  vi.useFakeTimers()
  let scrollThere = () => {}
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      constructor(tell: (entries: object[]) => void) {
        scrollThere = () => tell([{ isIntersecting: true }])
      }
      observe() {}
      disconnect() {}
    },
  )
  const states: unknown[] = []
  let count = 0
  const read = vi.fn(() => new Promise<number>((resolve) => setTimeout(() => resolve(++count), 10)))
  const Tab = {
    setup() {
      const { data, isLoading } = useLoad(read)
      return () => (states.push(isLoading.value ? 'loading' : data.value), null)
    },
  }
  const view = mount(
    {
      props: ['isOpen'],
      setup: (props: { isOpen: boolean }) => () => h(KeepAlive, () => props.isOpen && h(Tab)),
    },
    { props: { isOpen: true } },
  )
  // Time must pass first: with `staleAfterMs` at 0, an event in the same millisecond as the last
  // read is ignored.
  await vi.advanceTimersByTimeAsync(1000)
  rootBus.emit('readAnew')
  await vi.advanceTimersByTimeAsync(1000)
  expect(read).toHaveBeenCalledTimes(1)
  scrollThere()
  await vi.advanceTimersByTimeAsync(1000)
  expect(states).toEqual(['loading', 1, 2])

  // The closed tab is kept alive but ignores the event; reopening it asks for a read, which again
  // waits for the scroll.
  await view.setProps({ isOpen: false })
  rootBus.emit('readAnew')
  await vi.advanceTimersByTimeAsync(1000)
  expect(read).toHaveBeenCalledTimes(2)
  await view.setProps({ isOpen: true })
  scrollThere()
  await vi.advanceTimersByTimeAsync(1000)
  expect(states.at(-1)).toBe(3)
})
