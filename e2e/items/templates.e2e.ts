/*
 * Covers task templates and drafts in the browser, with a demo server whose stores the tests fill
 * and read directly. One test pages through the templates, narrows them and finds the used one
 * offered again. Another sends one draft from two phones, and the last swipes a draft away, first
 * cancelling and then confirming.
 */
import { USER, ZUB } from '../../demo-server/hotel/ids'
import { TEMPLATE_CATEGORIES } from '../../demo-server/reference/categories'
import { addTask } from '../../demo-server/tasks/store'
import { addTemplate } from '../../demo-server/templates/store'
import { button, heading, itemRow, topDialog } from '../support/locators'
import { sayItIsThere } from '../support/lostAnswer'
import { save, stored, titleField } from '../support/taskForm'
import { expect, logIn, test } from '../support/test'

test('templates are paged and narrowed to a category, and the one used is offered next time', async ({
  page,
  server: { demo },
}) => {
  // The 2 is added to the first task category, not to the index. The eleven templates must stay
  // out of the category chosen further down, where only two rows may remain.
  const onboarding = TEMPLATE_CATEGORIES.task[0] + 2
  for (const letter of 'ABCDEFGHIJK') {
    const title = `Training ${letter}`
    const item = addTask(demo, { zubID: ZUB.city, type: 'TASK_TEMPLATE', createrID: USER.manager, title })
    addTemplate(demo, {
      itemType: 'task',
      itemID: item.taskID,
      zubID: ZUB.city,
      ownerID: USER.manager,
      isDraft: false,
      title,
      description: '',
      categoryID: onboarding,
      createTime: 1,
      options: {},
    })
  }
  await logIn(page, 'manager', '/tasks/create/1')
  await button(page, 'Select template').click()
  const rows = topDialog(page).getByRole('listitem')
  // A page has ten rows. The eleven templates added above and three others make 14, so one more
  // page shows them all and the button goes.
  await expect(rows).toHaveCount(10)
  await button(page, 'Show more').click()
  await expect(rows).toHaveCount(14)
  await expect(button(page, 'Show more')).toBeHidden()

  await button(topDialog(page), 'Category').click()
  await topDialog(page).getByText('Daily routines').click()
  await expect(rows).toHaveText([/Count the linen/, /VIP arrival/])
  await rows.getByText('Prepare a VIP arrival').click()
  await expect(titleField(page)).toHaveValue('Prepare a VIP arrival')

  // Going back from the picker leaves the template applied, and so it counts as used.
  await button(page, 'Template: Prepare a VIP arrival').click()
  await expect(rows).toHaveCount(10)
  await page.keyboard.press('Escape')
  await save(page)

  await page.goto('/#!/tasks/create/1')
  await button(page.getByRole('group', { name: 'Recently used' }), 'Prepare a VIP arrival').click()
  await expect(titleField(page)).toHaveValue('Prepare a VIP arrival')
})

test('a draft that is open on two phones is neither sent twice nor lost with the other', async ({
  page,
  phoneOf,
  server,
}) => {
  const title = 'Plan the staff summer party'
  await logIn(page, 'manager')
  const other = await phoneOf('manager')
  for (const phone of [page, other]) {
    await phone.goto('/#!/drafts')
    await itemRow(phone, title).tap()
    await expect(titleField(phone)).toHaveValue(title)
  }
  // Both phones have loaded the draft by now, so the first phone goes on with a copy of something
  // already sent.
  await save(other)

  await titleField(page).fill('Plan the summer party')
  await button(page, 'Back').tap()
  await save(page, 'Save draft')
  await itemRow(page, 'Plan the summer party').tap()
  await button(page, 'Send').tap()
  // Nobody here knows with what words the other phone has sent it.
  await sayItIsThere(page, title)
  await button(topDialog(page), 'Overwrite').tap()
  await expect(heading(page, 'Plan the summer party')).toBeVisible()
  // Overwriting must change the task that the other phone sent. A second task would leave the old
  // title in the store.
  expect(stored(server, title)).toHaveLength(0)
  expect(stored(server, 'Plan the summer party')).toHaveLength(1)
})

test('a swiped draft slides back when its deletion is cancelled', async ({ page }) => {
  await logIn(page, 'manager', '/drafts')
  const title = page.getByText('Plan the staff summer party')
  await expect(title).toBeVisible()
  // The box gives the resting place of the row: x is compared after the cancelled swipe, y is the
  // height at which the finger moves.
  const { x = 0, y = 0 } = (await title.boundingBox()) ?? {}
  const screen = await page.context().newCDPSession(page)
  // The finger goes 260 pixels to the left, from 300 to 40, in three moves.
  async function swipe() {
    await screen.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x: 300, y }] })
    for (const x of [270, 180, 40])
      await screen.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: [{ x, y }] })
    await screen.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  }

  await swipe()
  await button(topDialog(page), 'Cancel').click()
  // The row takes time to slide back, so its position is polled.
  await expect.poll(async () => (await title.boundingBox())?.x).toBe(x)
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await swipe()
  await button(topDialog(page), 'Delete').click()
  await expect(page.getByText('No drafts')).toBeVisible()
})
