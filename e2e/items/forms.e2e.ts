/*
 * Tries out when a form asks before it is left. The first loop takes the creation forms: untouched
 * they let go in silence, filled in they ask and keep the entry, and once sent they lead to their
 * list without question or old complaint. The second loop opens the edit, copy and replace forms
 * of each login and leaves them again unchanged.
 */
import { awaitRequests } from '../support/awaitRequests'
import { creations } from '../support/creations'
import { button, topDialog } from '../support/locators'
import { addressIn, byLogin, goTo, loaded, logInFor } from '../support/screens'
import { titleField } from '../support/taskForm'
import { expect, logIn, test } from '../support/test'

for (const { name, login, address, endpoint, title, list, enter, send, isKept } of creations) {
  if (!title || !list) continue

  test(`${name}: the form asks only about what was entered, and drops old errors`, async ({
    page,
    server,
  }) => {
    const place = addressIn(server.demo, address)
    await logIn(page, login, place)
    await awaitRequests(page)
    // Nothing has been entered yet, so a change of address alone must get to the other screen; a
    // question would keep its text from showing.
    await page.goto('/#!/feedback')
    await expect(page.getByText('Suggest improvement')).toBeVisible()

    await page.goto(`/#!${place}`)
    await enter?.(page)
    await button(page, 'Back').tap()
    await button(topDialog(page), /^(Stay|Keep editing)$/).tap()
    await isKept(page)

    const complaint = page.getByText(/^(The form is not valid|Please check your input)/)
    if (await titleField(page).count()) {
      // Sending without a title brings up the complaint, which has to be gone again after the good
      // attempt below.
      await titleField(page).fill('')
      await send?.(page).tap()
      await expect(complaint).toBeVisible()
      await titleField(page).fill(title)
    }

    // An answer that names no item is a success, too.
    let arrived = 0
    await page.route(`**/${endpoint}`, async (route) => {
      const response = await route.fetch()
      arrived++
      await route.fulfill({ response, json: { success: true } })
    })
    await send?.(page).tap()
    await expect(page).toHaveURL(new RegExp(`#!${list}(\\?|$)`))
    // Counted once, without the retries of expect, so that a complaint still standing on arrival
    // is not simply waited away.
    expect(await complaint.count()).toBe(0)
    await expect(page.getByRole('dialog')).toHaveCount(0)
    expect(arrived).toBe(1)
  })
}

for (const [who, group] of byLogin()) {
  const edits = group.filter(({ name }) => /^(edit|copy|replace) /.test(name))
  const [first] = edits
  if (!first) continue

  test(`no form of the ${who} asks about an item that was only looked at`, async ({ page, server }) => {
    // All forms of one login share a single test, so its time grows with them: four forms get 60 +
    // 4 × 15 = 120 seconds.
    test.setTimeout(60_000 + edits.length * 15_000)
    await logInFor(page, first)
    for (const edit of edits) {
      await test.step(edit.name, async () => {
        await goTo(page, server.demo, edit)
        await expect(loaded(page, edit)).toBeVisible()
        await awaitRequests(page)
        await page.goto('/#!/feedback')
        await expect(page.getByText('Suggest improvement')).toBeVisible()
      })
    }
  })
}
