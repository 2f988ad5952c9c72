/*
 * Keeps a slideshow's position, swipe and zoom. During a gesture `zoom` or `swipe` changes on
 * screen, while `settled` keeps the zoom from which the gesture began. Pan offsets and pinch
 * scales are relative to that start, so each gesture has to end in `settle`, unless it closes the
 * show.
 */
import { ref, shallowRef } from 'vue'
import type { GestureHandlers } from './touchGestures'
import { anchorAt, NO_ZOOM, panBy, zoomAround, type Point, type Stage } from './zoom'

interface Setup {
  count: number
  first: number
  /** Measures the current slide. `origin` is the container's corner in the viewport. */
  measure(): Stage & { origin: Point }
  close(): void
}

const SWIPE_UP_TO_FACTOR = 1.2
const DOUBLE_TAP_FACTOR = 3
const CLOSING_SCALE = 0.7
const COAST_MS = 250

/** The slideshow's place and zoom, and what each gesture does to them. */
export function useViewer(setup: Setup) {
  /** Counts on beyond both ends, so that a slide keeps its identity while the records wrap around. */
  const position = ref(setup.first)
  const swipe = ref(0)
  const zoom = shallowRef(NO_ZOOM)
  const isHeld = ref(false)
  let settled = NO_ZOOM
  let anchor: Point = { x: 0.5, y: 0.5 }

  // Up to this factor a pan still changes slides, so a slight zoom does not block swiping.
  const isZoomed = () => settled.factor > SWIPE_UP_TO_FACTOR

  function settle(target = settled): void {
    zoom.value = settled = target
    swipe.value = 0
    isHeld.value = false
  }

  function move(step: number): void {
    if (setup.count > 1) position.value += step
    settle(NO_ZOOM)
  }

  function anchorOf({ x, y }: Point): Point {
    const stage = setup.measure()
    return anchorAt(stage, settled, { x: x - stage.origin.x, y: y - stage.origin.y })
  }

  const gestures: Required<GestureHandlers> = {
    pan(offset) {
      isHeld.value = true
      if (isZoomed()) zoom.value = panBy(setup.measure(), settled, offset)
      else if (setup.count > 1) swipe.value = offset.x
    },
    panEnd(offset, velocity) {
      const stage = setup.measure()
      // The picture coasts on from where it is: at 1 pixel per millisecond it goes 250 pixels
      // further, or to its edge.
      if (isZoomed()) settle(panBy(stage, zoom.value, { x: velocity.x * COAST_MS, y: velocity.y * COAST_MS }))
      else if (Math.abs(offset.x) > stage.container.width / 3) move(-Math.sign(offset.x))
      else settle()
    },
    // A pan that turns into a pinch is settled here first, because `pinchStart` computes its
    // anchor from `settled`.
    panCancel: () => settle(zoom.value),
    pinchStart(centre) {
      isHeld.value = true
      anchor = anchorOf(centre)
    },
    pinch(scale) {
      zoom.value = zoomAround(setup.measure(), anchor, Math.max(settled.factor * scale, 1))
    },
    pinchEnd(scale) {
      // Only a pinch that began without zoom can close the show.
      if (settled.factor === 1 && scale < CLOSING_SCALE) setup.close()
      else settle(zoom.value)
    },
    doubleTap(point) {
      settle(settled.factor > 1 ? NO_ZOOM : zoomAround(setup.measure(), anchorOf(point), DOUBLE_TAP_FACTOR))
    },
  }

  function toggleZoom(): void {
    settle(settled.factor > 1 ? NO_ZOOM : { ...NO_ZOOM, factor: DOUBLE_TAP_FACTOR })
  }

  // The second remainder handles negative places: with 5 slides, -1 gives 4 and 5 gives 0.
  const indexAt = (place: number) => ((place % setup.count) + setup.count) % setup.count

  return { position, swipe, zoom, isHeld, gestures, indexAt, move, toggleZoom }
}
