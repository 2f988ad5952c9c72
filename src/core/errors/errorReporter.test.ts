/*
 * Follows reports from the uncaught error handler into the batch that the reporter sends. The
 * reporter sets the end of its five-minute window when its module loads, so the clock is faked
 * before the modules are imported inside the test.
 */
import { afterEach, expect, test, vi } from 'vitest'

afterEach(() => vi.useRealTimers())

test('reports are counted and go out, without secrets, with the first one after five minutes', async () => {
  // Only the date is faked, so promises and timers run as usual.
  vi.useFakeTimers({ toFake: ['Date'] })
  vi.spyOn(console, 'error').mockReturnValue()
  const { fakeServer } = await import('../http/fakeServer')
  const { ajax } = await import('../http/ajax')
  const { HttpFailure } = await import('../http/request')
  const { DialogDismissed } = await import('@/ui/dialogs/DialogDismissed')
  const { errorReporter } = await import('./errorReporter')
  const { uncaughtErrorHandler } = await import('./uncaughtErrors')
  const seen = fakeServer(() => ({}))
  ajax.setSI('session-secret')

  // Equal reports share one key, which makes these five a single entry with count 5.
  for (let count = 0; count < 5; count++) uncaughtErrorHandler('time-out', 'List')
  for (const dismissal of ['escape key press', [], new DialogDismissed('x clicked')]) {
    uncaughtErrorHandler(dismissal, 'Dialog')
  }
  expect(seen).toEqual([])

  // One second past the window of 300 000 ms. The next report is added before the clock is
  // checked, so it travels in the batch that it sets off.
  vi.advanceTimersByTime(301_000)
  const failure = new HttpFailure({ method: 'POST', url: 'user/checkPin?pin=4711', data: { pin: '4711' } })
  errorReporter.report(null, 'PIN', { failure })

  expect(seen.map(({ body }) => body)).toEqual([
    {
      text: 'frontend_errors',
      description: 'Cached frontend errors, sessionID: [redacted], userID: unknown',
      info: [
        { data: { text: 'List', info: 'time-out', description: 'time-out' }, count: 5 },
        { data: { text: 'PIN', info: '{"failure":"POST user/checkPin failed with -1"}' }, count: 1 },
      ],
    },
  ])
})
