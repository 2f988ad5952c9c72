/*
 * Taps on buttons that change under a resting finger, and checks which clicks still get through to
 * a listener on the body. `show` swaps the button, `tap` lets fake time pass and then clicks, and
 * `heard` gathers the text of each button whose click arrived. The guard is started once for all
 * tests, so each test has to let its timers run out.
 */
import { afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest'
import { noteArrival, noteSending, startMeantTaps } from './meantTaps'

const heard: string[] = []
/** What lies under the finger. */
let there: Element = document.body

beforeAll(startMeantTaps)
beforeEach(() => {
  vi.useFakeTimers()
  document.elementFromPoint = () => there
  document.body.addEventListener('click', hear)
})
afterEach(async () => {
  document.body.removeEventListener('click', hear)
  // Runs out whatever the test has left waiting, so that no earlier tap or sending affects the
  // next test. This needs the fake timers, so the real ones come back last.
  await vi.advanceTimersByTimeAsync(60_000)
  document.body.replaceChildren()
  heard.length = 0
  vi.useRealTimers()
})

const hear = ({ target }: Event) => heard.push((target as Element).textContent)

function show(words: string): HTMLButtonElement {
  const button = document.createElement('button')
  button.textContent = words
  document.body.replaceChildren(button)
  there = button
  return button
}

/** Taps after each pause, and gives what has heard of it. */
async function tap(pause = 0, clientY = 100): Promise<readonly string[]> {
  await vi.advanceTimersByTimeAsync(pause)
  const count = heard.length
  // A `detail` of 1 marks a click made by a pointer; `click()` called from code has 0.
  for (const type of ['pointerdown', 'mousedown', 'click'])
    there.dispatchEvent(new MouseEvent(type, { detail: 1, clientY, bubbles: true, cancelable: true }))
  // Only what this tap has added, so an empty list means that the click was held back.
  return heard.slice(count)
}

it.each([
  { name: 'the second half of a double tap', pause: 150, counts: false },
  { name: 'a tap after a look', pause: 350, counts: true },
  { name: 'a finger from elsewhere', pause: 150, clientY: 300, counts: true },
])('heeds $name on what has come: $counts', async ({ pause, clientY, counts }) => {
  show('Open')
  await tap()
  show('Delete')
  expect(await tap(pause, clientY)).toEqual(counts ? ['Delete'] : [])
})

it('counts quick taps on what stays the same, and on one that has changed only after a look', async () => {
  const button = show('Next')
  expect([await tap(), await tap(150), await tap(150)]).toEqual([['Next'], ['Next'], ['Next']])
  button.textContent = 'Finish'
  // The pauses add up: the second tap comes 400 ms after the change, the first only 150.
  expect([await tap(150), await tap(250)]).toEqual([[], ['Finish']])
})

it('counts what comes late, of an answer that was slow, only after a look', async () => {
  show('Open')
  await tap()
  await vi.advanceTimersByTimeAsync(8000)
  show('Delete')
  expect([await tap(150), await tap(250)]).toEqual([[], ['Delete']])
})

it('hears every click without a finger', async () => {
  show('Open')
  await tap()
  const other = show('Delete')
  // The finger moves on, and no click follows.
  other.dispatchEvent(new MouseEvent('mousedown', { detail: 1, clientY: 100, bubbles: true }))
  other.click()
  expect(heard).toEqual(['Open', 'Delete'])
})

// Pauses run from one tap to the next, and "Delete" appears 100 ms after sending. With 400, 400
// and 600 the taps thus fall 300, 700 and 1300 ms after it has appeared. Four pauses of 900 put
// the third tap at 2700 ms and the fourth at 3600, on either side of the three seconds.
it.each([
  { name: 'a calm next tap for what has come', pauses: [600], counts: [true] },
  { name: 'quick ones for "Send"', pauses: [400, 400, 600], counts: [false, false, true] },
  { name: 'a calm next tap also after a double tap on it', pauses: [50, 600], counts: [false, true] },
  {
    name: 'those of an impatient thumb for it until it pauses',
    early: [400],
    pauses: [700, 700, 900],
    counts: [false, false, true],
  },
  { name: 'another double tap for it', early: [100, 600, 100], pauses: [700, 100], counts: [false, false] },
  {
    name: 'them for it for three seconds',
    early: [600],
    pauses: [900, 900, 900, 900],
    counts: [false, false, false, true],
  },
  { name: 'none for it after a failure', isRefused: true, pauses: [400], counts: [true] },
])('after "Send", takes $name', async ({ isRefused, early = [], pauses, counts }) => {
  show('Send')
  for (const pause of [0, ...early]) await tap(pause)
  const answer = new Promise((resolve, reject) => setTimeout(isRefused ? reject : resolve, 100))
  // The button is swapped before the promise given to `noteSending` settles, and after a failure
  // just as after a success.
  noteSending(answer.finally(() => show('Delete')))
  const seen: boolean[] = []
  for (const pause of pauses) seen.push((await tap(pause)).length > 0)
  expect(seen).toEqual(counts)
})

it('takes them for it also while its button is disabled', async () => {
  const button = show('Accept')
  await tap()
  noteSending(new Promise((resolve) => setTimeout(resolve, 1200)))
  button.disabled = true
  // A disabled button gets no click, so only the press tells of these taps. The second falls at
  // 1200 ms, when the answer comes.
  for (const pause of [600, 600]) {
    await vi.advanceTimersByTimeAsync(pause)
    button.dispatchEvent(new MouseEvent('pointerdown', { clientY: 100, bubbles: true }))
  }
  show('Complete')
  expect([await tap(600), await tap(1100)]).toEqual([[], ['Complete']])
})

it('keeps every finger from what comes by itself, for a moment', async () => {
  // No tap came before this one, so it is the arrival alone that holds it back. The next one, 500
  // ms after the arrival, counts.
  const row = show('Room 204')
  void noteArrival([row])
  expect([await tap(100), await tap(400)]).toEqual([[], ['Room 204']])
})
