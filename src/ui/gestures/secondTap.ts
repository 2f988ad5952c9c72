import { ref } from 'vue'
import { afterPaint } from '@/lib/dom/afterPaint'

/** How late the second half of a double tap can be. */
export const SECOND_TAP_MS = 500
/** So long a finger is on its way, and means what stood there as it set out. */
export const AIM_MS = 250
/** How far from the first tap the second one can land. */
const REACH = 44
/** An impatient thumb taps more often than this, and not for longer than that. */
const ROW_PAUSE_MS = 1000
const LONGEST_ROW_MS = 3000

const isRunning = ref(false)
/** By the clock of the taps. While a screen is being drawn, they can be held up for longer than the moment lasts. */
let end = -Infinity
/** Until then, the taps that follow the one on "Send" without a pause are still meant for it. */
let rowEnd = -Infinity

type Tap = Pick<MouseEvent, 'detail' | 'clientX' | 'clientY' | 'timeStamp'>

const buttonOf = ({ target }: Event) => (target instanceof Element ? target.closest('button') : null)
let lastButton: Element | null = null

/** The last two. A press of a key has no `detail` and no place, and comes second only to another. */
let taps: [before: Tap | undefined, last: Tap | undefined] = [undefined, undefined]
addEventListener(
  'click',
  (event) => {
    const { detail, clientX, clientY, timeStamp } = event
    taps = [taps[1], { detail, clientX, clientY, timeStamp }]
    const button = buttonOf(event)
    if (!secondTap.isSecond()) rowEnd = -Infinity
    else if (end < Infinity) endAt(end)
    // After "Send" anything may have come there. A button that has stayed knows by itself what a tap means.
    if (rowEnd > -Infinity && button !== lastButton) secondTap.drop(event)
    else lastButton = button
  },
  { capture: true },
)

/** Nor does it take the focus out of the text, where the form has moved away from under the finger. */
addEventListener(
  'mousedown',
  (event) => {
    if (rowEnd > -Infinity && comesSecond(event, taps[1])) event.preventDefault()
  },
  { capture: true },
)

/** Without a form that has been sent, nothing prolongs the moment. */
function endAt(time: number): void {
  const lastTap = taps[1]?.timeStamp ?? -Infinity
  const newEnd = Math.max(time, Math.min(lastTap + ROW_PAUSE_MS, rowEnd))
  end = newEnd
  isRunning.value = true
  setTimeout(() => {
    if (end === newEnd) isRunning.value = false
  }, newEnd - now())
}

function ignore(event: Event): void {
  event.preventDefault()
  event.stopPropagation()
}

/** By the clock of the taps. */
const now = () => new Event('now').timeStamp

const isClose = (a: number, b: number) => Math.abs(a - b) <= REACH

const isAtPlaceOf = (tap: Tap, before: Tap) =>
  isClose(tap.clientX, before.clientX) && isClose(tap.clientY, before.clientY)

function comesSecond(tap: Tap | undefined, before: Tap | undefined): boolean {
  if (!before || !tap || tap.timeStamp >= end || Boolean(tap.detail) !== Boolean(before.detail)) return false
  return !tap.detail || isAtPlaceOf(tap, before)
}

/**
 * When an answer gives a button another meaning, or moves another button under the finger, the second half of a
 * double tap would run that one too. Call `keepOut` on such a change: buttons, switches and rows then wait for a moment. Bars
 * (`useSteadyBar`), sheets and sent forms call it themselves. A tap that is ignored prolongs nothing, so that the next one
 * counts. Only after "Send" do the taps of an impatient thumb go on meaning that, until it pauses.
 */
export const secondTap = {
  get isKeptOut(): boolean {
    return isRunning.value
  },

  /** The moment counts from when the change is on the screen. */
  async keepOut({ isSent = false } = {}): Promise<void> {
    isRunning.value = true
    end = Infinity
    if (isSent) rowEnd = Infinity
    await afterPaint()
    if (isSent) rowEnd = now() + LONGEST_ROW_MS
    endAt(now() + SECOND_TAP_MS)
  },

  /** Whether the click, by default the last one, is to be ignored. A finger that comes from elsewhere means what it taps. */
  isSecond: (tap: Tap | undefined = taps[1]): boolean => comesSecond(tap, taps[0]),

  /** For whatever may come under the finger: a click that comes second does nothing there. */
  drop: (event: MouseEvent): void => {
    if (secondTap.isSecond(event)) ignore(event)
  },

  /** Nor does the second half of the double tap that has opened a dialog, whatever has come there since. */
  dropOpening: (event: MouseEvent, openedAt = -Infinity): void => {
    if (secondTap.hasOpened(openedAt, event)) ignore(event)
  },

  hasOpened(openedAt: number, event: MouseEvent): boolean {
    const [before] = taps
    if (!before?.detail || !event.detail || before.timeStamp > openedAt) return false
    return event.timeStamp - before.timeStamp <= SECOND_TAP_MS && isAtPlaceOf(event, before)
  },

  /** Whether the last tap was at the height of something that has just come there. */
  wasAt(place: Element): boolean {
    const [, last] = taps
    if (!last?.detail) return false
    const { top, height } = place.getBoundingClientRect()
    // A sheet that still slides in will come to rest within the screen.
    const restingTop = Math.min(top, innerHeight - height)
    return last.clientY >= restingTop - REACH && last.clientY <= restingTop + height + REACH
  },
}
