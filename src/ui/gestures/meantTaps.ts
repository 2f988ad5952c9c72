import { afterPaint } from '@/lib/dom/afterPaint'

/** So long a finger is on its way, and means what stood there as it set out. */
export const AIM_MS = 250
/** How far from the first tap the second half of a double tap can land. */
const REACH = 44
/** A pressed button shrinks by less. */
const EDGE = 4

/** How often to look what has come there, and for how long: an answer can be slow. */
const LOOK_MS = 50
const LONGEST_ANSWER_MS = 30_000

/** After its last tap on "Send", a thumb goes on meaning that until it has paused for so long. */
const SENDING_PAUSE_MS = 500
/** An impatient one has tapped again before the answer. Its pause is twice the longest time between its taps, and at most this. */
const IMPATIENT_PAUSE_MS = 1000
/** And it does not go on for longer. */
const LONGEST_SENDING_MS = 3000

const CONTROLS = 'a, button, label, input, textarea, select, summary, [contenteditable], [role=button]'
/** With another one, a control still means the same. */
const COUNT_OR_CLOCK = /\(\d+\)|\d+(:\d+)+/g
const STATES = ['aria-checked', 'aria-pressed', 'aria-expanded', 'aria-selected']

/** What lies at a place. */
interface Sight {
  control: Element | null
  /** Its words and its state. */
  face: string
}

/** The place of the last tap that counted. */
interface Place {
  x: number
  y: number
  tapped: Sight
  now: Sight
  changedAt: number
  /** A form was sent from there. */
  sending?: { end: number; pause: number }
}

let place: Place | undefined
let lastTapAt = -Infinity
/** The longest time between two taps since the place was tapped first. */
let pace = 0
/** The clicks that the page has not drawn its answer to. */
let unanswered = 0
/** Until when something that came by itself takes no tap. */
const arrivals = new WeakMap<Element, number>()

/** By the clock of the taps, which nobody can set. A busy phone hears of a tap only some time after it. */
const now = () => new Event('now').timeStamp

function noteTap(tapAt: number): void {
  pace = Math.max(pace, tapAt - lastTapAt)
  lastTapAt = tapAt
}

function controlOf(target: EventTarget | null): Element | null {
  if (!(target instanceof Element)) return null
  const control = target.closest(CONTROLS) ?? target
  return (control instanceof HTMLLabelElement && control.control) || control
}

function sightAt(x: number, y: number): Sight {
  const control = controlOf(document.elementFromPoint(x, y))
  if (!control?.matches(CONTROLS)) return { control, face: '' }
  const words = (control.getAttribute('aria-label') ?? control.textContent).replace(COUNT_OR_CLOCK, '')
  const states = STATES.map((state) => control.getAttribute(state))
  return { control, face: [words, control.matches(':checked'), ...states].join() }
}

function look(at: Place): void {
  const { control, face } = sightAt(at.x, at.y)
  if (control === at.now.control && face === at.now.face) return
  at.now = { control, face }
  at.changedAt = now()
}

function watch(at: Place): void {
  const end = now() + LONGEST_ANSWER_MS
  const looks = setInterval(() => {
    if (place === at && now() > end) place = undefined
    if (place === at) look(at)
    else clearInterval(looks)
  }, LOOK_MS)
}

function remember({ target, clientX, clientY }: MouseEvent): void {
  const { x, y, width, height } = (controlOf(target) ?? document.body).getBoundingClientRect()
  const inwards = (at: number, middle: number) => at + Math.max(-EDGE, Math.min(EDGE, middle - at))
  const spot = { x: inwards(clientX, x + width / 2), y: inwards(clientY, y + height / 2) }
  const tapped = sightAt(spot.x, spot.y)
  const isSame = tapped.control === place?.tapped.control && tapped.face === place.tapped.face
  const before = isSame ? place : undefined
  if (!before) pace = 0
  place = { ...spot, tapped, now: tapped, changedAt: -Infinity, sending: before?.sending }
  watch(place)
}

