/*
 * Checks what listeners of a `DeferredWithUpdate` hear, in which order and for how long.
 * Deliveries run as microtasks, so a test resolves or rejects, awaits `settled` and only then
 * compares what was recorded. An `effectScope` that is stopped plays the part of a screen that is
 * left.
 */
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { DeferredWithUpdate } from './DeferredWithUpdate'

/**
 * A timer fires only once the microtask queue is empty, including microtasks queued by others.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve))

test('the first value settles the promise; later values and failures follow it in order', async () => {
  const deferred = new DeferredWithUpdate<number>()
  const seen: string[] = []
  void deferred.promise.then((value) => seen.push(`then ${value}`))
  void deferred.promise
    .update((value) => seen.push(`update ${value}`))
    .mistake((reason) => seen.push(`mistake ${String(reason)}`))

  deferred.resolve(1)
  deferred.resolve(2)
  deferred.reject('offline')
  deferred.resolve(3)
  await settled()

  expect(seen).toEqual(['then 1', 'update 2', 'mistake offline', 'update 3'])
})

test('a late listener ends up with the latest value', async () => {
  const deferred = new DeferredWithUpdate<number>()
  for (const value of [1, 2, 3]) deferred.resolve(value)
  const seen: number[] = []
  // 2 has been replaced by 3 before anybody listens: `each` takes 1 from the settled promise and
  // then the one update that is kept.
  void deferred.promise.each((value) => seen.push(value), vi.fn())
  await settled()

  expect(seen).toEqual([1, 3])
})

test('a listener hears nothing once its scope has ended', async () => {
  const deferred = new DeferredWithUpdate<number>()
  const listener = vi.fn()
  const scope = effectScope()
  scope.run(() => void deferred.promise.each(listener, listener))
  // This takes the listener out of both sets. The promise still runs its own callback for 1, which
  // finds the listener gone.
  scope.stop()

  deferred.resolve(1)
  deferred.resolve(2)
  await settled()

  expect(listener).not.toHaveBeenCalled()
})

test('map fails on an answer it cannot convert and recovers with the next', async () => {
  const deferred = new DeferredWithUpdate<string>()
  const seen: unknown[] = []
  void deferred.promise
    .map((text): unknown => JSON.parse(text))
    .each(
      (value) => seen.push(value),
      () => seen.push('failed'),
    )

  // The parse error rejects the mapped promise, so `[1]` arrives as an update after a failure.
  deferred.resolve('{')
  deferred.resolve('[1]')
  await settled()

  expect(seen).toEqual(['failed', [1]])
})

test('what was converted for a screen that is left still reaches everybody else', async () => {
  const deferred = new DeferredWithUpdate<number>()
  const scope = effectScope()
  const doubled = scope.run(() => deferred.promise.map((value) => value * 2))
  scope.stop()
  const listener = vi.fn()
  // Registered outside the stopped scope, so only the link between the two deferreds could have
  // ended with it.
  void doubled?.each(listener, listener)

  deferred.resolve(1)
  deferred.resolve(2)
  await settled()

  expect(listener.mock.calls).toEqual([[2], [4]])
})
