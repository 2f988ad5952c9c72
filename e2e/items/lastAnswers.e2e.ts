/*
 * Checks what members are asked and told around the last answer of a checklist, for tasks, repair
 * orders, rooms and maintenance alike. Each row of KINDS adds an entry with a single point
 * straight to the demo server's state and gives its address; its other functions find the entry
 * again by that address, or by being the newest, and change it as a colleague would. The tests
 * then set such a change, or an answer that is held up, against what the member does on the
 * screen. Timing matters throughout: the clock is installed before the page loads, and requests
 * are held before the tap that sends them.
 */
import type { Page } from '@playwright/test'
import { checklistOf, checklistsOf, storeChecklist, type NewQuest } from '../../demo-server/checklists/store'
import { dayFromToday, now } from '../../demo-server/clock'
import { USER, ZUB } from '../../demo-server/hotel/ids'
import { checklistOfEntry } from '../../demo-server/housekeeping/checklists'
import { LABEL, labelID } from '../../demo-server/housekeeping/seed/setup'
import { housekeepingOf } from '../../demo-server/housekeeping/state'
import { changeStatus } from '../../demo-server/housekeeping/stateMachine'
import type { Demo } from '../../demo-server/state'
import { addTask, removeTask, tasksOf } from '../../demo-server/tasks/store'
import { audience, DEFAULT_OPTIONS } from '../../demo-server/tasks/task'
import { perform } from '../../demo-server/tasks/workflow'
import { holdNext } from '../support/holdNext'
import { button, commentForm } from '../support/locators'
import { attachPhone } from '../support/phone/fakePhone'
import { expect, logIn, test } from '../support/test'

const point = (quest: string, response: 'none' | 'required') =>
  ({ questType: 'quest', quest, response, meta: {} }) satisfies NewQuest

/**
 * The keys are also the names of the ways to answer in GIVE, which must find each point by exactly
 * these words.
 */
const POINTS = { ticked: point('Tidy up', 'none'), typed: point('What was missing?', 'required') }

type Answer = keyof typeof POINTS

const GIVE: Record<Answer, (page: Page) => Promise<void>> = {
  ticked: (page) => page.getByRole('checkbox', { name: 'Tidy up' }).tap(),
  typed: (page) => page.getByRole('textbox', { name: 'What was missing?' }).fill('A bulb'),
}

/**
 * Adds a task from the manager to the technician and gives the address of its screen: a repair
 * order with task ID 12 and day ID 3 gets /repair/detail/12/3. deleteTask and moveTask read the
 * two IDs back from that end.
 */
function taskWith(demo: Demo, type: 'TASK' | 'REPAIR', quests: NewQuest[], needsAcception = false): string {
  const checklist = storeChecklist(demo, { title: '', mode: 'alone', fixedOrder: false, flags: [], quests })
  const { taskID, dayID } = addTask(demo, {
    zubID: ZUB.city,
    type,
    title: 'Lift',
    createrID: USER.manager,
    realRecipients: audience([USER.technician]),
    options: { ...DEFAULT_OPTIONS, needsAcception },
    checklistID: checklist.ID,
  })
  return `/${type === 'TASK' ? 'tasks' : 'repair'}/detail/${taskID}/${dayID}`
}

/** A work that the member has begun, with nothing but this point to answer. */
function workWith(demo: Demo, variant: string, userID: number, quest: NewQuest): string {
  // Takes one of today's works as the demo hotel has them. Entries with labels are passed over,
  // since a label brings a checklist of its own and the work would then have more than one point.
  const work = housekeepingOf(demo).works.find(
    (one) =>
      one.routine.variant === variant &&
      one.userID === userID &&
      one.workStatus === 'open' &&
      one.day === dayFromToday(0) &&
      one.entries.every(({ labelIDs }) => !labelIDs.length),
  )
  const [entry] = work?.entries ?? []
  const checklist = work && entry && checklistOfEntry(demo, work, entry).checklist
  const stored = checklistOf(demo, checklist?.ID)
  if (!work || !stored) throw new Error('There is no such work')
  work.workStatus = 'in_progress'
  // Only the first point stays, and the new one is written over it in place, so it keeps the ID it
  // was stored with.
  stored.quests.splice(1)
  Object.assign(stored.quests[0] ?? {}, quest)
  return `/${variant}/detail/${work.ID}`
}