async function noteClick(): Promise<void> {
  unanswered++
  await afterPaint()
  unanswered--
}

function hasJustCome(target: EventTarget | null, tapAt: number): boolean {
  for (let part = target instanceof Element ? target : null; part; part = part.parentElement)
    if (tapAt < (arrivals.get(part) ?? -Infinity)) return true
  return false
}

/** Whether the tap means what was there before: another control has just come there, or it has just changed. */
function comesSecond({ target, clientX, clientY }: MouseEvent, tapAt: number): boolean {
  if (!place || Math.abs(clientX - place.x) > REACH || Math.abs(clientY - place.y) > REACH) return false
  if (place.sending && tapAt < Math.min(place.sending.end, lastTapAt + place.sending.pause)) return true
  look(place)
  if (tapAt >= place.changedAt + AIM_MS) return false
  const { control } = place.tapped
  return (controlOf(target) === control) === (place.now.control === control)
}

/**
 * A finger that stays where it was means what it has seen there. So the second half of a double tap does nothing to
 * what the first one has brought there, and no control has to see to that. All other taps count, as do clicks without
 * a finger: those of a key, of assistive technology, and those that a label passes on. Where one element comes to mean
 * another thing in the same words, give it a `key`.
 */
export function startMeantTaps(): void {
  let touchedAt = Infinity
  let isRefused = false
  const listen = <Type extends keyof WindowEventMap>(
    type: Type,
    heed: (event: WindowEventMap[Type]) => void,
  ) => window.addEventListener(type, heed, { capture: true })

  function refuse(event: Event): void {
    event.preventDefault()
    event.stopImmediatePropagation()
  }

  listen('pointerdown', ({ target, timeStamp }) => {
    touchedAt = timeStamp
    isRefused = false
    // While a step is sent, its button hears of nothing else. The thumb goes on all the same.
    if (target instanceof Element && target.closest(':disabled')) noteTap(timeStamp)
  })
  // A box has changed by the time of the click. Nor does a refused tap take the focus.
  listen('mousedown', (event) => {
    // On a busy phone, the next finger may have come down before this one is heard.
    const tapAt = Math.min(touchedAt, event.timeStamp)
    isRefused = hasJustCome(event.target, tapAt) || comesSecond(event, tapAt)
    noteTap(tapAt)
    if (isRefused) refuse(event)
    else remember(event)
  })
  listen('click', (event) => {
    // A key may come first.
    const isTap = event.detail > 0
    if (isTap && isRefused) refuse(event)
    else void noteClick()
    if (isTap) isRefused = false
  })
  // The finger has been elsewhere meanwhile: it has scrolled, or typed.
  for (const type of ['pointercancel', 'beforeinput'] as const) listen(type, () => (place = undefined))
}

/**
 * For what sends a form, or takes a step: an impatient thumb goes on meaning that until it pauses, whatever has come
 * there. Any other means what has come.
 */
export function noteSending(request: Promise<unknown>): void {
  const from = place
  if (!from) return
  const sending = { end: Infinity, pause: IMPATIENT_PAUSE_MS }
  from.sending = sending
  request.then(
    () => {
      sending.pause = Math.min(Math.max(SENDING_PAUSE_MS, 2 * pace), IMPATIENT_PAUSE_MS)
      sending.end = now() + LONGEST_SENDING_MS
    },
    () => (sending.end = -Infinity),
  )
}

/** Whether what comes now is not what a tap opens at once: whoever knows that by heart goes on tapping. */
export const comesByItself = (): boolean => !unanswered

/** For what comes by itself, as when a list is read anew. For a moment it takes no tap, wherever the finger was. */
export async function noteArrival(parts: readonly Element[], aimMs = AIM_MS): Promise<void> {
  const note = (end: number) => parts.forEach((part) => arrivals.set(part, end))
  note(Infinity)
  await afterPaint()
  note(now() + aimMs)
}
