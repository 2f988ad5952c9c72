/*
 * Checks that whatever is entered under a type or template the hotel keeps closed is stored
 * closed, whether or not the writer may choose the visibility. `closeAll` changes the types and
 * templates in the demo's store, the form is filled in through the page, and the stored entry is
 * then examined on the server. The table `entries` drives the first test through seven kinds of
 * entry. The two tests after it change the settings during an entry, and correct the type of an
 * existing complaint.
 */
import type { Page } from '@playwright/test'
import { membersOfZub } from '../demo-server/hotel/hotel'
import { GROUP, ZUB } from '../demo-server/hotel/ids'
import { mayRead } from '../demo-server/posts/access'
import { postsOf } from '../demo-server/posts/store'
import { referenceOf } from '../demo-server/reference/seed'
import type { DemoServer } from '../demo-server/server'
import { signalChange } from '../demo-server/signals'
import { maySee } from '../demo-server/tasks/access'
import { tasksOf } from '../demo-server/tasks/store'
import { toolTreesOf } from '../demo-server/types/toolTrees'
import { button, topDialog } from './support/locators'
import { pick, save, stored, titleField } from './support/taskForm'
import { expect, logIn, test } from './support/test'

/** The hotel keeps the entries of all its types and templates to those involved. */
function closeAll({ demo }: DemoServer): void {
  const { repairTypes, guestRequestTypes } = referenceOf(demo)
  // Each store has its own way to say "closed": `'0'` for types, `false` for task templates and 0
  // for post templates. A tree without an entry for this `ZUB` is passed over, since the
  // assignment then goes to an empty object.
  for (const tree of [repairTypes, guestRequestTypes, toolTreesOf(demo).complaintTypes])
    Object.assign(tree.get(ZUB.city)?.fields ?? {}, { isPublic: '0' })
  for (const task of tasksOf(demo)) if (task.type.endsWith('_TEMPLATE')) task.isPublic = false
  for (const post of postsOf(demo)) if (post.type === 'TEMPLATE') post.readPublic = 0
}

/**
 * Takes the name now and the page later, so the table below can be built before any test has a
 * page.
 */
const takeType = (name: string) => (page: Page) => pick(page, 'Type', name)

const takeTemplate = (name: string) => async (page: Page) => {
  await button(page, 'Select template').click()
  await topDialog(page).getByText(name).click()
  // The button carries the template's name once it has been taken over. Going on sooner, the test
  // might fill in a form that the template is yet to change.
  await expect(button(page, /^Template: /)).toBeVisible()
}

/** Whoever has the right, and somebody who has not. */
const entries: [kind: string, address: string, take: (page: Page) => Promise<void>, ...logins: string[]][] = [
  ['repair order', '/repair/create/1/REPAIR', takeType('Light'), 'manager', 'reception'],
  ['guest request', '/guest/create/1/GUEST', takeType('Taxi'), 'manager', 'reception'],
  ['complaint', '/tmTool/complaints/create/1?type=TOOL1', takeType('Noise'), 'manager', 'reception'],
  ['task', '/tasks/create/1', takeTemplate('Count the linen stock'), 'manager', 'attendant'],
  ['news', '/news/create/1', takeTemplate('Menu of the week'), 'manager', 'supervisor'],
  ['idea', '/ideas/create/1', takeTemplate('Idea for guests'), 'manager', 'reception'],
  ['handover', '/handovers/create/1', takeTemplate('Front desk, end of shift'), 'manager', 'reception'],
]

// Seven kinds with two logins each make 14 tests, each with its login in the title.
for (const [kind, address, take, ...logins] of entries)
  for (const login of logins)
    test(`${kind}: the hotel keeps it closed, and so it stays when ${login} enters it`, async ({
      page,
      server,
    }) => {
      closeAll(server)
      await logIn(page, login, address)
      await take(page)
      const choice = page.getByRole('radiogroup', { name: 'Visibility' })
      if (login === 'manager') await expect(choice.getByRole('radio', { name: 'Private' })).toBeChecked()
      else await expect(page.getByText('Private', { exact: true })).toBeVisible()
      // `Number` turns the comparison into 1 or 0, so the choice must be there for the manager and
      // absent for the other login.
      await expect(choice).toHaveCount(Number(login === 'manager'))
      await titleField(page).fill('Mr Berger in 214')
      if (kind === 'complaint') await page.getByRole('textbox', { name: 'Guest name' }).fill('Mr Berger')
      if (kind === 'idea') {
        await page.getByRole('combobox', { name: 'Category' }).selectOption({ index: 1 })
        await pick(page, 'Recipients', 'Housekeeping')
      }
      await save(page)

      const { demo } = server
      // Somebody from the kitchen stands for a colleague who has nothing to do with the entry.
      const cook =
        membersOfZub(demo, ZUB.city).find(({ groupIDs }) => groupIDs.includes(GROUP.kitchen))?.ID ?? 0
      // An entry is either a task or a post, so both stores are searched by title. `[false]` asks
      // for exactly one entry that the cook cannot see: an empty list would mean nothing was
      // saved, and two values that it was saved twice.
      const isOpen = [
        ...tasksOf(demo)
          .filter(({ title }) => title === 'Mr Berger in 214')
          .map((task) => maySee(demo, task, cook)),
        ...postsOf(demo)
          .filter(({ title }) => title === 'Mr Berger in 214')
          .map((post) => mayRead(demo, post, cook)),
      ]
      expect(isOpen).toEqual([false])
    })

test('what the hotel closes while it is being entered is sent closed', async ({ page, server }) => {
  await logIn(page, 'reception', '/tmTool/complaints/create/1?type=TOOL1')
  await pick(page, 'Type', 'Noise')
  await titleField(page).fill('Mr Berger in 214')
  await page.getByRole('textbox', { name: 'Guest name' }).fill('Mr Berger')
  // The type has been picked while it was still open. The signal tells the page of the change, and
  // the entry goes on with another field, so closing must reach a form already in use.
  closeAll(server)
  signalChange(server.demo)
  await pick(page, 'Location', 'Lobby')
  await expect(page.getByText('Private', { exact: true })).toBeVisible()
  await save(page)
  expect(stored(server, 'Mr Berger in 214')).toMatchObject([{ isPublic: false }])
})

test('what was stored under a wrong type is closed with the right one', async ({ page, server }) => {
  const title = 'Waited 40 minutes for breakfast'
  const [complaint] = stored(server, title)
  if (!complaint) throw new Error('There is no such complaint')
  // Makes sure the complaint starts out open. Otherwise the last check would pass even if nothing
  // had changed.
  expect(complaint.isPublic).toBe(true)
  closeAll(server)
  await logIn(page, 'manager', `/tmTool/complaints/edit/${complaint.taskID}/0?type=TOOL1`)
  // `closeAll` changes types and templates but not this stored complaint. Picking the type again
  // is what brings its setting into the form.
  await pick(page, 'Type', 'Noise')
  await expect(page.getByRole('radio', { name: 'Private' })).toBeChecked()
  await save(page)
  expect(stored(server, title)).toMatchObject([{ isPublic: false }])
})
