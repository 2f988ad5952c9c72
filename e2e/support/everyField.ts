/*
 * Fills in a form as a user would, and reads back what it then shows. `fillEverything` repeatedly
 * takes the first visible field that is not yet marked, has `kindOf` mark and classify it, and
 * hands it to the helper for that kind. The marks live in the page as `data-seen` and `data-field`
 * attributes, so a second run over the same elements passes over them. `whatItSays` changes
 * nothing, so its lists from before and after a step can be compared.
 */
import type { Locator, Page } from '@playwright/test'
import { button, topDialog } from './locators'
import { expect } from './test'

/**
 * The suffix goes on before the join, so that it binds to each selector and not just to the last.
 * Marked fields thereby drop out of the next query.
 */
const FIELDS = [
  '.fold-section > .head[aria-expanded=false]',
  'input[type=checkbox]',
  'select',
  'input:not([type=checkbox], [type=radio], [type=file], [type=color], [type=range])',
  'textarea',
  '[contenteditable=true]',
  'button[aria-haspopup=dialog]',
]
  .map((selector) => `${selector}:not([data-seen], :disabled)`)
  .join()

/** What hides other fields, makes the form another one, or opens something of the phone's own. */
const LEFT_ALONE = /All members|Turn into|Keep escalation|overwrite|Network|[Tt]emplate|article|picture|file/

type Kind = 'fold' | 'switch' | 'choice' | 'picker' | 'date' | 'time' | 'text' | 'none'

/** Notes the field as seen, and says how it is filled. */
const kindOf = (field: Locator, leftAlone: RegExp): Promise<Kind> =>
  field.evaluate((element, pattern): Kind => {
    // Comes before any return: a field left as 'none' has to be marked too, or the loop in
    // `fillEverything` would meet it forever.
    element.setAttribute('data-seen', '')
    if (element.matches('.head')) return 'fold'
    const labels = element instanceof HTMLElement && 'labels' in element ? element.labels : null
    const label = labels instanceof NodeList ? [...labels].map(({ textContent }) => textContent).join() : ''
    // Only the pattern's source reaches the page, so flags on `leftAlone` would be lost.
    if (new RegExp(pattern).test(label + (element.getAttribute('aria-label') ?? ''))) return 'none'
    // Asked before `aria-haspopup`, since a date button that opens a dialog would otherwise count
    // as a picker.
    if (element.closest('.date-time-picker')) return element.matches('input') ? 'time' : 'date'
    if (element.matches('[aria-haspopup]')) return 'picker'
    if (element.matches('select')) return 'choice'
    return element.matches('[type=checkbox]') ? 'switch' : 'text'
  }, leftAlone.source)

/** Takes the first entry that a picker finds. */
async function pick(page: Page, field: Locator): Promise<void> {
  // What is chosen already would be in the way of a tap.
  await field.press('Enter')
  const sheet = topDialog(page)
  const rows = sheet.locator('.result-row')
  await sheet.getByRole('searchbox').fill('e')
  // `count()` does not wait, so the search has to settle on rows or on its message before anything
  // is counted.
  await expect(rows.or(sheet.getByText('No results')).first()).toBeVisible()
  const [done, entry] = [sheet.getByRole('button', { name: /^Done/ }), rows.first()]
  // Without a "Done" button, the tap on an entry is the whole choice. With one, the sheet stays
  // open until it is tapped.
  const isOne = (await done.count()) === 0
  if (await rows.count()) await entry.tap()
  if (!isOne) await done.tap()
  else if (!(await rows.count())) await page.keyboard.press('Escape')
  await expect(rows).toHaveCount(0)
}

/** Takes the first day of the next month. */
export async function pickDay(page: Page, field: Locator): Promise<void> {
  await field.press('Enter')
  const sheet = topDialog(page)
  await button(sheet, 'Next').tap()
  await sheet.locator('.cell').first().tap()
  await button(sheet, 'Confirm').tap()
  // Looks in the whole page, because `sheet` is resolved anew and would mean another dialog once
  // this one has closed.
  await expect(button(page, 'Confirm')).toHaveCount(0)
}

async function choose(field: Locator): Promise<void> {
  // With options A (selected), B (disabled) and C, this gives 2. With no other option to take it
  // gives -1, and the select stays as it is.
  const other = await field.evaluate((select: HTMLSelectElement) =>
    [...select.options].findIndex(({ disabled, selected }) => !disabled && !selected),
  )
  if (other >= 0) await field.selectOption({ index: other })
}

async function write(field: Locator, text: string): Promise<void> {
  const isEmpty = await field.evaluate(
    (element) => !('value' in element ? element.value : element.textContent),
  )
  const isNumber = await field.evaluate((element) => element.matches('[inputmode=decimal], [type=number]'))
  // Text that is already there is kept. A number field gets a digit, since `fill` throws on words
  // in `type=number`.
  if (isEmpty) await field.fill(isNumber ? '3' : text)
}

/** Opens each fold of the form, and gives each field in it another value than it came with. */
export async function fillEverything(page: Page, form: Locator): Promise<void> {
  const fields = form.locator(FIELDS).filter({ visible: true })
  // Counted anew on each round, as an opened fold can bring further fields into view.
  for (let count = 0; await fields.count(); count++) {
    const name = `field-${count}`
    // `fields.first()` means the next field as soon as this one is marked as seen, so the steps
    // below need a name that stays with the element.
    await fields.first().evaluate((element, mark) => element.setAttribute('data-field', mark), name)
    const one = form.locator(`[data-field="${name}"]`)
    const kind = await kindOf(one, LEFT_ALONE)
    if (kind === 'fold') await one.tap()
    else if (kind === 'switch') await one.setChecked(!(await one.isChecked()))
    else if (kind === 'choice') await choose(one)
    else if (kind === 'picker') await pick(page, one)
    else if (kind === 'date') await pickDay(page, one)
    else if (kind === 'time') await one.fill('10:15')
    else if (kind === 'text') await write(one, 'Entered by hand')
  }
}

/** What stands in the fields of a form: texts, switches, choices, and what has been picked. */
export const whatItSays = (form: Locator): Promise<string[]> =>
  form.evaluate((root) =>
    [
      ...root.querySelectorAll(
        'input, select, textarea, [contenteditable], .chips, .control .value, [aria-pressed]',
      ),
    ]
      .map((element) => {
        if (element instanceof HTMLInputElement && ['checkbox', 'radio'].includes(element.type))
          return `${element.labels?.[0]?.textContent}: ${element.checked}`
        if (element instanceof HTMLSelectElement) return element.selectedOptions[0]?.textContent ?? ''
        // Has to precede the `value` test: a button has a `value` as well, which would hide its
        // pressed state.
        if (element.matches('[aria-pressed]'))
          return `${element.textContent}: ${element.getAttribute('aria-pressed')}`
        return 'value' in element ? String(element.value) : element.textContent
      })
      .map((text) => text.trim()),
  )
