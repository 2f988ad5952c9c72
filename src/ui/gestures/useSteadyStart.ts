import { onBeforeUnmount, onMounted, type Ref } from 'vue'
import { secondTap } from './secondTap'

/**
 * For controls that act at once, and that come under the finger as their screen or sheet opens: the second half of the double tap
 * that has opened it does nothing to those that ask `secondTap`, nor that which closes it to what lies below.
 */
export function useSteadyStart(place: Readonly<Ref<HTMLElement | null>>): void {
  function look(): void {
    if (place.value && secondTap.wasAt(place.value)) void secondTap.keepOut()
  }
  onMounted(look)
  onBeforeUnmount(look)
}
