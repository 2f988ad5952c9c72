import { onScopeDispose, readonly, ref, type Ref } from 'vue'

const LOW = 300

/** Whether hardly any height is left, as above the keyboard of a phone that is held sideways. */
export function useLowView(): Readonly<Ref<boolean>> {
  const isLow = ref(false)
  const measure = () => (isLow.value = innerHeight < LOW)
  measure()
  window.addEventListener('resize', measure)
  onScopeDispose(() => window.removeEventListener('resize', measure))
  return readonly(isLow)
}
