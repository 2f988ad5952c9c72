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

/** Replaces the selection of the focused editable element, as one step that can be undone. */
export function insertMarkup(html: string): void {
  editing.execCommand('insertHTML', false, sanitizeHtml(html))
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
