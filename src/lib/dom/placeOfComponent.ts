import type { ComponentInternalInstance } from 'vue'

/** The component's element. One with several roots, or none, has only the place that they stand in. */
export function placeOfComponent(component: ComponentInternalInstance | null): Element | null {
  const root: unknown = component?.proxy?.$el
  if (root instanceof Element) return root
  return root instanceof Node ? root.parentElement : null
}
