/*
 * Opens an item's edit form, changes a field there and a value on the server behind it, and saves,
 * so that the form meets a newer version. The cases pair the member's input with the colleague's
 * change and the words that the question must contain. One loop turns them into tests: it adds the
 * item, fills the form before the server changes, and confirms the question where one is expected.
 * Where both changes can stay, saving must close the form without asking.
 */
import type { Locator, Page } from '@playwright/test'
import { assetsOf } from '../../demo-server/assets/seed'
import { HOUR } from '../../demo-server/clock'
import { articlesOf } from '../../demo-server/handbook/store'
import { IDEA_CATEGORY } from '../../demo-server/posts/ideaCategories'
import { postsOf } from '../../demo-server/posts/store'
import type { Demo } from '../../demo-server/state'
import type { DemoTask } from '../../demo-server/tasks/task'
import { tasksOf } from '../../demo-server/tasks/store'
import { dataTypesOf } from '../../demo-server/types/dataTypes'
import { awaitRequests } from '../support/awaitRequests'
import { button, field } from '../support/locators'
import { expect, logIn, test } from '../support/test'
import { TITLE, wholeItems } from '../support/wholeItems'

/**
 * These helpers take their words first and the page later, so that a case can hold the finished
 * step before there is a page.
 */
const fill = (label: string, text: string) => (page: Page) => field(page, label).fill(text)
const choose = (label: string, option: string) => (page: Page) => field(page, label).selectOption(option)
const setTime = (name: string, time: string) => (page: Page) =>
  page.getByRole('group', { name, exact: true }).getByRole('textbox').fill(time)

const ofTask = (change: (task: DemoTask) => unknown) => (demo: Demo) =>
  tasksOf(demo)
    .filter(({ title }) => title === TITLE)
    .forEach(change)
const ofPost = (change: object) => (demo: Demo) =>
  Object.assign(postsOf(demo).find(({ title }) => title === TITLE) ?? {}, change)

/**
 * `mine` works through the form and `theirs` on the server's state, which is why one takes the
 * page and the other the demo.
 */
interface Case {
  item: string
  what: string
  /** The part of the form that hides the field. */
  fold?: string
  mine: (page: Page) => Promise<unknown>
  theirs: (demo: Demo) => unknown
  /** None where both changes stay. */
  asked: (string | RegExp)[]
}

/**
 * The two appointment cases belong together. The colleague moves the start by an hour to 16:00,
 * and the end follows to 17:30. A member who has set the start is asked about both, while one who
 * has set only the end is asked nothing.
 */
const cases: Case[] = [
  {
    item: 'a task',
    what: 'the priority',
    mine: (page) => page.getByRole('radio', { name: 'Low' }).check(),
    theirs: ofTask((task) => (task.priority = 'max')),
    asked: ['“Priority: Maximum”'],
  },
  {
    item: 'a task',
    what: 'the deadline',
    mine: setTime('Deadline', '10:15'),
    theirs: ofTask((task) => (task.deadline += HOUR)),
    asked: [/“Deadline: [^”]*16:00”/],
  },
  {
    item: 'a task',
    what: 'the deadline and the repetition',
    mine: setTime('Deadline', '10:15'),
    theirs: ofTask((task) => task.repeat && (task.repeat.rate = 3)),
    asked: ['“Repetition: every 3 weeks”'],
  },
  {
    item: 'a repair order',
    what: 'a field of the type',
    mine: fill('Error code', 'E18'),
    theirs: (demo) =>
      ofTask(({ eventID }) => {
        // Only the value 'E17' becomes 'E19', and other values of the task are passed on as they
        // are. The member enters 'E18', so both differ from the old code and from each other.
        const values = dataTypesOf(demo).values.get(eventID) ?? []
        dataTypesOf(demo).values.set(
          eventID,
          values.map((one) =>
            'stringValue' in one && one.stringValue === 'E17' ? { ...one, stringValue: 'E19' } : one,
          ),
        )
      })(demo),
    asked: ['“Error code: E19”'],
  },
  {
    item: 'a guest request',
    what: 'the place',
    mine: fill('Where exactly?', 'Right door'),
    theirs: ofTask((task) => (task.locExtra = 'Back door')),
    asked: [/“Location: [^”]*Bar, Back door”/],
  },
  {
    item: 'a complaint',
    what: 'the compensation',
    mine: fill('Compensation', '30'),
    theirs: ofTask((task) => (task.additionalFields.compensation = 50)),
    asked: ['“Compensation: 50”'],
  },
  {
    item: 'an appointment',
    what: 'the start',
    mine: setTime('Start', '08:00'),
    theirs: ofTask((task) => (task.deadline += HOUR)),
    asked: [/“Start: [^”]*16:00”/, /“End: [^”]*17:30”/],
  },
  {
    item: 'an appointment',
    what: 'the start and the end',
    mine: setTime('End', '18:00'),
    theirs: ofTask((task) => (task.deadline += HOUR)),
    asked: [],
  },
  {
    item: 'a news post',
    what: 'how long it holds',
    fold: 'Limit validity',
    mine: choose('Days', '4'),
    theirs: ofPost({ deactivateTime: 5 }),
    asked: ['“Limit validity: 5 days”'],
  },
  {
    item: 'an idea',
    what: 'the category',
    mine: choose('Category', 'Working together'),
    theirs: ofPost({ categoryID: IDEA_CATEGORY.green }),
    asked: ['“Category: Sustainability”'],
  },
  {
    item: 'an article',
    what: 'how often it is reviewed',
    fold: 'Review',
    mine: choose('Repeat', '14 days'),
    // Changes the articles one and all, so the one under test need not be looked up.
    theirs: (demo) => articlesOf(demo).forEach((article) => (article.reviewInterval = 30)),
    asked: ['“Repeat: 30 days”'],
  },
  {
    item: 'an asset',
    what: 'the first reading',
    mine: fill('Initial meter value', '13'),
    theirs: (demo) => assetsOf(demo).assets.forEach((asset) => (asset.counterValue = 14)),
    asked: ['“Initial meter value: 14”'],
  },
]

async function openFold(page: Page, name: string): Promise<void> {
  // The name is matched at its start only, as the button may say more after it. A fold that is
  // already open is left alone, since a tap would close it.
  const fold: Locator = button(page, new RegExp(`^${name}`))
  if ((await fold.getAttribute('aria-expanded')) === 'false') await fold.tap()
}

for (const { item, what, fold, mine, theirs, asked } of cases)
  test(`two members change ${what} of ${item}, and the second reads what would go`, async ({
    page,
    server,
  }) => {
    const whole = wholeItems.find(({ name }) => name === item)
    if (!whole) throw new Error(`There is no ${item}`)
    // `add` puts the item into the server's state and gives its address, so it has to run before
    // the page opens.
    await logIn(page, 'manager', whole.add(server.demo).address)
    await awaitRequests(page)
    if (fold) await openFold(page, fold)
    await mine(page)
    theirs(server.demo)
    await button(page, 'Save').tap()
    if (asked.length) {
      const question = page.getByRole('dialog', { name: 'Overwrite this?' })
      for (const words of asked) await expect(question).toContainText(words)
      // Counts the opening quotation marks, one for each value quoted: two for the moved
      // appointment. A value that is quoted beyond those expected makes the test fail.
      expect((await question.innerText()).match(/“/g)).toHaveLength(asked.length)
      await button(question, 'Overwrite').tap()
    }
    await expect(button(page, 'Save')).toHaveCount(0)
  })
