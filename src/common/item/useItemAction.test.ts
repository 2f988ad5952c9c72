import { effectScope } from 'vue'
import { afterEach, expect, test, vi } from 'vitest'
import { HttpFailure } from '@/core/http/request'
import { dialogs } from '@/ui/dialogs/dialogs'
import { useItemAction } from './useItemAction'

vi.useFakeTimers()
const scope = effectScope()
afterEach(() => scope.stop())

const noAnswer = () => new HttpFailure({ method: 'POST', url: 'user/changePin' })

test('a lost answer is told once it has kept the member waiting, and taken back when it was done after all', async () => {
  const after = vi.fn()
  const findOut = vi.fn(() => Promise.resolve(true)).mockRejectedValueOnce(noAnswer())
  const action = { send: () => Promise.reject(noAnswer()), findOut, after }
  const change = scope.run(() => useItemAction(action))
  void change?.run(undefined)

  await vi.advanceTimersByTimeAsync(1000)
  expect([change?.isBusy, dialogs.stack.length]).toEqual([true, 0])
  await vi.advanceTimersByTimeAsync(2000)
  expect(dialogs.top?.props).toMatchObject({ config: { headline: 'No connection' } })
  expect(after).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(5000)
  expect(after).toHaveBeenCalledOnce()
  expect(dialogs.stack).toEqual([])
})
