import type { Page } from '@playwright/test'

/** Runs in the page, so it can use nothing from around it. */
function findLayoutFlaws(): string[] {
  const root = [...document.querySelectorAll('dialog[open]')].at(-1) ?? document.body
  const flaws =
    document.documentElement.scrollWidth > window.screen.width ? ['the page scrolls sideways'] : []

  for (const element of root.querySelectorAll<HTMLElement>('*')) {
    const { clientWidth, scrollWidth, clientHeight } = element
    const isTooWide = clientWidth > 1 && scrollWidth > clientWidth + 1
    if (!isTooWide || !element.checkVisibility({ visibilityProperty: true })) continue
    // Fields follow their caret, and the header's progress line waits out of sight.
    if (element.matches('input, textarea, select, .navbar')) continue

    const { overflowX, textOverflow } = getComputedStyle(element)
    const what = `.${element.classList[0] ?? element.localName} "${element.innerText.slice(0, 40)}"`
    // One line of chips or tabs is meant to be swiped, and so is a wide table.
    const isStrip = clientHeight < 120 || element.firstElementChild?.matches('table')
    if (overflowX === 'auto' && !isStrip) flaws.push(`${what} scrolls sideways`)
    if (!['hidden', 'clip'].includes(overflowX) || !element.innerText.trim()) continue
    // What members wrote may end in an ellipsis; the label of a button or chip may not.
    if (textOverflow !== 'ellipsis' || element.closest('.app-button, .app-chip'))
      flaws.push(`${what} is cut off`)
  }
  return flaws
}

/** Leftovers of the code: missing values, unfilled placeholders, markup, constants and keys. */
const CODE_WORD =
  /\b(undefined|null|NaN|Invalid Date)\b|\[object |\{\w+\}|%\w+%|&\w+;|<\/?[a-z]+>|\b[A-Za-z]+_[A-Za-z_]+\b|\b(?!smartTag)[a-z]{2,}[A-Z]\w+|\b\d{10,}\b/g

/** What is wrong with the screen, or with the topmost dialog, at the present width. */
export async function flawsOf(page: Page): Promise<string[]> {
  const text = await page.locator('body').innerText()
  const codeWords = [...new Set(text.match(CODE_WORD))].map((word) => `shows "${word}"`)
  return [...(await page.evaluate(findLayoutFlaws)), ...codeWords]
}
