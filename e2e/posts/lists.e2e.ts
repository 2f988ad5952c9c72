/*
 * Works through the lists of news and ideas: narrowing, sorting, searching, selecting several
 * rows, managing categories and exporting. What the rows show is checked on the page, and what an
 * action leaves behind is read from the demo server or the downloaded file. The steps build on one
 * another, so a filter or a selection made early still holds for the lines after it.
 */
import { readFile } from 'node:fs/promises'
import type { Page } from '@playwright/test'
import { USER } from '../../demo-server/hotel/ids'
import { ideaCategoriesOf } from '../../demo-server/posts/ideaCategories'
import { postsOf } from '../../demo-server/posts/store'
import { chooseOption } from '../support/dialogs'
import { button, itemRow, screenRows, topDialog } from '../support/locators'
import { expect, expectAccessible, logIn, test } from '../support/test'

/**
 * Opens the filter, taps the option within its own group and applies it. The group's name is
 * matched exactly, as a part of a name would also find other groups. A choice takes effect with
 * the last tap.
 */
async function filter(page: Page, group: string, option: string): Promise<void> {
  await page.getByRole('button', { name: /^Filter/ }).tap()
  await button(page.getByRole('group', { name: group, exact: true }), option).tap()
  await button(page, 'Show results').tap()
}

test('news are narrowed, searched, sorted, and put away together', async ({ page, server }) => {
  await logIn(page, 'manager', '/news')
  await expect(screenRows(page).first()).toBeVisible()
  await filter(page, 'Show', 'All')
  // The slash in the query may be encoded or plain; both count.
  await expect(page).toHaveURL(/filter=(%2F|\/)all/)
  // The rows say when a post was made.
  const order = page.getByText('Sort by: Last action')
  await expect(order).toBeVisible()
  await button(page, 'Sort').tap()
  await page.getByRole('dialog').getByText('Oldest first').tap()
  await expect(order).toBeHidden()
  await expect(screenRows(page).first()).toContainText('Welcome to our new trainees')

  await chooseOption(page, 'Select entries')
  await itemRow(page, 'Welcome').getByRole('button').tap()
  await itemRow(page, 'What shall').getByRole('button').tap()
  await expect(page.getByText('2 entries selected')).toBeVisible()
  await expectAccessible(page)
  // The first attempt fails. Both rows must stay selected, because the second tap on Archive comes
  // without choosing them again.
  await page.route('**/news/archive/*', (route) => route.fulfill({ status: 500, json: {} }), { times: 1 })
  await button(page, 'Archive').tap()
  await button(page, 'OK').tap()
  await expect(page.getByText('2 entries selected')).toBeVisible()
  await button(page, 'Archive').tap()
  await expect(page.getByText('entries selected')).toBeHidden()
  const archived = postsOf(server.demo, 'news').filter(({ archiverIDs }) =>
    archiverIDs.includes(USER.manager),
  )
  // Other news may have been archived before, so the two are looked for among the results instead
  // of being the whole list.
  expect(archived.map(({ title }) => title)).toEqual(
    expect.arrayContaining(['Welcome to our new trainees', 'What shall we do for the staff party?']),
  )

  await button(page, 'Find').tap()
  await page.getByRole('searchbox').last().fill('fire drill')
  await page.keyboard.press('Enter')
  await expect(screenRows(page)).toHaveCount(1)
  await itemRow(page, 'Fire drill').getByRole('button').tap()
  await expect(page).toHaveURL(/news\/detail\/\d+/)
})

test('ideas get a new category, and are exported as the list shows them', async ({ page, server }) => {
  await logIn(page, 'manager', '/ideas?state=green')
  await expect(screenRows(page)).toHaveCount(1)
  await chooseOption(page, 'Manage categories')
  const sheet = page.getByRole('dialog', { name: 'Manage categories' })
  // The category still holds ideas, so it must stay and the sheet must say why.
  await button(sheet, 'Delete Guest experience').tap()
  await expect(sheet).toContainText(
    'Please move all ideas from this category to another, before deleting it.',
  )
  await button(sheet, 'Add category').tap()
  await sheet.getByPlaceholder('New category...').fill('Sustainability')
  // The same field takes another name below and can then be saved, so it is the name that blocks
  // the button here.
  await expect(button(sheet, 'Save')).toBeDisabled()
  await expectAccessible(page)
  await sheet.getByPlaceholder('New category...').fill('Kitchen')
  await button(sheet, 'Save').tap()
  await expect(sheet).toBeHidden()
  expect(ideaCategoriesOf(server.demo).list.map(({ name }) => name)).toContain('Kitchen')
  await page.getByRole('button', { name: /^Filter/ }).tap()
  await expect(button(topDialog(page), 'Kitchen')).toBeVisible()
  await button(topDialog(page), 'Close').tap()

  await chooseOption(page, 'Export ideas')
  const download = page.waitForEvent('download')
  await button(page, 'Export').tap()
  const file = await download
  expect(file.suggestedFilename()).toBe('Ideas Report.csv')
  const lines = (await readFile(await file.path(), 'utf8')).split('\r\n')
  // The list was narrowed to one idea: a heading line and one row make two. A line break at the
  // end of the file would give a third, empty entry.
  expect(lines).toHaveLength(2)
  expect(lines[1]).toContain('Refill bottles')
})
