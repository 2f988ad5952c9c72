import { onMounted, type Ref } from 'vue'
import { secondTap } from './secondTap'

/**
 * For controls that act at once, and that come under the finger as their screen opens: the second half of the double tap
 * that has opened it does nothing to those that are `steady`, or ask `secondTap`.
 */
export function useSteadyStart(place: Readonly<Ref<HTMLElement | null>>): void {
  onMounted(() => {
    if (place.value && secondTap.wasAt(place.value)) void secondTap.keepOut()
  })
}
