import { computed, onScopeDispose, onWatcherCleanup, ref, watch } from 'vue'

const TURN_MS = 10_000

/** Which of `count` slides shows. They turn by themselves until the member has turned one, and not in a hidden page. */
export function useCarousel(count: () => number) {
  const steps = ref(0)
  const isByHand = ref(false)

  const isHidden = ref(document.hidden)
  const listening = new AbortController()
  const look = () => (isHidden.value = document.hidden)
  document.addEventListener('visibilitychange', look, { signal: listening.signal })
  onScopeDispose(() => listening.abort())

  watch(
    () => count() > 1 && !isByHand.value && !isHidden.value,
    (turnsItself) => {
      if (!turnsItself) return
      const timer = setInterval(() => steps.value++, TURN_MS)
      onWatcherCleanup(() => clearInterval(timer))
    },
    { immediate: true },
  )

  return {
    index: computed(() => (count() ? ((steps.value % count()) + count()) % count() : 0)),
    turn: (by: 1 | -1): void => {
      isByHand.value = true
      steps.value += by
    },
  }
}
