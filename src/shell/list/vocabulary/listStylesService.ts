import { ref } from 'vue'
import { rootBus } from '@/lib/rootBus'

const listStyles = ['split', 'normal', 'compact'] as const

/** In the split style an entry opens inside the list, which stays loaded behind it. */
export type ListStyle = (typeof listStyles)[number]

declare module '@/lib/rootBus' {
  interface AppEvents {
    listStyleChange: [style: ListStyle]
  }
}

export function parseListStyle(value: unknown): ListStyle | undefined {
  return listStyles.find((style) => style === value)
}

const current = ref<ListStyle>('split')

/** The style of the list that was shown last. */
export const listStylesService = {
  getCurrentListStyle: (): ListStyle => current.value,

  setListStyle(style: ListStyle): void {
    current.value = style
    rootBus.emit('listStyleChange', style)
  },
}
