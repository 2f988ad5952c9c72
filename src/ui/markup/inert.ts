let inertDocument: Document | undefined

/** Through ranges, since a field named "childNodes" or "remove" takes the place of the form's own property. */
function unwrapForms(root: HTMLElement): void {
  const range = document.createRange()
  for (const form of root.querySelectorAll('form')) {
    range.selectNodeContents(form)
    const content = range.extractContents()
    range.selectNode(form)
    range.deleteContents()
    range.insertNode(content)
  }
}

/**
 * Parses markup in a document where nothing runs and nothing loads. The nodes are for reading, not for showing.
 * Forms leave only their content, and the nodes stay outside of the document's tree: named elements could otherwise
 * replace what the form or the document offers to the code that reads them.
 */
export function parseInert(html: string): HTMLElement {
  // One document for all: to make one takes a slow phone several milliseconds, at every key in an editor.
  inertDocument ??= document.implementation.createHTMLDocument()
  const body = inertDocument.createElement('body')
  body.innerHTML = html
  unwrapForms(body)
  return body
}

/** The text of some markup, with its entities decoded. */
export function htmlToText(html: string): string {
  const body = parseInert(html)
  for (const hidden of body.querySelectorAll('script, style')) hidden.remove()
  return body.textContent
}

/** The text of some markup for a row: on one line, with a blank between its blocks. */
export const textOnOneLine = (html: string): string =>
  htmlToText(html.replace(/<\/(p|div|li|h\d|t[dh])>|<br/gi, ' $&'))
    .replace(/\s+/g, ' ')
    .trim()

/**
 * What a reader takes from some markup: its words and pictures. The server may lay out the same in another way, or sign its files
 * anew, at each read.
 */
export const contentOf = (html: string): string =>
  textOnOneLine(html.replace(/<img\b[^>]*?\bsrc="([^"?]*)[^>]*>/gi, ' $1 '))

/** Whether `html` says what a list tells of it: all, only its beginning, or nothing. */
export const isListedAs = (html: string, listed: string): boolean =>
  textOnOneLine(html).startsWith(textOnOneLine(listed))

/** Rewrites markup through its nodes. The result is as untrusted as the input. */
export function editHtml(html: string, edit: (body: HTMLElement) => void): string {
  const body = parseInert(html)
  edit(body)
  return body.innerHTML
}

/** Text as markup that shows exactly that text, also between the double quotes of an attribute. */
export function textToHtml(text: string): string {
  return text
    .replaceAll('&', '&amp;')
    .replaceAll('<', '&lt;')
    .replaceAll('>', '&gt;')
    .replaceAll('"', '&quot;')
}

/** A new element in the document of `beside`, so that one made for an inert document loads nothing either. */
export function createElement(
  beside: Node,
  tag: string,
  attributes: Record<string, string | null | undefined> = {},
  ...children: (Node | string)[]
): HTMLElement {
  const element = (beside.ownerDocument ?? document).createElement(tag)
  for (const [name, value] of Object.entries(attributes)) {
    if (value != null) element.setAttribute(name, value)
  }
  element.append(...children)
  return element
}

/** Replaces each match in the running text under `root`, outside of the elements that `except` selects. */
export function replaceInText(
  root: HTMLElement,
  pattern: RegExp,
  replace: (match: string) => Node | undefined,
  except = 'script, style',
): void {
  const walker = root.ownerDocument.createTreeWalker(root, NodeFilter.SHOW_TEXT)
  const texts: Text[] = []
  while (walker.nextNode()) {
    const node = walker.currentNode
    if (node instanceof Text && !node.parentElement?.closest(except)) texts.push(node)
  }

  for (const text of texts) {
    // From the end, so that the earlier positions stay true.
    for (const { 0: match, index } of [...text.data.matchAll(pattern)].reverse()) {
      const replacement = replace(match)
      if (!replacement) continue
      const matched = text.splitText(index)
      if (matched.length > match.length) matched.splitText(match.length)
      matched.replaceWith(replacement)
    }
  }
}
