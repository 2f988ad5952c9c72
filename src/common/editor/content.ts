import { editHtml, htmlToText, parseInert, textToHtml } from '@/ui/markup/inert'
import { imageOptimizer, imageOptimizerUndo } from '../richText/filters/images'
import { signAttachments, withoutSessionHash, type TextAttachment } from '../richText/filters/signing'

export function linesToHtml(text: string): string {
  return textToHtml(text).replace(/\r\n?|\n/g, '<br>')
}

export function htmlToLines(html: string): string {
  const linesEnded = html.replace(/(<br\s*\/?>)?<\/(p|div)>|<br\s*\/?>/g, '\n')
  return htmlToText(linesEnded.replace(/([^\n])<(p|div)\b/g, '$1\n<$2'))
}

/** A stored text as the editor shows it: with pictures that load in this session. */
export function toEditable(html: string, attachments: readonly TextAttachment[]): string {
  return imageOptimizer(editHtml(html, (body) => signAttachments(body, attachments, 'editing')))
}

/** Whether nothing is there but the empty line that holds the caret. */
function isBlank(html: string): boolean {
  if (html.length > 200) return false
  const body = parseInert(html)
  return (
    !body.textContent &&
    !body.querySelector('img, table, hr, li, video') &&
    body.querySelectorAll('br').length < 2
  )
}

/** The editor's content in the form that is stored, without the line that it keeps below a table. */
export function toStored(html: string): string {
  const text = html.replace('<p></p>', '').replace(/(?<=<\/table>)<p><br><\/p>$/, '')
  return isBlank(html) ? '' : withoutSessionHash(imageOptimizerUndo(text))
}

const CONTENT = 'img, video, table, hr, li'
const hasContent = (node: Node) =>
  Boolean(node.textContent?.trim()) ||
  (node instanceof Element && (node.matches(CONTENT) || node.querySelector(CONTENT) !== null))

function cutBlankEnd(place: Node): void {
  let last = place.lastChild
  while (last && !hasContent(last)) {
    last.remove()
    last = place.lastChild
  }
  if (last) cutBlankEnd(last)
}

/** A message without the blank lines after its last word. */
export const withoutBlankEnd = (html: string): string => editHtml(html, cutBlankEnd)

/** Whether there is more than empty paragraphs and line breaks. */
export function hasText(html: string): boolean {
  return html.replace(/<\/?(p|br)\b[^>]*>|&nbsp;/gi, '').trim() !== ''
}
