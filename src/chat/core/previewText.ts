import { isEmoticonUrl } from '@/ui/markup/emoticons'
import { parseInert } from '@/ui/markup/inert'

/** A message's text on one line. Drawn emoticons become the signs that they stand for. */
export function previewText(html: string): string {
  const body = parseInert(html)
  for (const image of body.querySelectorAll('img')) {
    image.replaceWith(isEmoticonUrl(image.getAttribute('src')) ? image.alt : '')
  }
  for (const block of body.querySelectorAll('p, div, li, br, tr')) block.after(' ')
  return body.textContent.replace(/\s+/g, ' ').trim()
}
