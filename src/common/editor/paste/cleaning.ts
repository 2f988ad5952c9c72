import { createElement, editHtml } from '@/ui/markup/inert'

const OFFICE_ROOT = '<html xmlns:o="urn:schemas-microsoft-com:office:office"'

/** What the page that was copied from gave every text, and what would tear one out of its place. */
const UNWANTED_DECLARATIONS = [
  'background-color: rgb(255, 255, 255);',
  'font-size: 13px;',
  'font-size: 12.8px;',
  'padding-top: 0px;',
  'background-color: rgb(246, 247, 248);',
  'color: rgb(51, 51, 51);',
  'color: rgb(34, 34, 34);',
  'position: absolute;',
]

function appendStyle(element: Element, declarations: string): void {
  element.setAttribute('style', (element.getAttribute('style') ?? '') + declarations)
}

/** A block from the middle of a table comes without the table, and parsing would dissolve it. */
const withTableTag = (html: string) => (/^\s*<(tr|colgroup)/.test(html) ? `<table>${html}` : html)

/** Office programs style by class. The classes' rules cannot come along, so they move into the elements. */
export function processMsoPaste(html: string): string {
  const rules = /<style[^>]*>(.*?)<\/style>/is.exec(html)?.[1]
  const content = /<body[^>]*>(.*?)<\/body>/is.exec(html)?.[1]
  if (!html.includes(OFFICE_ROOT) || rules === undefined || content === undefined) return html

  const styles = new Map(
    [...rules.matchAll(/\.([a-z\d]+)\s*\{([^}]*)\}/g)].map(([, name, style]) => [name, style]),
  )
  return editHtml(withTableTag(content), (body) => {
    for (const element of body.querySelectorAll('[class]')) {
      const declarations = [...element.classList].map((name) => styles.get(name) ?? '').join('')
      if (!declarations) continue
      const isOpenEnded = /[^;\s]\s*$/.test(element.getAttribute('style') ?? '')
      appendStyle(element, (isOpenEnded ? ';' : '') + declarations)
    }
  })
}

function fontToSpan(font: Element): void {
  const attributes = Object.fromEntries(['class', 'style'].map((name) => [name, font.getAttribute(name)]))
  const span = createElement(font, 'span', attributes, ...font.childNodes)
  const color = font.getAttribute('color')
  if (color) appendStyle(span, `;color:${color};`)
  font.replaceWith(span)
}

/** Whole declarations only: "color: …" must not be cut out of "border-color: …". */
function cleanStyle(style: string): string {
  return style
    .split(/(?<=;)/)
    .filter((declaration) => !UNWANTED_DECLARATIONS.includes(declaration.trim()))
    .join('')
    .trim()
}

/** Makes pasted markup look like the editor's own. It does not make it safe. */
export function processPaste(html: string): string {
  const simplified = withTableTag(html)
    .replaceAll('font-size:.9em;', '')
    .replace(/<\/?t(head|body)\b[^>]*>/g, '')
    .replace(/<(\/?)div\b/g, '<$1p')

  return editHtml(simplified, (body) => {
    for (const table of body.querySelectorAll('table')) {
      if (!table.classList.contains('frames')) table.className = `frames ${table.className}`.trim()
    }
    body.querySelector('a[href]:empty')?.append('Link')
    body.querySelectorAll<HTMLElement>('font').forEach(fontToSpan)
    for (const element of body.querySelectorAll('[style]')) {
      element.setAttribute('style', cleanStyle(element.getAttribute('style') ?? ''))
    }
  })
}
