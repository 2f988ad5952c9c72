import { shallowRef } from 'vue'

/** The element of the topmost dialog. All outside it is inert, so what must stay usable (toasts) moves in. */
export const topLayer = shallowRef<HTMLElement>()
