/*
 * Follows intents from their creation through a listener to their end, by a result or by the
 * closing of their screen. Registry and counter belong to the module and are not reset between
 * tests, so the numbering test has to come first to get "i1" and "i2".
 */
import { describe, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { quivoraIntent } from './quivoraIntent'
import { useIntent } from './useIntent'

describe('quivoraIntent', () => {
  it('numbers intents through the app run and forgets the settled ones', () => {
    const first = quivoraIntent.create('create_task')
    first.resolve({})
    const second = quivoraIntent.create('create_task')

    expect([first.id, second.id]).toEqual(['i1', 'i2'])
    expect(quivoraIntent.get('i1')).toBeUndefined()
    expect(quivoraIntent.get('i2')).toBe(second)
  })

  it('offers an intent to the first matching listener only', () => {
    const [first, second] = [vi.fn(), vi.fn()]
    const match = ({ type }: { type: string }) => type === 'create_repair'
    const removeFirst = quivoraIntent.addListener({ match, handle: first })
    quivoraIntent.addListener({ match, handle: second })

    // Nobody matches this type, so neither mock is called.
    expect(quivoraIntent.handle(quivoraIntent.create('create_walk'))).toBe(false)
    expect(quivoraIntent.handle(quivoraIntent.create('create_repair'))).toBe(true)
    expect([first.mock.calls.length, second.mock.calls.length]).toEqual([1, 0])

    // With the first listener gone, the same type reaches the second, whose count goes from 0 to
    // 1.
    removeFirst()
    quivoraIntent.handle(quivoraIntent.create('create_repair'))
    expect([first.mock.calls.length, second.mock.calls.length]).toEqual([1, 1])
  })

  it('is cancelled by leaving its screen, unless the work was saved', async () => {
    const [left, saved] = [quivoraIntent.create('create_task'), quivoraIntent.create('create_task')]
    const screen = effectScope()
    screen.run(() => {
      useIntent(left.id)
      useIntent(saved.id)?.resolve({ taskID: 7 })
    })
    // Ending the scope rejects both intents, but the saved one has already settled, so its
    // rejection changes nothing.
    screen.stop()

    await expect(left.promise).rejects.toBe('cancel')
    await expect(saved.promise).resolves.toEqual({ taskID: 7 })
    // A cancelled intent has settled too, yet only `resolve` sets this flag.
    expect([left.isResolved, saved.isResolved]).toEqual([false, true])
  })
})
