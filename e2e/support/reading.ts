import type { Page } from '@playwright/test'

/** Runs in the page, so it can use nothing from around it. */
function readScreen(): string[] {
  const lines: string[] = []
  for (const element of document.querySelectorAll<HTMLElement>('#container *, .page-title *')) {
    if (!element.checkVisibility({ visibilityProperty: true })) continue
    const { value } = element as HTMLInputElement
    const own = [...element.childNodes].map((node) =>
      node.nodeType === Node.TEXT_NODE ? node.nodeValue : '',
    )
    const text = (typeof value === 'string' ? value : own.join(' ')).replace(/\s+/g, ' ').trim()
    // The colours that stand for something come from data, and so with the element.
    const { color, backgroundColor } = getComputedStyle(element)
    const tint = /color|background|--/.test(element.getAttribute('style') ?? '')
      ? [color, backgroundColor]
      : []
    if (text || tint.length) lines.push([text, ...tint].join(' | '))
  }
  return lines
}

/** These change by being read, and with the time. */
const PASSING = /^New$|^Unread messages$|\bago$/

/** What a member reads on the screen: its texts and figures, what fields hold, and the colours that stand for a state. */
export async function readingOf(page: Page): Promise<string[]> {
  return (await page.evaluate(readScreen)).filter((line) => !PASSING.test(line))
}
