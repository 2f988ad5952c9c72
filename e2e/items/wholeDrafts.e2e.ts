/*
 * Fills in every field of seven kinds of new entries, saves each as a draft and opens it again.
 * The visible words of the form are collected before and after, fold by fold, and whatever was
 * there before must be there again.
 */
import type { Locator } from '@playwright/test'
import { fillEverything, whatItSays } from '../support/everyField'
import { button } from '../support/locators'
import { save, titleField } from '../support/taskForm'
import { expect, logIn, test } from '../support/test'

/** What the form says in each of its folds, of which only one is open at a time. */
async function allItSays(form: Locator): Promise<string[]> {
  const heads = form.locator('.fold-section > .head')
  await expect(heads.first()).toBeVisible()
  const said = await whatItSays(form)
  for (const head of await heads.filter({ visible: true }).all()) {
    await expect(head).toBeEnabled()
    // Enter toggles a fold, so one that is already open is left alone.
    if ((await head.getAttribute('aria-expanded')) === 'false') await head.press('Enter')
    await expect(head).toHaveAttribute('aria-expanded', 'true')
    // Opening one fold closes another, so the words are read after each step; the set further down
    // drops the repeats.
    said.push(...(await whatItSays(form)))
  }
  // The buttons of a text's own tools show no words.
  return [...new Set(said)].filter((one) => !one.startsWith(':'))
}

for (const [name, address] of [
  ['task', '/tasks/create/1'],
  ['walk', '/walk/create/1?type=WALK'],
  ['appointment', '/calendar/createApp/1'],
  ['news post', '/news/create/1'],
  ['idea', '/ideas/create/1'],
  ['handover', '/handovers/create/1'],
  ['article', '/handbooks/create/1'],
] as const)
  test(`the draft of a new ${name} brings back whatever was entered`, async ({ page }) => {
    await page.clock.install()
    await logIn(page, 'manager', address)
    const form = page.locator('.form-screen')
    await titleField(page).fill('Half done')
    await fillEverything(page, form)
    const entered = await allItSays(form)
    await page.clock.fastForward(40_000)
    await button(page, 'Back').click()
    await save(page, 'Save draft')

    await page.goto('/#!/drafts')
    await page.getByText('Half done').click()
    await expect(titleField(page)).toHaveValue('Half done')
    // The reopened form may say more than before, but nothing may be missing.
    expect(await allItSays(form)).toEqual(expect.arrayContaining(entered))
  })
