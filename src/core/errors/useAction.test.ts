import { expect, test, vi } from 'vitest'
import { DialogDismissed } from '@/ui/dialogs/DialogDismissed'
import { useAction } from './useAction'

test('a second call during the first does nothing, and one after it is taken', async () => {
  let finish = () => {}
  const perform = vi.fn(() => new Promise<void>((resolve) => (finish = resolve)))
  const { run, isBusy } = useAction(perform)
  const first = run()
  expect([await run(), isBusy.value]).toEqual([false, true])
  finish()
  expect([await first, isBusy.value]).toEqual([true, false])
  void run()
  expect(perform).toHaveBeenCalledTimes(2)
})

test.each([
  [new Error('Refused'), 1],
  [new DialogDismissed('cancel'), 0],
])('%s ends the busy state and is told %i times', async (reason, count) => {
  const onFailure = vi.fn()
  const { run, isBusy } = useAction(() => Promise.reject(reason), onFailure)
  expect([await run(), isBusy.value]).toEqual([false, false])
  expect(onFailure).toHaveBeenCalledTimes(count)
})