/** Gives the name of the new point. */
function extendTask(demo: Demo): string {
  // No address is needed here: the checklist stored last is taken to be that of the task just
  // added, so nothing may store another one in between.
  const store = checklistsOf(demo)
  const checklist = [...store.lists.values()].at(-1)
  if (!checklist) throw new Error('There is no checklist')
  // Counts up before use, so after point 7 the new one gets 8 and the store remembers 8 as the
  // last.
  const place = { ID: ++store.lastQuestID, checklistID: checklist.ID, formerQuestID: null, pos: 2 }
  checklist.quests.push({ ...point('Lock up', 'none'), ...place })
  return 'Lock up'
}

/**
 * The slash belongs to the comparison: without it, work 5 would also be found by an address that
 * ends in /15. As only the end counts, a full page URL does as well as a path.
 */
const workAt = (demo: Demo, address: string) =>
  housekeepingOf(demo).works.find(({ ID }) => address.endsWith(`/${ID}`))

/** The same by a label, which brings its own checklist. */
function extendWork(demo: Demo, address: string): string {
  workAt(demo, address)?.entries[0]?.labelIDs.push(labelID(ZUB.city, LABEL.cot))
  return 'Set up the cot'
}

function deleteTask(demo: Demo, address: string): void {
  // The last two parts are the IDs: /tasks/detail/12/3 gives 12 and 3.
  const [taskID = 0, dayID = 0] = address.split('/').slice(-2).map(Number)
  removeTask(demo, { taskID, dayID })
}

/** The work is for somebody else now. */
const passOn = (demo: Demo, address: string) =>
  Object.assign(workAt(demo, address) ?? {}, { userID: USER.manager })

/** A colleague completes it, or finds it wanting. */
const moveTask = (action: 'do' | 'reopen') => (demo: Demo, address: string) => {
  // Both IDs have to match, as a task is told apart by its day, too.
  const task = tasksOf(demo).find(({ taskID, dayID }) => address.endsWith(`/${taskID}/${dayID}`))
  if (!task) throw new Error('There is no such task')
  perform(task, { action, actorID: USER.manager })
}

/**
 * Goes through the state machine in the name of the supervisor, so it counts as a colleague's
 * change and not as the member's own. First 'done' and then 'open' leaves a work that looks
 * unfinished but has been completed in between.
 */
const moveWork = (status: 'done' | 'open') => (demo: Demo, address: string) => {
  const work = workAt(demo, address)
  if (!work) throw new Error('There is no such work')
  changeStatus(housekeepingOf(demo), work, status, { userID: USER.supervisor, createTime: now() })
}

/**
 * The login of a row must be the member to whom its add gives the entry, or the screen would offer
 * no step. What takeAway does differs: a task is deleted, while a work stays in the hotel and
 * merely changes hands.
 */
const KINDS = [
  {
    kind: 'a task',
    login: 'technician',
    add: (demo: Demo, quest: NewQuest) => taskWith(demo, 'TASK', [quest]),
    complete: 'Complete',
    extend: extendTask,
    takeAway: deleteTask,
    finish: moveTask('do'),
    reopen: moveTask('reopen'),
  },
  {
    kind: 'a repair order',
    login: 'technician',
    add: (demo: Demo, quest: NewQuest) => taskWith(demo, 'REPAIR', [quest]),
    complete: 'Complete',
    extend: extendTask,
    takeAway: deleteTask,
    finish: moveTask('do'),
    reopen: moveTask('reopen'),
  },
  {
    kind: 'a room',
    login: 'attendant',
    add: (demo: Demo, quest: NewQuest) => workWith(demo, 'housekeeping', USER.attendant, quest),
    complete: 'Clean',
    extend: extendWork,
    takeAway: passOn,
    finish: moveWork('done'),
    reopen: moveWork('open'),
  },
  {
    kind: 'maintenance',
    login: 'technician',
    add: (demo: Demo, quest: NewQuest) => workWith(demo, 'ppm', USER.technician, quest),
    complete: 'Done',
    extend: extendWork,
    takeAway: passOn,
    finish: moveWork('done'),
    reopen: moveWork('open'),
  },
]

