/*
 * Runs `ensureAsShown` over readings by `readAgain` to pin down when a step may go on: when the
 * entry still says what was `shown`, or when nobody can tell in time, but not when it has changed
 * or the reading is refused.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { failureText } from '@/core/errors/errorHandler'
import { WordedFailure } from '@/core/errors/WordedFailure'
import { RefusedError } from '@/core/http/answers'
import { HttpFailure } from '@/core/http/request'
import { ensureAsShown, readAgain, readsSame } from './readAgain'

const shown = { title: 'Fire drill', text: '<p>In the yard <img src="plan.png?h=ab&amp;i=7"></p>', time: 9 }
const fault = new HttpFailure(
  { method: 'GET', url: 'item' },
  { status: 500, data: {}, headers: new Headers() },
)

// The second row has other tags, a line break and another `h` in the picture's address, and still
// passes, because `readsSame` compares what `contentOf` gives. Another picture file does not pass.
test.each([
  ['the same', () => Promise.resolve(shown), true],
  [
    'the same, laid out and signed anew',
    () =>
      Promise.resolve({
        ...shown,
        text: '<div>In the yard\n<img alt="" src="plan.png?h=cd&amp;i=7"/></div>',
      }),
    true,
  ],
  ['another time', () => Promise.resolve({ ...shown, time: 10 }), false],
  [
    'another picture',
    () => Promise.resolve({ ...shown, text: '<p>In the yard <img src="map.png"></p>' }),
    false,
  ],
  ['a fault', () => Promise.reject(fault), true],
  ['nothing at all', () => new Promise<never>(() => undefined), true],
])('a member who agrees to what they have read goes on: %s is read', async (_, read, goesOn) => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const show = vi.fn()
  const isSame = (now: typeof shown) => readsSame(now, shown, ['title', 'text', 'time'])
  const told = ensureAsShown(readAgain(read()), { isSame, show }).catch(failureText)
  // Goes past the 4000 ms that `ifKnown` waits, so the reading that never settles counts as
  // unknown and lets the step go on.
  await vi.advanceTimersByTimeAsync(5000)
  expect(await told).toBe(goesOn ? undefined : 'This has just been changed. Please read it again.')
  expect(show).toHaveBeenCalledTimes(goesOn ? 0 : 1)
})

test('nobody agrees to what has gone', async () => {
  // `isSame` would let anything through here, so the rejection has to come from the refused
  // reading.
  const reading = readAgain(Promise.reject(new RefusedError({ success: false })))
  await expect(ensureAsShown(reading, { isSame: () => true })).rejects.toThrow(WordedFailure)
})
