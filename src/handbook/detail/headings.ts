import { parseInert } from '@/ui/markup/inert'

export const HEADINGS = 'h1, h2, h3, h4, h5, h6'

export interface Heading {
  /** Its place among all headings of the text, from 0. */
  index: number
  name: string
  level: number
}

/** A text's table of contents. A heading without words keeps its place, but is not listed. */
export function headingsOf(html: string): Heading[] {
  return [...parseInert(html).querySelectorAll(HEADINGS)].flatMap((element, index) => {
    const name = element.textContent.replace(/[\s\u00a0]+/g, ' ').trim()
    return name ? { index, name, level: Number(element.tagName.slice(1)) } : []
  })
}

/** The place that an address asks for: "#h3" is the third heading. */
export function headingIn(hash: string): number | undefined {
  const number = Number(/^#h([1-9]\d*)$/.exec(hash)?.[1])
  return number ? number - 1 : undefined
}
