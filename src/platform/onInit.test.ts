/*
 * Checks the ready queue with one callback that queues another and then throws.
 */
import { expect, it, vi } from 'vitest'
import { onInit } from './onInit'

it('runs the waiting callbacks in order and once, even past one that throws, and later ones at once', () => {
  vi.useFakeTimers()
  const ran: string[] = []
  // `isDone` is set before the queue is emptied, so 'nested' runs at once, ahead of 'second'.
  onInit.ready(() => {
    onInit.ready(() => ran.push('nested'))
    throw new Error('broken step')
  })
  onInit.ready(() => ran.push('second'))
  expect(ran).toEqual([])

  onInit.initDone()
  onInit.initDone()
  onInit.ready(() => ran.push('late'))

  expect(ran).toEqual(['nested', 'second', 'late'])
  expect(() => vi.runAllTimers()).toThrow('broken step')
})
