import type { Page } from '@playwright/test'
import { tasksOf } from '../demo-server/tasks/store'
import { endApp, offer } from './support/endApp'
import { holdNext } from './support/holdNext'
import { button, topDialog } from './support/locators'
import { pick, save, stored, titleField } from './support/taskForm'
import { expect, logIn, test } from './support/test'

/** The roads by which an entry that another screen has asked for comes to be saved. */
const roads: Record<string, (page: Page) => Promise<Page>> = {
  'the member has left while it was on its way': async (page) => {
    const request = await holdNext(page, '**/tasks2/edit')
    await button(page, 'Send').tap()
    await button(page, 'Back').tap()
    await button(topDialog(page), 'Leave').tap()
    await request.release()
    await expect(page.getByText('Saved', { exact: true })).toBeVisible()
    return page
  },
  'the app has ended before that': async (page) => {
    const next = await endApp(page)
    await next.goto('/')
    await button(offer(next), 'Edit').tap()
    await expect(titleField(next)).toHaveValue('Change the sheets')
    await save(next)
    return next
  },
  'it was a draft before': async (page) => {
    await button(page, 'Back').tap()
    await button(topDialog(page), 'Save draft').tap()
    await expect(page.locator('.form-screen')).toHaveCount(0)
    await page.reload()
    await page.goto('/#!/drafts')
    await page.getByText('Change the sheets').tap()
    await expect(titleField(page)).toHaveValue('Change the sheets')
    await save(page)
    return page
  },
}

for (const [road, takeRoad] of Object.entries(roads)) {
  test(`an inspection's point knows the task that it has asked for, also if ${road}`, async ({
    page,
    server,
  }) => {
    const [inspection] = tasksOf(server.demo).filter(({ type }) => type === 'INSPECTION')
    const address = `/tasks/detail/${inspection?.taskID}/${inspection?.dayID}`
    await logIn(page, 'manager', address)
    await button(page.getByRole('group', { name: 'Bed and linen are spotless' }), 'No').tap()
    await titleField(page).fill('Change the sheets')
    await pick(page, 'Recipients', 'Marek Novak')

    const last = await takeRoad(page)
    await expect
      .poll(() => stored(server, 'Change the sheets').map(({ origin }) => origin))
      .toEqual([{ taskID: inspection?.taskID, dayID: inspection?.dayID }])
    await last.goto(`/#!${address}`)
    await expect(button(last, 'Task')).toBeVisible()
    await expect(button(last, 'Create: Task')).toHaveCount(0)
  })
}
