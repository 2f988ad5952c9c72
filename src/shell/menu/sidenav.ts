import { readonly, ref, watch } from 'vue'
import { afterPaint } from '@/lib/dom/afterPaint'

const shownav = ref(false)
const isBehind = ref(false)

/** Whether the side menu is open; with an argument, opens or closes it first. Reactive. */
export function sidenavOpen(open?: boolean): boolean {
  if (open !== undefined) shownav.value = open
  return shownav.value
}

/**
 * Whether the page lies behind the menu, and takes no input. It does so from the menu's second frame on, as the browser then
 * styles the whole page anew.
 */
export const isBehindMenu = readonly(isBehind)

watch(shownav, async (isOpen) => {
  if (isOpen) await afterPaint()
  isBehind.value = shownav.value
})
