import { onScopeDispose, ref, type Ref } from 'vue'

/** False until the calling component's first frame is on the screen. */
export function useHasPainted(): Readonly<Ref<boolean>> {
  const hasPainted = ref(false)
  // A frame's callbacks run just before it is painted, and a timer set there just after.
  const frame = requestAnimationFrame(() => setTimeout(() => (hasPainted.value = true)))
  onScopeDispose(() => cancelAnimationFrame(frame))
  return hasPainted
}
