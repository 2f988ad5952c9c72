/*
 * Drives the handbook's article form in a browser and checks the outcome both on screen and in the
 * demo server's own data. Each test logs a member in on the main page; where a second person
 * matters, phoneOf opens another page on the same server, so what one member saves can be seen by
 * the other. The tests follow an article through approval, versions and locking, its settings, and
 * a draft. Checks of stored data come after a sign on screen that the step is through, or are
 * polled.
 */
import type { Page } from '@playwright/test'
import { articlesOf, currentOf } from '../../demo-server/handbook/store'
import { GROUP, USER } from '../../demo-server/hotel/ids'
import type { DemoServer } from '../../demo-server/server'
import { attachmentsOf } from '../../demo-server/uploads/pools'
import { isLocked } from '../../demo-server/writeLocks/routes'
import { chooseOption } from '../support/dialogs'
import { button, heading, itemRow, topDialog } from '../support/locators'
import { article } from '../support/screens'
import { attachFile, pick, save, titleField } from '../support/taskForm'
import { expect, expectAccessible, logIn, test } from '../support/test'

const text = (page: Page) => page.getByRole('textbox', { name: 'Text' })
/**
 * Looks an article up by the title of its current version and gives undefined if none matches.
 * After a rename it is found under the new title.
 */
const stored = ({ demo }: DemoServer, title: string) =>
  articlesOf(demo).find((one) => currentOf(one).title === title)

test('an article is written, declined with feedback, mended and approved', async ({ page, phoneOf }) => {
  await logIn(page, 'supervisor', '/handbooks?categoryID=6050')
  await button(page, 'Create article').tap()
  await expect(page.getByText('Articles must be approved by: Management')).toBeVisible()
  await titleField(page).fill('A threat by phone')
  await text(page).fill('Stay calm.')
  await save(page)
  await expect(page.getByText('Approval pending')).toBeVisible()
  // The hash keeps its leading #, so putting a slash before it makes a complete path for the other
  // members' pages.
  const address = new URL(page.url()).hash

  const approver = await phoneOf('manager')
  await approver.goto(`/${address}`)
  // This opens a dialog that asks for the feedback. The dialog's own button has the same name,
  // which is why the second click is looked up inside the top dialog.
  await button(approver, 'Decline').click()
  await topDialog(approver).getByRole('textbox').fill('Whom do they call?')
  await button(topDialog(approver), 'Decline').click()
  await expect(itemRow(approver, 'A threat by phone')).toContainText('Declined')

  // The author's page was loaded before the article was declined, so it is loaded afresh to show
  // the feedback.
  await page.reload()
  await expect(page.getByText('Whom do they call?')).toBeVisible()
  await chooseOption(page, 'Edit')
  await text(page).fill('Stay calm, and call 110.')
  await save(page)
  await expect(page.getByText('Approval pending')).toBeVisible()

  // The approver's page still shows the list with the declined entry, and the mended article is
  // opened from there.
  await itemRow(approver, 'A threat by phone').getByRole('button').click()
  await button(approver, 'Approve').click()
  await expect(approver.getByText('Approval pending')).toBeHidden()
  const colleague = await phoneOf('attendant')
  await colleague.goto(`/${address}`)
  // A third member, who took no part in the approval, reads the mended text and not the first one.
  await expect(colleague.getByText('Stay calm, and call 110.')).toBeVisible()
})

test('a change is a minor one or a new version, and a second editor is warned', async ({
  page,
  server,
  phoneOf,
}) => {
  const address = article('Lost property', '/handbooks/edit')(server.demo)
  // Read before the form renames the article, while the old title still finds it.
  const ID = stored(server, 'Lost property')?.ID ?? 0
  await logIn(page, 'manager', address)
  await expect(text(page)).toContainText('How long we keep it')
  // The lock is asked for from the supervisor's side and polled, because the page reports it to
  // the server in its own time. Without the wait the second editor could arrive before the lock
  // and get no warning.
  await expect.poll(() => isLocked(server.demo, 'article', ID, USER.supervisor)).toBe(1)
  const other = await phoneOf('supervisor')
  // The address from article() has no "#!" in front. logIn takes it that way, but goto needs the
  // prefix.
  await other.goto(`/#!${address}`)
  await button(other.getByRole('dialog', { name: 'Post is already being edited' }), 'Cancel').click()
  await expect(other.locator('.form-screen')).toHaveCount(0)

  // This save leaves the choice between minor change and new version alone, and is stored as a
  // minor change.
  await titleField(page).fill('Lost and found')
  await attachFile(page, 'label.svg')
  await save(page)
  await expect(heading(page, 'Lost and found')).toBeVisible()

  await chooseOption(page, 'Edit')
  await page.getByRole('radio', { name: 'New version' }).check()
  // The first Save with "New version" chosen does not store anything yet: it asks for a comment
  // and a second Save. The stored list below therefore has three versions and not four.
  await button(page, 'Save').tap()
  await expect(page.getByText(/Save again for a new version/)).toBeVisible()
  await page.getByRole('textbox', { name: 'Please comment about your changes' }).fill('Read and confirmed')
  await save(page)
  const versions = stored(server, 'Lost and found')?.versions
  // From the oldest: the article as it was, the minor change, the new version.
  expect(versions?.map(({ isMinor }) => isMinor)).toEqual([false, true, false])
  // Each version has its own pool of attachments. The file came with the minor change, so the
  // first version must stay without it, while the third must have taken it over.
  expect(attachmentsOf(server.demo, versions?.[0]?.poolID)).toEqual([])
  expect(attachmentsOf(server.demo, versions?.[2]?.poolID)).toMatchObject([{ title: 'label.svg' }])
})

