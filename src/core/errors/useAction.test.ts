/*
 * Checks that an action runs once at a time, always leaves its busy state, and passes failures on
 * to the right place. The actions are made outside any component, so no dialog rank is involved.
 */
import { expect, test, vi } from 'vitest'
import { RefusedError } from '@/core/http/answers'
import { DialogDismissed } from '@/ui/dialogs/DialogDismissed'
import { errorHandler } from './errorHandler'
import { errorReporter } from './errorReporter'
import { useAction } from './useAction'

test('a second call during the first does nothing, and one after it is taken', async () => {
  let finish = () => {}
  // Stays pending until `finish` is called, which holds the first run open while the second is
  // tried.
  const perform = vi.fn(() => new Promise<void>((resolve) => (finish = resolve)))
  const { run, isBusy } = useAction(perform)
  const first = run()
  expect([await run(), isBusy.value]).toEqual([false, true])
  finish()
  expect([await first, isBusy.value]).toEqual([true, false])
  void run()
  // Two calls from three runs: the one made while busy never reached `perform`.
  expect(perform).toHaveBeenCalledTimes(2)
})

test.each([
  [new RefusedError({ error: 'too late' }), 1],
  [new DialogDismissed('cancel'), 0],
])('%s ends the busy state and is told %i times', async (reason, count) => {
  const onFailure = vi.fn()
  const { run, isBusy } = useAction(() => Promise.reject(reason), onFailure)
  expect([await run(), isBusy.value]).toEqual([false, false])
  expect(onFailure).toHaveBeenCalledTimes(count)
})

// Both `useAction` and the error dialog note each failure, so the same fault is met four times
// here: twice as the cause of the first error and twice by itself. It is remembered by object and
// reported once.
test('a fault of the app is logged and reported once, whoever tells the member, and what was foreseen is not', async () => {
  const log = vi.spyOn(console, 'error').mockReturnValue()
  const report = vi.spyOn(errorReporter, 'report').mockReturnValue()
  const fault = new TypeError("Cannot read properties of undefined (reading 'ID')")
  const refusal = new RefusedError({ error: 'too late' })
  for (const failure of [new Error('request failed', { cause: fault }), fault, refusal]) {
    await useAction(() => Promise.reject(failure), errorHandler.errorMessage).run()
  }
  expect(report.mock.calls).toEqual([[fault, 'Action']])
  expect(log).toHaveBeenCalledOnce()
})
