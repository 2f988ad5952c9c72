import { parseInert } from './inert'
import { sanitizeHtml, sanitizeToFragment } from './sanitize'

/** The editing commands are frozen but have no successor: nothing else keeps the caret and the undo history. */
const editing: {
  execCommand(command: string, showUi: boolean, value?: string): boolean
  queryCommandState(command: string): boolean
} = document

export type FormatCommand = 'bold' | 'italic' | 'insertUnorderedList'

export function htmlOf(element: Element): string {
  return element.innerHTML
}

export function replaceContent(element: Element, html: string): void {
  element.replaceChildren(sanitizeToFragment(html))
}

const insertSafe = (html: string) => editing.execCommand('insertHTML', false, html)

/** From so many characters on, the detour is worth its further steps. */
const LONG_MARKUP = 5_000

function isOnEmptyLine(): boolean {
  const { anchorNode = null, isCollapsed } = getSelection() ?? {}
  const line = anchorNode instanceof Element && anchorNode.closest('p')
  return isCollapsed === true && line !== false && line?.textContent === ''
}

/**
 * In an empty line the command takes time by the square of what it inserts: seconds for a few pages. Behind a letter it
 * does not, so one holds the place until the text is there.
 */
function insertBehindLetter(html: string): boolean {
  const rest = parseInert(html)
  const nodes = [...rest.childNodes]
  const start = nodes.findIndex((node) => node instanceof HTMLParagraphElement && node.textContent.trim())
  if (start < 0) return false
  const head = rest.ownerDocument.createElement('div')
  head.append(...nodes.slice(0, start))

  insertSafe(`${htmlOf(head)}<p>.</p>`)
  const selection = getSelection()
  const letter = selection?.anchorNode
  insertSafe(htmlOf(rest))
  if (!selection || !letter) return true
  const end = selection.getRangeAt(0).cloneRange()
  selection.setBaseAndExtent(letter, 0, letter, 1)
  editing.execCommand('delete', false)
  selection.removeAllRanges()
  selection.addRange(end)
  return true
}

/** Replaces the selection of the focused editable element, in a way that can be undone. */
export function insertMarkup(html: string): void {
  const safe = sanitizeHtml(html)
  const isDone = safe.length >= LONG_MARKUP && isOnEmptyLine() && insertBehindLetter(safe)
  if (!isDone) insertSafe(safe)
}

export function insertText(text: string): void {
  editing.execCommand('insertText', false, text)
}

export function toggleFormat(command: FormatCommand): void {
  editing.execCommand(command, false)
}

export function hasFormat(command: FormatCommand): boolean {
  return editing.queryCommandState(command)
}

export function formatAsParagraph(): void {
  editing.execCommand('formatBlock', false, 'p')
}