test('an article tells, admits and is reviewed by those whom its settings name', async ({ page, server }) => {
  await logIn(page, 'manager', article('Night audit, step by step', '/handbooks/edit')(server.demo))
  await button(page, /^Notify others/).tap()
  await page.getByRole('radio', { name: 'Individual selection' }).check()
  await pick(page, 'Recipients', 'Front Office')
  await expectAccessible(page)
  await button(page, /^Define accessibility/).tap()
  // The test picks Front Office only as a recipient of the notice, yet the read rights stored at
  // the end name that group as well.
  await page.getByLabel('Permitted to read').first().selectOption({ label: 'Restrict read access' })
  await expect(page.getByText('Front Office', { exact: true })).toBeVisible()
  await expectAccessible(page)
  await button(page, /^Review/).tap()
  await page.getByRole('switch', { name: 'Review this article regularly' }).check()
  // The review is switched on with "Choose reviewers" active and nobody chosen, so the form
  // refuses to save. Switching that choice off lifts the demand, and the later save goes through.
  await button(page, 'Save').tap()
  await expect(page.getByText('Please select a reviewer.')).toBeVisible()
  await expectAccessible(page)
  await page.getByRole('switch', { name: 'Choose reviewers' }).uncheck()
  await page.getByLabel('Repeat').selectOption({ label: '90 days' })
  await button(page, /^More options/).tap()
  await page.getByLabel('Language').selectOption({ label: 'German' })
  await save(page)

  // Extra fields of the article are ignored here, but the arrays must match entry for entry.
  // "creater" is spelled as the data has it.
  expect(stored(server, 'Night audit, step by step')).toMatchObject({
    reviewInterval: 90,
    lang: 'de_DE.utf8.quivora',
    settings: {
      notify: ['creater', 'editors', 'individualSelection'],
      groupRecipients: [GROUP.frontOffice],
      rights: { read: { base: 2, groups: [GROUP.frontOffice] }, edit: { base: 5 } },
    },
  })
  await chooseOption(page, 'Edit')
  // The (1) counts the single group that was picked, which shows that the form reads the stored
  // recipients back.
  await expect(button(page, /^Notify others Creator, editors and \(1\)/)).toBeVisible()
})

test("a category's template is put off as a draft, and becomes an article later", async ({
  page,
  server,
}) => {
  // The clock has to be replaced before the app loads, so that the timers it sets can be moved by
  // fastForward.
  await page.clock.install()
  await logIn(page, 'supervisor', '/handbooks/create/1?categoryID=6071')
  await expect(text(page)).toContainText('Ingredients')
  await titleField(page).fill('Porridge')
  await page.clock.fastForward(40_000)
  await button(page, 'Back').click()
  await button(topDialog(page), 'Save draft').click()
  await expect(page.locator('.form-screen')).toHaveCount(0)
  // A draft is kept apart from the articles: the title is not found among them until the draft is
  // opened and saved.
  expect(stored(server, 'Porridge')).toBeUndefined()

  await page.goto('/#!/drafts')
  await page.getByText('Porridge').click()
  await expect(titleField(page)).toHaveValue('Porridge')
  await save(page)
  await expect(heading(page, 'Porridge')).toBeVisible()
  // The category came from the address of the form and must have survived the detour through the
  // draft.
  expect(stored(server, 'Porridge')).toMatchObject({ type: '', categoryID: 6071 })
})
