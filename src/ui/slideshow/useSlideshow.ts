/*
 * Counts turns in either direction without limit and derives the position from that count; a chain
 * of timeouts adds turns until a manual step or the end of the scope clears it.
 */
import { computed, onScopeDispose, ref } from 'vue'

const FIRST_TURN_MS = 5000
const LATER_TURN_MS = 10_000

/** Turns by itself until the member takes over. */
export function useSlideshow(count: () => number) {
  const turns = ref(0)
  // `%` keeps the sign: for -1 of 3 it gives -1, and adding 3 makes that 2.
  const position = computed(() => ((turns.value % count()) + count()) % count())

  function turn() {
    turns.value++
    timer = setTimeout(turn, LATER_TURN_MS)
  }
  let timer = setTimeout(turn, FIRST_TURN_MS)
  onScopeDispose(() => clearTimeout(timer))

  function step(by: number) {
    // Only `turn` sets a further timeout, so clearing the pending one ends the chain for good.
    clearTimeout(timer)
    turns.value += by
  }

  return { position, next: () => step(1), prev: () => step(-1) }
}
