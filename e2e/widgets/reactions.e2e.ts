/*
 * Takes the reaction widgets of one gallery page through their steps as a logged-in manager. The
 * steps build on each other: the count after taking back depends on the reaction given first, and
 * the same chooser locator serves both the moment and its comment.
 */
import { button, topDialog } from '../support/locators'
import { expect, expectAccessible, logIn, test } from '../support/test'

test.use({ client: 'gallery' })

test('a reaction is given, listed and taken back, on a moment and on its comment', async ({ page }) => {
  await logIn(page, 'manager', '/gallery/MomentReactions')
  const chooser = page.getByRole('group', { name: 'Reactions' })
  const summary = page.getByRole('button', { name: /^Reactions/ })
  await button(page, 'React').first().tap()
  await expectAccessible(page)
  await button(chooser, 'Love').tap()
  await expect(summary).toContainText('You and 3 others')

  await summary.tap()
  await page.getByRole('tab', { name: /Love/ }).tap()
  await expect(topDialog(page)).toContainText('Helena Brandt')
  await expect(topDialog(page)).not.toContainText('Jonas Weller')
  await button(topDialog(page), 'Close').tap()

  // The member's own reaction now names the button, so this tap opens the chooser again, and Love
  // chosen a second time withdraws it: "You and 3 others" becomes 3.
  await button(page, 'Love').tap()
  await button(chooser, 'Love').tap()
  await expect(summary).toHaveText(/: ?\s*3$/)

  const comment = page.getByRole('article')
  await button(comment, 'React').tap()
  await button(chooser, 'Celebrate').tap()
  await expect(comment.getByRole('button', { name: /^Reactions/ })).toContainText('1')

  await button(page, 'Who liked a news post').tap()
  await expect(topDialog(page)).toContainText('Ines Carvalho')
})
