/*
 * Turns a stream of pointer events into one gesture at a time. The first finger down begins a tap,
 * which becomes a pan once it moves far enough, and a second finger turns either into a pinch.
 * Lifting any tracked finger ends the gesture and reports it to the handlers. The closures share
 * the map of fingers and the current gesture, so all four listeners must come from the same call.
 */
import type { Point } from './zoom'

export interface GestureHandlers {
  pan(offset: Point): void
  /** The velocity is in pixels per millisecond. */
  panEnd(offset: Point, velocity: Point): void
  panCancel(): void
  pinchStart?(centre: Point): void
  pinch?(scale: number): void
  pinchEnd?(scale: number): void
  doubleTap?(point: Point): void
}

const TAP_SLOP_PX = 8
const DOUBLE_TAP_SLOP_PX = 40
const DOUBLE_TAP_MS = 300
/** A finger that has rested this long before it lifts has no speed left. */
const REST_MS = 100

const minus = (a: Point, b: Point) => ({ x: a.x - b.x, y: a.y - b.y })
const distance = (a: Point, b: Point) => Math.hypot(a.x - b.x, a.y - b.y)
const pointOf = (event: PointerEvent) => ({ x: event.clientX, y: event.clientY })

/** Reads pans, pinches and double taps from pointer events. Bind the result with `v-on`. Points are the viewport's. */
export function touchGestures(handlers: GestureHandlers) {
  const fingers = new Map<number, Point>()
  let gesture: 'tap' | 'pan' | 'pinch' | undefined
  let start: Point = { x: 0, y: 0 }
  let motion = { velocity: start, time: 0 }
  let pinch = { startSpan: 1, scale: 1 }
  let lastTap: { point: Point; time: number } | undefined

  function pointerdown(event: PointerEvent): void {
    // A mouse that was released elsewhere has left its entry behind.
    if (event.isPrimary) fingers.clear()
    fingers.set(event.pointerId, pointOf(event))
    // A map keeps insertion order, also when an entry is updated, so these stay the same two
    // fingers throughout a pinch. A third finger is tracked but changes nothing.
    const [first, second] = fingers.values()
    if (fingers.size === 1) {
      gesture = 'tap'
      start = pointOf(event)
      motion = { velocity: { x: 0, y: 0 }, time: event.timeStamp }
    } else if (first && second && gesture !== 'pinch') {
      // The pan is closed before the pinch starts, so that a handler can settle its state first.
      if (gesture === 'pan') handlers.panCancel()
      gesture = 'pinch'
      // Two fingers on the same spot would otherwise make the scale a division by zero.
      pinch = { startSpan: distance(first, second) || 1, scale: 1 }
      handlers.pinchStart?.({ x: (first.x + second.x) / 2, y: (first.y + second.y) / 2 })
    }
  }

  function pointermove(event: PointerEvent): void {
    const previous = fingers.get(event.pointerId)
    if (!previous) return
    const point = pointOf(event)
    fingers.set(event.pointerId, point)

    const [first, second] = fingers.values()
    if (gesture === 'pinch' && first && second) {
      pinch.scale = distance(first, second) / pinch.startSpan
      handlers.pinch?.(pinch.scale)
    }
    if (gesture === 'tap' && distance(point, start) > TAP_SLOP_PX) {
      gesture = 'pan'
      // Captured, the pointer keeps reporting here even when it leaves the element.
      if (event.currentTarget instanceof Element) event.currentTarget.setPointerCapture(event.pointerId)
    }
    if (gesture !== 'pan') return
    const step = minus(point, previous)
    // Events may share a timestamp, so at least 1 ms is assumed.
    const elapsed = Math.max(event.timeStamp - motion.time, 1)
    motion = { velocity: { x: step.x / elapsed, y: step.y / elapsed }, time: event.timeStamp }
    handlers.pan(minus(point, start))
  }

  function tap(point: Point, time: number): void {
    const isSecond =
      lastTap && time - lastTap.time < DOUBLE_TAP_MS && distance(point, lastTap.point) < DOUBLE_TAP_SLOP_PX
    // Forgetting the pair keeps a third quick tap from counting as another double tap.
    lastTap = isSecond ? undefined : { point, time }
    if (isSecond) handlers.doubleTap?.(point)
  }

  function lift(event: PointerEvent): void {
    const point = fingers.get(event.pointerId)
    if (!point) return
    fingers.delete(event.pointerId)
    const isCancelled = event.type === 'pointercancel'
    const velocity = event.timeStamp - motion.time < REST_MS ? motion.velocity : { x: 0, y: 0 }
    if (gesture === 'pinch') handlers.pinchEnd?.(pinch.scale)
    else if (gesture === 'pan' && isCancelled) handlers.panCancel()
    else if (gesture === 'pan') handlers.panEnd(minus(point, start), velocity)
    else if (gesture === 'tap' && !isCancelled) tap(point, event.timeStamp)
    // A finger left over from a pinch does nothing more by itself, but one more finger beside it
    // starts a new pinch.
    gesture = undefined
  }

  return { pointerdown, pointermove, pointerup: lift, pointercancel: lift }
}
