import { ref } from 'vue'

const shownav = ref(false)

/** Whether the side menu is open; with an argument, opens or closes it first. Reactive. */
export function sidenavOpen(open?: boolean): boolean {
  if (open !== undefined) shownav.value = open
  return shownav.value
}
