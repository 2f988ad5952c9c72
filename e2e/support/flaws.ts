import type { Page } from '@playwright/test'

/** Runs in the page, so it can use nothing from around it. */
function findLayoutFlaws(): string[] {
  const root = [...document.querySelectorAll('dialog[open]')].at(-1) ?? document.body
  const flaws =
    document.documentElement.scrollWidth > window.screen.width ? ['the page scrolls sideways'] : []

  for (const element of root.querySelectorAll<HTMLElement>('*')) {
    const { clientWidth, scrollWidth, clientHeight, scrollHeight } = element
    const isTooWide = clientWidth > 1 && scrollWidth > clientWidth + 1
    // The tail of a letter may stand out of a tight line; half a line may not.
    const isTooHigh = clientHeight > 1 && scrollHeight > clientHeight + 8
    if (!(isTooWide || isTooHigh) || !element.checkVisibility({ visibilityProperty: true })) continue
    // Fields follow their caret, folded text has its "Show more", and the header's progress line waits out of sight. Above a
    // scrolled detail, the name of its screen gives way to its state.
    if (element.matches('input, textarea, select, .folded, .navbar, .passed > .line')) continue

    const { overflowX, overflowY, textOverflow, webkitLineClamp, fontSize, scrollSnapType } =
      getComputedStyle(element)
    const isLabel = element.closest('.app-button, .app-chip, .bar-button, .status-label, h1, [role="tab"]')
    const what = `.${element.classList[0] ?? element.localName} "${element.innerText.slice(0, 40)}"`
    // One line of chips or tabs is meant to be swiped, and so are a wide table and photos that show one at a time.
    const isStrip =
      clientHeight < 120 ||
      element.matches('table') ||
      element.firstElementChild?.matches('table') ||
      scrollSnapType !== 'none'
    if (isTooWide && overflowX === 'auto' && !isStrip) flaws.push(`${what} scrolls sideways`)
    if (!element.innerText.trim()) continue

    // What members wrote may end in an ellipsis, though not after a few letters; a label may not.
    const isCutRight = isTooWide && ['hidden', 'clip'].includes(overflowX)
    const isSliver = clientWidth < 4 * parseFloat(fontSize)
    if (isCutRight && (textOverflow !== 'ellipsis' || isLabel || isSliver)) flaws.push(`${what} is cut off`)
    const isCutBelow = isTooHigh && ['hidden', 'clip'].includes(overflowY)
    if (isCutBelow && (webkitLineClamp === 'none' || isLabel)) flaws.push(`${what} is cut off below`)
  }
  return flaws
}

/** The words that a label breaks in the middle. Runs in the page too. */
function findBrokenWords(): string[] {
  const root = [...document.querySelectorAll('dialog[open]')].at(-1) ?? document.body
  const labels = root.querySelectorAll<HTMLElement>(
    'button, label, summary, legend, th, dt, h1, [role="tab"]',
  )
  const lines = new Range()
  const broken = new Set<string>()

  for (const label of labels) {
    if (!label.checkVisibility({ visibilityProperty: true })) continue
    const texts = document.createTreeWalker(label, NodeFilter.SHOW_TEXT)
    while (texts.nextNode()) {
      const { currentNode: node } = texts
      // A hyphen keeps a word readable.
      if (!node.parentElement || getComputedStyle(node.parentElement).hyphens === 'auto') continue
      for (const { 0: word, index } of (node.nodeValue ?? '').matchAll(/[^\s\u200B/–-]+/g)) {
        lines.setStart(node, index)
        lines.setEnd(node, index + word.length)
        const tops = new Set([...lines.getClientRects()].map(({ top }) => Math.round(top)))
        if (tops.size > 1) broken.add(`breaks "${word}"`)
      }
    }
  }
  return [...broken]
}

/** Leftovers of the code: missing values, unfilled placeholders, markup, constants and keys. */
const CODE_WORD =
  /\b(undefined|null|NaN|Invalid Date)\b|\[object |\{\w+\}|%\w+%|&\w+;|<\/?[a-z]+>|\b[A-Za-z]+_[A-Za-z_]+\b|\b(?!smartTag)[a-z]{2,}[A-Z]\w+|\b\d{10,}\b/g

/** What is wrong with the screen, or with the topmost dialog, at the present width. */
export async function flawsOf(page: Page): Promise<string[]> {
  const text = await page.locator('body').innerText()
  const codeWords = [...new Set(text.match(CODE_WORD))].map((word) => `shows "${word}"`)
  return [...(await page.evaluate(findLayoutFlaws)), ...(await page.evaluate(findBrokenWords)), ...codeWords]
}

const TEXT_FIELDS =
  'textarea, [contenteditable="true"], input:not([type=checkbox], [type=radio], [type=file], [type=range])'

/** The fields that are out of sight while the caret is in them. Runs in the page too. */
async function findHiddenFields(selector: string): Promise<string[]> {
  const root = [...document.querySelectorAll('dialog[open]')].at(-1) ?? document.body
  /** Of a tall one, the first line. */
  function isInSight(field: HTMLElement): boolean {
    const { left, top, width, height } = field.getBoundingClientRect()
    const heights = [4, Math.min(height, 32) - 4]
    return heights.every((y) =>
      field.parentElement?.contains(document.elementFromPoint(left + width / 2, top + y)),
    )
  }

  const nextFrame = () => new Promise(requestAnimationFrame)
  // The page takes two frames to follow a new height: without them, it would be scrolled in a layout that nobody sees.
  await nextFrame()
  await nextFrame()

  const hidden: string[] = []
  for (const field of root.querySelectorAll<HTMLElement>(selector)) {
    if (!field.checkVisibility({ visibilityProperty: true }) || field.matches(':disabled, [inert] *'))
      continue
    field.focus()
    // As the phone does once the keyboard is up.
    field.scrollIntoView({ block: 'nearest' })
    // By then the bars have made room.
    await nextFrame()
    const label = field.ariaLabel ?? field.closest('label, .form-field')?.textContent ?? field.className
    if (!isInSight(field)) hidden.push(`types out of sight in "${label.trim()}"`)
    field.blur()
  }
  return hidden
}

/** What cannot be seen of the screen's fields, or of the topmost dialog's, while they are typed in at the present height. */
export const hiddenFieldsOf = (page: Page): Promise<string[]> => page.evaluate(findHiddenFields, TEXT_FIELDS)
