/*
 * Fires made-up clicks and checks which of them `secondTap` takes for the second half of an
 * earlier one, first by asking it directly, then through a dialog's listener, a menu, a bar and
 * plain buttons. The last two taps and the end of the moment live in that module and outlast a
 * test, so a test fires its own first tap before it judges another.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { defineComponent, h, ref } from 'vue'
import ActionSheet from '../dialogs/ActionSheet.vue'
import { secondTap } from './secondTap'
import { useSteadyBar } from './useSteadyBar'

afterEach(() => vi.useRealTimers())

/**
 * A `detail` of 1 marks a finger. With 0 the tap would pass for a key, which is compared without
 * its place.
 */
const tap = (clientY: number, clientX = 100) =>
  new MouseEvent('click', { detail: 1, clientX, clientY, bubbles: true })

/** Taps the same spot after each pause, from when a change shows, and gives which of the taps count. */
async function tapOn(pauses: number[], options?: { isSent: boolean }): Promise<boolean[]> {
  vi.useFakeTimers()
  dispatchEvent(tap(700))
  // Not awaited: it ends only after the frame, and the fake clock has to be moved on for that.
  void secondTap.keepOut(options)
  // The frame on which the change shows comes first.
  await vi.advanceTimersToNextTimerAsync()
  const counts: boolean[] = []
  for (const pause of pauses) {
    await vi.advanceTimersByTimeAsync(pause)
    dispatchEvent(tap(705))
    counts.push(!secondTap.isSecond())
  }
  return counts
}

// Times count from the frame. Without "Send" the end stays at 500, so of taps at 300, 600, 900 and
// 1200 only the first is second. After "Send", a tap at 400 moves the end to 1400, and one at 1100
// is still second. Pauses of 900 lead to 3600, past the 3000 at which a row is cut off.
it.each([
  { name: 'a double tap', pauses: [300], counts: [false] },
  { name: 'five taps in a row', pauses: [300, 300, 300, 300], counts: [false, true, true, true] },
  { name: 'a deliberate tap', pauses: [550], counts: [true] },
  {
    name: 'an impatient thumb on "Send"',
    isSent: true,
    pauses: [400, 700, 700, 700],
    counts: Array(4).fill(false),
  },
  {
    name: 'whoever goes on for longer',
    isSent: true,
    pauses: [900, 900, 900, 900],
    counts: [false, false, false, true],
  },
  { name: 'a tap after a pause', isSent: true, pauses: [400, 1050, 300], counts: [false, true, true] },
])('$name', async ({ pauses, counts, isSent = false }) => {
  expect(await tapOn(pauses, { isSent })).toEqual(counts)
})

it('tells the second tap by its place and its own time', async () => {
  vi.useFakeTimers()
  dispatchEvent(tap(700))
  void secondTap.keepOut()
  const second = tap(710)
  dispatchEvent(second)
  // Compared with the tap at 700: 10 away is second, 300 higher or 200 to the side is beyond the
  // reach of 44.
  expect([second, tap(400), tap(710, 300)].map((one) => secondTap.isSecond(one))).toEqual([
    true,
    false,
    false,
  ])
  await vi.advanceTimersToNextTimerAsync()
  await vi.advanceTimersByTimeAsync(490)
  // Made at 490 but heard at 510. A click keeps the time at which it was made, so this one is
  // still second.
  const third = tap(705)
  await vi.advanceTimersByTimeAsync(20)
  expect(secondTap.isSecond(tap(705))).toBe(false)
  // What the change has still to draw can hold a tap up until now.
  dispatchEvent(third)
  expect(secondTap.isSecond()).toBe(true)
})

it.each([
  { name: 'a double tap', place: 705, isIgnored: true },
  { name: 'a tap elsewhere', place: 500, isIgnored: false },
  { name: 'the next tap there', place: 705, pause: 600, isIgnored: false },
  { name: 'a tap on what was there before', place: 705, openedAgo: 5000, isIgnored: false },
])(
  'heeds $name on a dialog by whether it has opened that',
  async ({ place, pause = 100, openedAgo = 0, isIgnored }) => {
    vi.useFakeTimers()
    await vi.advanceTimersByTimeAsync(10_000)
    // The clock stands still until the tap, so a dialog opened now is not older than the tap and
    // can be its doing.
    const before = new Event('before').timeStamp
    dispatchEvent(tap(700))
    const openedAt = before - openedAgo
    await vi.advanceTimersByTimeAsync(pause)
    const onScreen = vi.fn()
    const screen = document.createElement('div')
    screen.addEventListener('click', (event) => secondTap.dropOpening(event, openedAt), { capture: true })
    const button = document.createElement('button')
    button.addEventListener('click', onScreen)
    screen.append(button)
    document.body.append(screen)
    // The window hears this first and makes the tap at 700 the one before it. Then the screen
    // judges it, ahead of the button.
    button.dispatchEvent(tap(place))
    expect(onScreen).toHaveBeenCalledTimes(isIgnored ? 0 : 1)
    screen.remove()
  },
)

it('does not choose from a menu that has come up under the finger', async () => {
  dispatchEvent(tap(20))
  const sheet = mount(ActionSheet, {
    props: { title: 'Change status', actions: [{ label: 'Discard', run: () => undefined }] },
    attachTo: document.body,
  })
  await flushPromises()
  const discard = sheet.get('.list-row button').element
  discard.dispatchEvent(tap(20))
  expect(sheet.emitted('close')).toBeUndefined()
  discard.dispatchEvent(tap(20, 300))
  expect(sheet.emitted('close')).toHaveLength(1)
  sheet.unmount()
})

it('ignores a second tap where a button has come to mean something else, and not where it counts on', async () => {
  vi.spyOn(HTMLElement.prototype, 'offsetHeight', 'get').mockReturnValue(60)
  vi.spyOn(Element.prototype, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 700, 390, 60))
  const steadyBar = defineComponent(() => {
    const place = ref<HTMLElement | null>(null)
    useSteadyBar(place)
    return () => h('div', { ref: place }, h('button', 'Done'))
  })
  const bar = mount(steadyBar, { attachTo: document.body })
  // A moment begun in an earlier test may still run, and would make the first look come out true.
  await vi.waitUntil(() => !secondTap.isKeptOut)
  dispatchEvent(tap(710))
  const seen: boolean[] = []
  for (const text of ['Done (1)', 'Send']) {
    // Only letters are compared: "Done (1)" is still "Done", while "Send" starts the moment.
    bar.get('button').element.textContent = text
    await flushPromises()
    seen.push(secondTap.isKeptOut)
  }
  expect(seen).toEqual([false, true])
  bar.unmount()
})

it('lets nothing that has come under the finger after "Send" take the second tap, and "Send" itself the next', async () => {
  const clicked: string[] = []
  const [send, menu] = ['Send', 'Menu'].map((name) => {
    const button = document.createElement('button')
    button.addEventListener('click', () => clicked.push(name))
    document.body.append(button)
    return button
  })
  vi.useFakeTimers()
  send?.dispatchEvent(tap(700))
  void secondTap.keepOut({ isSent: true })
  menu?.dispatchEvent(tap(700))
  await vi.advanceTimersToNextTimerAsync()
  menu?.dispatchEvent(tap(705))
  // The ignored taps have left "Send" as the last button, so this one goes through although it
  // comes second.
  send?.dispatchEvent(tap(705))
  menu?.dispatchEvent(tap(100))
  expect(clicked).toEqual(['Send', 'Send', 'Menu'])
})
