/*
 * Lets a technician tick off two checklist steps while the manager edits the same task: one during
 * the edit, one after it is saved. The four tests cross a changed title or checklist with an edit
 * that does or does not store a draft on the way. Both answers must be in the store and still
 * ticked after a reload.
 */
import type { Page } from '@playwright/test'
import { embedChecklist } from '../../demo-server/checklists/store'
import { USER } from '../../demo-server/hotel/ids'
import type { DemoServer } from '../../demo-server/server'
import { tasksOf } from '../../demo-server/tasks/store'
import { addQuest, save, stored, titleField } from '../support/taskForm'
import { expect, logIn, test } from '../support/test'

const TITLE = 'Read the new fire safety instructions'

function answersBy({ demo }: DemoServer, memberID: number): number {
  // The task is looked up anew at each call and by the start of its title only, since one of the
  // edits shortens that title.
  const task = tasksOf(demo).find(({ checklistID, title }) => checklistID && title.startsWith('Read the new'))
  const { clResponses } = embedChecklist(demo, task?.checklistID, task ?? { taskID: 0, dayID: 0 })
  return clResponses.filter(({ userID, state }) => userID === memberID && state === 'done').length
}

const changes = {
  title: (form: Page) => titleField(form).fill('Read the new instructions'),
  checklist: (form: Page) => addQuest(form, /Subtask/, 'Ask what is unclear'),
}

for (const [changed, hasDraft] of [
  ['title', false],
  ['title', true],
  ['checklist', false],
  ['checklist', true],
] as const) {
  const edit = `an edit of the ${changed}${hasDraft ? ', with a draft,' : ''}`
  test(`answers given during and after ${edit} stay`, async ({ page, server, phoneOf }) => {
    const { taskID, dayID } = stored(server, TITLE)[0] ?? {}
    const colleague = await phoneOf('technician')
    await colleague.goto(`/#!/tasks/detail/${taskID}/${dayID}`)
    const during = colleague.getByRole('checkbox', { name: 'Read the instructions' })
    const afterwards = colleague.getByRole('checkbox', { name: 'Walk to the new assembly point once' })
    await expect(afterwards).toBeVisible()

    // Only the manager's page gets the artificial clock; the colleague's runs on in real time.
    await page.clock.install()
    await logIn(page, 'manager', `/tasks/edit/${taskID}/${dayID}/onlyMe`)
    await expect(titleField(page)).not.toHaveValue('')
    await changes[changed](page)
    if (hasDraft) {
      // The wait begins before the clock moves, or the answer could slip past it. The clock jumps
      // 61 seconds in all, 40 before the click into the title and 21 after it.
      const draft = page.waitForResponse('**/editTemplate_*')
      await page.clock.fastForward(40_000)
      await titleField(page).click()
      await page.clock.fastForward(21_000)
      await draft
    }
    await during.tap()
    await expect(during).toBeChecked()
    await save(page)
    await afterwards.tap()
    await expect(afterwards).toBeChecked()
    // The quest may have been replaced, so that the answer is sent twice.
    await expect.poll(() => answersBy(server, USER.technician)).toBe(2)

    await colleague.reload()
    await expect(during).toBeChecked()
    await expect(afterwards).toBeChecked()
  })
}
