/*
 * Walks the app's screens at phone sizes and gathers layout flaws, fields that the keyboard would
 * cover, and serious accessibility violations. A test belongs to one login group: it logs in once,
 * opens the group's screens one after another and hands them, with their dialogs, to inspect,
 * which resizes the page and reports through soft expectations. A second set of tests enlarges or
 * lengthens the texts first and then looks for layout flaws only. The viewport outlives a check,
 * so the size that was set last is also the one in which the next screen opens.
 */
import AxeBuilder from '@axe-core/playwright'
import type { Page } from '@playwright/test'
import { recordAnswers } from './support/answers'
import { dialogsOf, openDialog } from './support/dialogs'
import { flawsOf, hiddenFieldsOf } from './support/flaws'
import { doubleTextSize, inAnyLength, lengthenTexts } from './support/largeTexts'
import { byLogin, goTo, item, logInAnew, logInFor, openScreen, screens } from './support/screens'
import { expect, logIn, test, WCAG_AA } from './support/test'

/**
 * The order matters: the last size stays in force for the axe run in inspect and for whatever the
 * test opens next.
 */
const PHONES = [
  { width: 320, height: 640 },
  { width: 390, height: 844 },
]

/** What the keyboard leaves of a phone, of a small one, and of one that is held sideways. */
const ABOVE_KEYBOARD = [
  { width: 390, height: 500 },
  { width: 320, height: 290 },
  { width: 640, height: 160 },
]

