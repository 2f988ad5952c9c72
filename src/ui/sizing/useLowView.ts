import { readonly, ref, type Ref } from 'vue'
import { lazy } from '@/lib/detached'

const LOW = '(max-height: 299px)'

/** Whether hardly any height is left, as above the keyboard of a phone that is held sideways. */
export const useLowView = lazy((): Readonly<Ref<boolean>> => {
  const isLow = ref(false)
  if (typeof matchMedia === 'function') {
    // The window's own height would have the page laid out.
    const query = matchMedia(LOW)
    isLow.value = query.matches
    query.addEventListener('change', () => (isLow.value = query.matches))
  }
  return readonly(isLow)
})
