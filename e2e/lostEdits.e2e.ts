import type { Page } from '@playwright/test'
import { findArticle } from '../demo-server/handbook/store'
import { arrival, endApp, offer } from './support/endApp'
import { button, heading } from './support/locators'
import { hearOfLostAnswer, loseAnswer, loseRequest } from './support/lostAnswer'
import { addressIn, article, item } from './support/screens'
import { save, stored, titleField } from './support/taskForm'
import { expect, logIn, test } from './support/test'

const SUITE = 'Prepare the suite for Mrs Lindqvist'

const description = (page: Page) => page.getByRole('textbox', { name: 'Description' })

async function writeVersion(page: Page, title: string): Promise<void> {
  await titleField(page).fill(title)
  await page.getByRole('radio', { name: 'New version' }).check()
  await page.getByRole('textbox', { name: 'Please comment about your changes' }).fill('The new name')
}

test('the next version of an article is not taken for the one before', async ({ page, server }) => {
  const address = article('Lost property', '/handbooks/edit')(server.demo)
  const titles = () =>
    findArticle(server.demo, Number(address.split('/').at(-1)))?.versions.map(({ title }) => title)
  const before = titles() ?? []
  await logIn(page, 'manager', address)
  await writeVersion(page, 'Lost and found')
  await button(page, 'Save').tap()
  await expect(heading(page, 'Lost and found')).toBeVisible()

  await page.goto(`/#!${address}`)
  await writeVersion(page, 'Lost things')
  await loseRequest(page, 'article/change/*')
  await button(page, 'Save').tap()
  await hearOfLostAnswer(page)
  await button(page, 'Save').tap()
  await expect(heading(page, 'Lost things')).toBeVisible()
  expect(titles()).toEqual([...before, 'Lost and found', 'Lost things'])
})

test('an edit with a draft, whose answer the end of the app has cut off, changes its item', async ({
  page,
  server,
}) => {
  await page.clock.install()
  await logIn(page, 'manager', addressIn(server.demo, item('/tasks/edit', SUITE, '/onlyMe')))
  await description(page).fill('Ask for her pillow')
  const drafted = page.waitForResponse('**/templates/editTemplate_*')
  await page.clock.fastForward(30_000)
  await description(page).fill('Ask for her pillows')
  await page.clock.fastForward(31_000)
  await drafted
  await page.waitForTimeout(2000)
  const arrived = arrival(page, 'tasks2/edit')
  await button(page, 'Save').tap()
  const request = await arrived
  const [next] = await Promise.all([endApp(page), request.abort()])
  await next.goto('/')
  await button(offer(next), 'Edit').tap()
  await expect(titleField(next)).toHaveValue(SUITE)
  await expect(next.getByRole('main')).not.toContainText('The original has changed')
  await save(next)
  expect(stored(server, SUITE)).toHaveLength(1)
})

test('what a colleague has corrected after a lost answer stays so', async ({ page, server }) => {
  await logIn(page, 'manager', addressIn(server.demo, item('/tasks/edit', SUITE, '/onlyMe')))
  await titleField(page).fill('Prepare the siute')
  await description(page).fill('Ask for her pillow')
  await loseAnswer(page, 'tasks2/edit')
  await button(page, 'Save').tap()
  await hearOfLostAnswer(page)
  const [task] = stored(server, 'Prepare the siute')
  if (!task) throw new Error('There is no such task')
  task.title = 'Prepare the suite'
  await save(page)
  expect(task.title).toBe('Prepare the suite')
})
