/*
 * Checks that what a member needs next lies within the visible part of the page: a title, an
 * error, a button or the answers to a question. Several tests shrink the viewport to a small phone
 * or to what a keyboard leaves free. They rely on `toBeInViewport`, which fails for an element
 * that is scrolled away, where `toBeVisible` would still pass. With `ratio: 1` the whole element
 * has to be in view, otherwise a part is enough. One test looks at waiting instead, and holds back
 * a screen's code.
 */
import { postsOf } from '../../demo-server/posts/store'
import { chooseOption } from '../support/dialogs'
import { holdNext } from '../support/holdNext'
import { doubleTextSize } from '../support/largeTexts'
import { button, commentForm, heading, screenTitle, topDialog } from '../support/locators'
import { item, post } from '../support/screens'
import { expect, logIn, submitLogin, test } from '../support/test'

const SMALL_PHONE = { width: 320, height: 640 }

test('a scrolled detail keeps its title in the header, and confirms what changes out of view', async ({
  page,
  server,
}) => {
  await logIn(page, 'technician', item('/repair/detail', 'Air conditioning does not cool')(server.demo))
  const steps = page.getByRole('group', { name: 'Status' })
  // Waiting for the loaded detail gives the next check its meaning: on an empty page the title
  // would be missing from the header as well.
  await expect(steps).toBeVisible()
  const titleAbove = page.getByRole('banner').getByText('Air conditioning does not cool')
  await expect(titleAbove).toHaveCount(0)
  await commentForm(page).scrollIntoViewIfNeeded()
  await expect(titleAbove).toBeVisible()

  await commentForm(page).getByRole('textbox').tap()
  // The status steps give way while the comment is being written and return once it has been sent.
  await expect(steps).toBeHidden()
  await page.keyboard.type('The filter is clean now.')
  await button(commentForm(page), 'Comment').tap()
  await expect(steps).toBeVisible()

  await button(page, 'Options').first().tap()
  await button(topDialog(page), 'Park repair').tap()
  await topDialog(page).getByRole('combobox').selectOption({ label: 'Waiting for parts' })
  await page.getByRole('textbox', { name: 'Additional information' }).fill('A new fan is ordered.')
  await button(page, 'Park').tap()
  // The page is still scrolled down to the comments, so the confirmation has to appear there.
  await expect(page.getByText('Parked', { exact: true })).toBeInViewport()

  await heading(page, 'Air conditioning does not cool').scrollIntoViewIfNeeded()
  await expect(titleAbove).toHaveCount(0)
})

test('a screen whose code takes its time is on its way in the next frame, and later has a stand-in', async ({
  page,
}) => {
  await logIn(page)
  const code = await holdNext(page, '**/MemorizedScreen*.js')
  await button(page, 'Menu').tap()
  // Click and measurement share one call into the page, because a round trip between test and
  // browser could take longer than a frame. If the line is missing, the result is undefined and
  // the comparison below fails.
  const lineEnd = await page.getByTestId('sideNavigation_memorized').evaluate(async (entry: HTMLElement) => {
    entry.click()
    await new Promise(requestAnimationFrame)
    return document.querySelector('.navbar .sync')?.getBoundingClientRect().right
  })
  expect(lineEnd).toBeGreaterThan(0)
  await expect(page.getByRole('status', { name: 'Loading' })).toBeVisible()
  await expect(screenTitle(page)).toHaveText('Home')

  await code.release()
  await expect(screenTitle(page)).toHaveText('Memorized')
  await expect(page.getByRole('status', { name: 'Loading' })).toHaveCount(0)
})

test('a form leads to its first error, however often it is sent', async ({ page }) => {
  await page.setViewportSize(SMALL_PHONE)
  await logIn(page, 'manager', '/tasks/create/1')
  const error = page.getByText('This field is required!').first()
  const bottom = page.getByText('All members are recipients')
  // On the second round the error already exists and has been scrolled out of sight, so sending
  // has to lead to it again and not just when it first appears.
  for (let attempt = 0; attempt < 2; attempt++) {
    await bottom.scrollIntoViewIfNeeded()
    await button(page, 'Send').tap()
    await expect(error).toBeInViewport()
    await expect(bottom).not.toBeInViewport()
  }
})

test('above the keyboard of a phone held sideways, a form has the height to itself', async ({ page }) => {
  await logIn(page, 'manager', '/repair/create/1/REPAIR')
  const send = button(page, 'Send')
  await expect(send).toBeInViewport()
  // About the height that is left above the keyboard. "Send" now lies outside it, and the tap
  // scrolls it into view by itself.
  await page.setViewportSize({ width: 844, height: 190 })
  await expect(send).not.toBeInViewport()
  await send.tap()
  await expect(page.getByText('This field is required!').first()).toBeInViewport()
})

test('above the keyboard of a tablet, a comment grows upwards from its button', async ({ page }) => {
  await page.setViewportSize({ width: 1024, height: 420 })
  await logIn(page, 'manager', '/repair')
  await page.getByText('Service lift door closes too fast').tap()
  await commentForm(page).getByRole('textbox').tap()
  // Twelve times 42 characters make 504, enough for the text to wrap over several lines.
  await page.keyboard.type('The door closes before the trolley is in. '.repeat(12))
  await expect(button(commentForm(page), 'Comment')).toBeInViewport({ ratio: 1 })
})

test('so does the first login, where a new password is all that is asked', async ({ page }) => {
  await page.setViewportSize(SMALL_PHONE)
  // The real answer is fetched and these fields are laid over it, the later ones winning. What
  // remains for the first login to ask is the new password.
  await page.route('**/user/importantSettings.json', async (route) => {
    const response = await route.fetch()
    const asked = { acceptAbb: {}, acceptPA: {}, gender: 'female', hasImage: true, requireNewPin: false }
    const settings: unknown = await response.json()
    await route.fulfill({ response, json: Object.assign({}, settings, asked, { newUser: false }) })
  })
  await page.goto('/')
  await submitLogin(page, 'newcomer')
  await button(page, 'Finish').tap()
  await expect(page.getByRole('alert').first()).toBeInViewport({ ratio: 1 })
})

test('the answers to a question are in sight, however long and large what it names is', async ({
  page,
  server,
}) => {
  await page.setViewportSize({ width: 320, height: 568 })
  const title = 'What shall we do for the staff party?'
  // Looked up before the loop below changes the title by which the post is found.
  const address = post('/news/detail', title)(server.demo)
  // Five times 38 characters, 190 in all, on a page 320 pixels wide whose texts are then doubled
  // in size.
  for (const one of postsOf(server.demo)) if (one.title === title) one.title = `${title} `.repeat(5)
  await logIn(page, 'manager', address)
  await doubleTextSize(page)
  await chooseOption(page, 'Delete')
  for (const answer of ['Cancel', 'Delete'])
    await expect(button(topDialog(page), answer)).toBeInViewport({ ratio: 1 })
})
