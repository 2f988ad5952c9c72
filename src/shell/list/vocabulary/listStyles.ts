const listStyles = ['split', 'normal', 'compact'] as const

/** In the split style an entry opens inside the list, which stays loaded behind it. */
export type ListStyle = (typeof listStyles)[number]

export function parseListStyle(value: unknown): ListStyle | undefined {
  return listStyles.find((style) => style === value)
}
