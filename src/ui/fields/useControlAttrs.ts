import { useAttrs } from 'vue'

/** Splits a field's attributes: `class` places the whole field, all else belongs to the control inside it. */
export function useControlAttrs() {
  const attrs = useAttrs()
  return {
    rootAttrs: () => ({ class: attrs.class }),
    controlAttrs: () => ({ ...attrs, class: undefined }),
  }
}
