/*
 * Takes one task through its form's folded sections, an edit and its detail page, checking both
 * the demo server's stored task and what the screens show. The steps build on each other, so their
 * order matters. The test holds the stored task object itself: it writes to it to prepare the next
 * screen and reads it again after saving.
 */
import type { Page } from '@playwright/test'
import { USER } from '../../demo-server/hotel/ids'
import { button, field, heading } from '../support/locators'
import { pick, save, stored, titleField } from '../support/taskForm'
import { expect, expectAccessible, logIn, test } from '../support/test'
import { chooseOption } from '../support/dialogs'

/**
 * The patterns are anchored only at the start because a fold's button may also show its current
 * value, as Reminders does after the edit form opens.
 */
const fold = (page: Page, name: RegExp) => button(page.getByRole('main'), name)
const toggle = (page: Page, name: string) => page.getByRole('switch', { name })
const told = (page: Page, occasion: string, role: string) =>
  button(page.getByRole('group', { name: occasion }), role)

test('a task is passed to a stand-in, and its reminders, notifications and creator outlast an edit', async ({
  page,
  server,
}) => {
  await logIn(page, 'manager', '/tasks/create/1')
  await titleField(page).fill('Order salt')
  await pick(page, 'Recipients', 'Sofia Marchetti')
  await button(page, 'Confirm').tap()
  await expect(button(page, 'Confirm')).toHaveCount(0)

  await fold(page, /^Reminders/).tap()
  await field(page, 'Remind recipients').selectOption({ label: '1 hour before deadline' })
  await toggle(page, 'Limit completion before the deadline').check()
  await fold(page, /^Notifications/).tap()
  await told(page, 'On comments', 'Observers').tap()
  await toggle(page, 'Send a notification on saving').uncheck()
  await expectAccessible(page)
  await fold(page, /^Escalation/).tap()
  await button(page, 'Add escalation level').tap()
  await save(page)

  // The label "1 hour before deadline" is stored as the string '60'. An array in toMatchObject
  // must match in length, so [{}] demands exactly one escalation level but leaves its content
  // open.
  const kept = {
    realRecipients: { user: [USER.sso, USER.manager] },
    completeEarly: { step: 2 },
    passed: {
      reminder: { RECIPIENTS: '60', CREATER: '0' },
      notificationConfig: { commentSubscriber: false, commentRecipient: true },
      escalationSettings: [{}],
    },
  }
  const [task] = stored(server, 'Order salt')
  expect(task).toMatchObject(kept)
  // Gives the stored task another creator before the edit form reads it.
  if (task) task.createrID = USER.former

  await page.goto(`/#!/tasks/edit/${task?.taskID}/${task?.dayID}`)
  await expect(titleField(page)).toHaveValue('Order salt')
  await toggle(page, 'Change creator').check()
  await page.getByRole('radio', { name: 'Another member' }).check()
  await pick(page, 'Member', 'Jonas Weller')
  await expect(fold(page, /^Reminders/)).toContainText('1 hour before deadline')
  await fold(page, /^Escalation/).tap()
  const [level, keep] = [
    page.getByRole('group', { name: /^Escalation level/i }),
    page.getByLabel(/^Keep esc/),
  ]
  await expect(keep).toBeChecked()
  await expect(level).toBeVisible()
  await save(page)
  // No new lookup is needed, since saving updates the same object. Only the creator may differ
  // from what was kept.
  expect(task).toMatchObject({ ...kept, createrID: USER.reception })

  // Once they have gone out, there is none to keep.
  const [rule] = task?.passed.escalationSettings ?? []
  // With these two writes the form counts the level as sent, so the switch reads "None" and
  // checking it hides the level.
  Object.assign(rule ?? {}, { escalationType: 'createTime' })
  Object.assign(task?.passed ?? {}, { escalationTime: 1 })
  await page.goto(`/#!/tasks/edit/${task?.taskID}/${task?.dayID}`)
  await fold(page, /^Escalation/).tap()
  await toggle(page, 'Keep escalations: None').uncheck()
  await expect(level).toBeVisible()
  await toggle(page, 'Keep escalations: None').check()
  await expect(level).toBeHidden()

  await page.goto(`/#!/tasks/detail/${task?.taskID}/${task?.dayID}`)
  await expect(heading(page, 'Order salt')).toBeVisible()
  await chooseOption(page, 'Turn off notifications')
  await fold(page, /^Muted by/).tap()
  await expect(page.getByText('These users will not receive notifications')).toBeVisible()
  await fold(page, /^History/).tap()
  // The editor is the logged-in manager, while the creation entry follows the changed creator.
  await expect(page.getByRole('listitem').filter({ hasText: 'Edited' })).toContainText('Helena Brandt')
  await expect(page.getByRole('listitem').filter({ hasText: 'Created' })).toContainText('Jonas Weller')
})
