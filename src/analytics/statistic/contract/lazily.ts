import { defineAsyncComponent, type Component } from 'vue'
import FigurePlace from './FigurePlace.vue'

/** A component that is loaded when it is first shown, and whose place is kept meanwhile. */
export const lazily = (loader: () => Promise<{ default: Component }>): Component =>
  defineAsyncComponent({ loader, loadingComponent: FigurePlace, delay: 0 })