async function seriousViolations(page: Page): Promise<string[]> {
  // A button that happens to be scrolled half under a sticky bar would count as too small to tap.
  await page.evaluate(() => {
    // The inline style is not taken back afterwards, which is why inspect measures the layout
    // first and calls this last.
    const sticky = [...document.querySelectorAll<HTMLElement>('body *')].filter(
      (element) => getComputedStyle(element).position === 'sticky',
    )
    for (const element of sticky) element.style.position = 'static'
  })
  // Left to itself, axe would be loaded anew for each run, and open a second page to gather frames that the app has not.
  const axeSource = (await page.evaluate(() => 'axe' in window)) ? '/* loaded */' : undefined
  // With axeSource undefined the builder injects the axe it brings along. The string that is only
  // a comment injects nothing, and the axe already in the page does the work.
  const axe = new AxeBuilder({ page, axeSource })
    .setLegacyMode()
    .options({ resultTypes: ['violations'] })
    .withTags(WCAG_AA)
  const { violations } = await axe.analyze()
  // Gives one string for each offending element, not for each rule, so a rule broken by two
  // buttons shows up twice, with the markup to search for. Minor and moderate findings are
  // dropped.
  return violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html}`))
}

/** Soft, so that one run names everything that is wrong. */
async function expectNoFlaws(page: Page, name: string): Promise<void> {
  // Not soft, unlike the poll below: as long as placeholders are visible, the measurements would
  // be theirs and not those of the content.
  await expect(page.locator('.skeleton-list').filter({ visible: true }), name).toHaveCount(0)
  // A chart takes a frame or two to follow a new width.
  await expect
    .configure({ soft: true })
    .poll(() => flawsOf(page), name)
    .toEqual([])
}

async function inspect(page: Page, name: string): Promise<void> {
  // Only covered fields matter at these heights. The general layout is judged at the full phone
  // sizes below.
  for (const size of ABOVE_KEYBOARD) {
    await page.setViewportSize(size)
    expect.soft(await hiddenFieldsOf(page), `${name} at ${size.width} px, above the keyboard`).toEqual([])
  }
  for (const size of PHONES) {
    await page.setViewportSize(size)
    await expectNoFlaws(page, `${name} at ${size.width} px`)
  }
  expect.soft(await seriousViolations(page), name).toEqual([])
}

for (const [who, group] of byLogin()) {
  test(`what the ${who} sees fits the phone, reads as plain words and is accessible`, async ({
    page,
    server,
  }) => {
    // One test walks the whole group, so its time grows with it: ten screens get 60 + 80 = 140
    // seconds.
    test.setTimeout(60_000 + group.length * 8_000)
    await logInFor(page, group[0])

    for (const screen of group) {
      await openScreen(page, server.demo, screen)
      await inspect(page, screen.name)

      // The table is keyed by the screen's name, and a screen without an entry has no dialogs to
      // open. An entry is the list of taps that lead to the dialog, and these also make up its
      // name in the report.
      for (const taps of dialogsOf[screen.name] ?? []) {
        await openDialog(page, taps)
        await inspect(page, [screen.name, ...taps].join(' > '))
        await page.keyboard.press('Escape')
        // The next dialog is opened from the bare screen, so this one has to be gone first.
        await expect(page.getByRole('dialog')).toHaveCount(0)
      }
    }
  })
}

const LARGE_TEXTS = [
  { what: 'text twice as large', enlarge: doubleTextSize, size: { width: 390, height: 844 } },
  { what: 'texts 40 % longer', enlarge: lengthenTexts, size: { width: 320, height: 640 } },
]

for (const { what, enlarge, size } of LARGE_TEXTS) {
  for (const [who, group] of byLogin()) {
    test(`what the ${who} sees has room for ${what}`, async ({ page, server }) => {
      test.setTimeout(60_000 + group.length * 4_000)
      await page.setViewportSize(size)
      // Recording begins before the login, so that the answers given to enlarge include those of
      // the login and of the first screen.
      const answers = await recordAnswers(page)
      await logInFor(page, group[0])
      await openScreen(page, server.demo, group[0])
      const textsInEnglish = await enlarge(page, answers)
      await logInAnew(page, group[0])

      for (const screen of group) {
        // The texts by which a screen is recognised may have been lengthened too, so the original
        // wording would no longer be found.
        await openScreen(page, server.demo, { ...screen, shows: inAnyLength(screen.shows) })
        await expectNoFlaws(page, screen.name)
        // Not every way of enlarging returns this check. Where there is none, only the layout is
        // judged.
        if (textsInEnglish) expect.soft(await textsInEnglish(), screen.name).toEqual([])
      }
    })
  }
}

test('the menu and the notification panel fit the phone and are accessible', async ({ page }) => {
  await logIn(page)
  await page.getByRole('button', { name: 'Menu', exact: true }).click()
  await expect(page.getByRole('navigation', { name: 'Menu' })).toBeVisible()
  await inspect(page, 'menu')

  await page.keyboard.press('Escape')
  await page.getByRole('button', { name: /^Notifications \(/ }).click()
  // Older ones are read once the end of the list comes into sight.
  await page.getByRole('button', { name: 'Hide' }).last().scrollIntoViewIfNeeded()
  // Counts hidden placeholders too, so the older notifications must have arrived before the panel
  // is measured.
  await expect(page.locator('.skeleton-list')).toHaveCount(0)
  await inspect(page, 'notification panel')
})

test('a picture wider than the phone is whole in the crop dialog, also after a turn', async ({
  page,
  server,
}) => {
  await logIn(page)
  const address = item('/repair/edit', 'Water stain on the ceiling is spreading', '/REPAIR')
  await goTo(page, server.demo, { address })
  await openDialog(page, ['Crop Above the bed.svg'])

  const picture = page.locator('.cropper-canvas')
  await expect(picture).toHaveCSS('width', '358px')

  // The phone is turned by swapping its sides. Waiting for the width to change keeps the next line
  // from passing on the picture as it was laid out upright.
  await page.setViewportSize({ width: 844, height: 390 })
  await expect(picture).not.toHaveCSS('width', '358px')
  await expect(picture).toBeInViewport({ ratio: 0.99 })

  // Turning back must give exactly the first width again, so nothing of the sideways layout may
  // stick.
  await page.setViewportSize({ width: 390, height: 844 })
  await expect(picture).toHaveCSS('width', '358px')
})

// A misspelt key in the table would otherwise go unnoticed, since the walk above takes a screen
// without an entry as one without dialogs.
test('every dialog of the table belongs to a screen', () => {
  expect(screens.map(({ name }) => name)).toEqual(expect.arrayContaining(Object.keys(dialogsOf)))
})
