/*
 * Pans move a slider by at most one slide. The shift follows the finger in `deltaX` until the pan
 * ends or is cancelled, and both reset it.
 */
import { computed, ref } from 'vue'
import { toNumber } from '@/lib/wire'
import type { AttachmentRecord } from '../attachmentRecord'
import type { GestureHandlers } from '../viewer/touchGestures'

const PAN_THRESHOLD_PX = 30

/** The height of the tallest record once each is scaled down to the width. */
export function tallestAt(records: readonly AttachmentRecord[], width: number): number {
  // A height that comes out as 0 or NaN counts as a square. At width 500, a 1000 by 2000 picture
  // gives 1000.
  const heights = records.map(
    ({ meta }) => toNumber(meta?.height) * Math.min(width / toNumber(meta?.width), 1),
  )
  return Math.max(0, ...heights.map((height) => height || width))
}

export function useSlider(count: () => number, width: () => number) {
  const wanted = ref(0)
  // Clamping on read keeps the index valid when the count shrinks, and gives 0 for an empty list.
  const activeIndex = computed({
    get: () => Math.max(Math.min(wanted.value, count() - 1), 0),
    set: (index) => (wanted.value = index),
  })
  const deltaX = ref(0)
  const panning = ref(false)

  function release(): void {
    panning.value = false
    deltaX.value = 0
  }

  const gestures: GestureHandlers = {
    pan({ x, y }) {
      panning.value ||= Math.abs(x) > PAN_THRESHOLD_PX && Math.abs(x) > Math.abs(y)
      if (panning.value) deltaX.value = x
    },
    panEnd() {
      // At width 400, a pan of -120 moves on one slide.
      if (Math.abs(deltaX.value) > width() / 4) activeIndex.value -= Math.sign(deltaX.value)
      release()
    },
    panCancel: release,
  }

  return { activeIndex, deltaX, panning, gestures }
}
