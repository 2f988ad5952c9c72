/** Parses markup in a document where nothing runs and nothing loads. The nodes are for reading, not for showing. */
export function parseInert(html: string): HTMLElement {
  const { body } = document.implementation.createHTMLDocument()
  body.innerHTML = html
  return body
}

/** The text of some markup, with its entities decoded. */
export function htmlToText(html: string): string {
  const body = parseInert(html)
  for (const hidden of body.querySelectorAll('script, style')) hidden.remove()
  return body.textContent
}

/** Rewrites markup through its nodes. The result is as untrusted as the input. */
export function editHtml(html: string, edit: (body: HTMLElement) => void): string {
  const body = parseInert(html)
  edit(body)
  return body.innerHTML
}
