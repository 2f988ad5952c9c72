import { computed, ref } from 'vue'
import { afterPaint } from '@/lib/dom/afterPaint'

/** Drawing hundreds at once takes a phone seconds. */
const AT_ONCE = 30

/** From where on conversations are drawn: the latest at once, and those before them frame by frame, up to the `first`. */
export function useDrawnFrom(first: () => number, count: () => number) {
  const drawnCount = ref(AT_ONCE)
  const drawnFrom = computed(() => Math.max(first(), count() - drawnCount.value))

  async function drawOn(): Promise<void> {
    while (drawnFrom.value > first()) {
      await afterPaint()
      drawnCount.value += AT_ONCE
    }
    drawnCount.value = Infinity
  }
  void drawOn()

  return drawnFrom
}