/**
 * Looks only inside the group of steps, as a button of the same name may stand in a dialog.
 */
const step = (page: Page, name: string) =>
  button(page.getByRole('group', { name: /^(Status|Actions)$/ }), name)
const dialog = (page: Page) => page.getByRole('dialog').or(page.getByRole('alertdialog'))

for (const { kind, login, add, complete, extend, takeAway, finish, reopen } of KINDS) {
  for (const [answer, line] of [
    ['typed', 'good'],
    ['ticked', 'slow'],
  ] as const)
    test(`nobody is asked about ${kind} that they complete once its last point is ${answer}, on a ${line} line`, async ({
      page,
      server,
    }) => {
      await logIn(page, login, add(server.demo, POINTS[answer]))
      // On the slow line the answer to the tick is still held when the step is tapped, so
      // completing has to cope with a point whose answer has not arrived. On the good line there
      // is nothing to release.
      const reply = line === 'slow' ? await holdNext(page, '**/respond') : undefined
      await GIVE[answer](page)
      await step(page, complete).tap()
      await reply?.release()
      await expect(step(page, complete)).toHaveCount(0)
      await expect(dialog(page)).toHaveCount(0)
    })

  test(`whoever has ticked the last point of ${kind} is asked once they have written their comment`, async ({
    page,
    server,
  }) => {
    // Installed before the page loads, so that the app's timers run by the clock that the test
    // moves.
    await page.clock.install()
    await logIn(page, login, add(server.demo, POINTS.ticked))
    const reply = await holdNext(page, '**/respond')
    await GIVE.ticked(page)
    const comment = commentForm(page).getByRole('textbox')
    // The member is in the comment field before the answer arrives. That is what has to hold the
    // question back.
    await comment.tap()
    await reply.release()
    // Five seconds of page time pass with the field in use, and no question may come; after the
    // blur one second has to be enough for it.
    await page.clock.runFor(5000)
    await expect(dialog(page)).toHaveCount(0)
    await comment.blur()
    await page.clock.runFor(1000)
    await button(dialog(page), 'Yes').tap()
    await expect(step(page, complete)).toHaveCount(0)
    // The question was answered with Yes and must not come a second time.
    await expect(dialog(page)).toHaveCount(0)
  })

  test(`whoever has left ${kind} with its last point ticked is asked on coming back, unless it was reopened`, async ({
    page,
    server,
  }) => {
    const address = add(server.demo, POINTS.ticked)
    await page.clock.install()
    await logIn(page, login, address)
    const point = page.getByRole('checkbox', { name: 'Tidy up' })
    // Ticks the point and goes away unasked: the comment field is in use before the answer is let
    // through, so the question is still owed when the page changes.
    async function tickAndLeave(): Promise<void> {
      const reply = await holdNext(page, '**/respond')
      await point.tap()
      await commentForm(page).getByRole('textbox').tap()
      await reply.release()
      await page.goto('/#!/home')
      await expect(point).toBeHidden()
    }
    await tickAndLeave()
    // Finished and reopened, the entry looks as it did when the member left, with the point
    // ticked. The question belonged to the earlier round, though, and must not come up on the way
    // back.
    finish(server.demo, address)
    reopen(server.demo, address)
    await page.goto(`/#!${address}`)
    await expect(point).toBeChecked()
    await page.clock.runFor(5000)
    await expect(dialog(page)).toHaveCount(0)

    await point.tap()
    await expect(point).not.toBeChecked()
    await page.clock.runFor(1000)
    // The same once more, but nobody touches the entry meanwhile, so this time the question has to
    // come.
    await tickAndLeave()
    await page.goto(`/#!${address}`)
    await expect(dialog(page)).toContainText('be marked as done?')
  })

  // Both cases start with the question already on the screen and change the entry while the phone
  // is paused, so the app can only find out after it resumes.
  for (const isGone of [false, true])
    test(`the question whether ${kind} is done goes once ${isGone ? 'that has gone' : 'a colleague has finished it, and it was reopened'}`, async ({
      page,
      server,
    }) => {
      // Its own dialogs could not be taken off the screen.
      const phone = await attachPhone(page)
      await page.clock.install()
      const address = add(server.demo, POINTS.ticked)
      await logIn(page, login, address)
      await GIVE.ticked(page)
      await expect(dialog(page)).toContainText('be marked as done?')
      await phone.pause()
      if (isGone) takeAway(server.demo, address)
      else {
        finish(server.demo, address)
        reopen(server.demo, address)
      }
      // Ten minutes pass at one go, so timers that fell due in that time fire once at most.
      await page.clock.fastForward('10:00')
      await phone.resume()
      await expect(dialog(page)).toHaveCount(0)
      // If the entry was reopened, only the question goes and the point stays on the screen; if it
      // has gone, the point goes with it.
      await expect(page.getByRole('checkbox', { name: 'Tidy up' })).toHaveCount(isGone ? 0 : 1)
    })

  test(`whoever completes ${kind} that a colleague has finished is not asked about its open points`, async ({
    page,
    server,
  }) => {
    const address = add(server.demo, POINTS.ticked)
    await logIn(page, login, address)
    await expect(step(page, complete)).toBeVisible()
    // Done only when the step is on the screen, so the page still offers what the colleague has
    // already completed. The point is open as well, but the member must hear of the colleague and
    // not of the checklist.
    finish(server.demo, address)
    await step(page, complete).tap()
    await expect(dialog(page)).toContainText('Maybe someone already did it.')
    await button(dialog(page), 'OK').tap()
    await expect(step(page, complete)).toHaveCount(0)
  })

  for (const answer of [undefined, 'typed'] as const)
    test(`whoever completes ${kind} that has gone is asked nothing and told once, ${answer ?? 'not'} answered`, async ({
      page,
      server,
    }) => {
      const told: string[] = []
      // With a listener attached, Playwright leaves native dialogs to it, and the page would hang
      // until one is accepted.
      page.on('dialog', (alert) => {
        told.push(alert.message())
        void alert.accept()
      })
      // Without an answer the point to tick is added all the same, but nobody ticks it.
      await logIn(page, login, add(server.demo, POINTS[answer ?? 'ticked']))
      await expect(step(page, complete)).toBeVisible()
      takeAway(server.demo, page.url())
      if (answer) await GIVE[answer](page)
      await step(page, complete).tap()
      const absence = page.getByRole('alert').filter({ hasText: /^(Work|This entry was) not found/ })
      // The news may come as a native dialog or as an alert within the page. Both are added up, so
      // one of each would make 2 and fail.
      await expect.poll(async () => told.length + (await absence.count())).toBe(1)
      await expect(step(page, complete)).toHaveCount(0)
      await expect(dialog(page)).toHaveCount(0)
    })

  test(`what was added to ${kind} meanwhile is seen before that is completed`, async ({ page, server }) => {
    await logIn(page, login, add(server.demo, POINTS.ticked))
    const reply = await holdNext(page, '**/respond')
    await GIVE.ticked(page)
    // Added while the tick is still on its way. The screen knows a single point, which is ticked,
    // and would take the checklist for complete.
    const added = extend(server.demo, page.url())
    await reply.release()
    await step(page, complete).tap()
    await expect(dialog(page)).toContainText('Incomplete checklist')
    await button(dialog(page), 'Cancel').tap()
    // Cancelling must lead back to a screen that by now has the new point, so that it can be
    // answered.
    await expect(page.getByRole('checkbox', { name: added })).toBeVisible()
  })
}

test('whoever accepts a task that their first answer has started hears of no failure', async ({
  page,
  server,
}) => {
  // With both points in the list, the tick leaves one open, so the checklist is not yet complete
  // and no question is due.
  await logIn(page, 'technician', taskWith(server.demo, 'TASK', Object.values(POINTS), true))
  const reply = await holdNext(page, '**/respond')
  await GIVE.ticked(page)
  // Accept is tapped while the first answer is still held, so the two overlap. Pause shows that
  // the task is running afterwards.
  await step(page, 'Accept').tap()
  await reply.release()
  await expect(step(page, 'Pause')).toBeVisible()
  await expect(dialog(page)).toHaveCount(0)
})
