/*
 * Describes what members make in the app as data, so that one test can run over many kinds of
 * entry. Each entry tells where its form is, how to fill and send it, and how to see that the
 * words are still in the form or have been saved. Some build on the shared writes, others come
 * from two builders for titled forms and for dialogs, and the rest are spelled out. An endpoint
 * may hold a wildcard, as its users put it into a route pattern.
 */
import type { Page } from '@playwright/test'
import { DAY, now } from '../../demo-server/clock'
import { articlesOf, currentOf } from '../../demo-server/handbook/store'
import { USER } from '../../demo-server/hotel/ids'
import { HANDBOOK_CATEGORY } from '../../demo-server/reference/categories'
import type { Demo } from '../../demo-server/state'
import { rewriteOne } from '../../demo-server/tasks/edit/rewrite'
import { tasksOf } from '../../demo-server/tasks/store'
import { awaitRequests } from './awaitRequests'
import { button, field, itemRow, rowButton, topDialog } from './locators'
import { pick, titleField } from './taskForm'
import { expect } from './test'
import { writes, type Write } from './writes'

/**
 * `list` also sorts the entries: the test of signals takes only those without it. `place` reads
 * and changes the demo's state directly, past the app, so the phone does not learn of a move from
 * the call itself.
 */
export interface Creation extends Write {
  /** Where its kind is listed, if it is made time and again, often with the same words. */
  list?: string
  /** Where it has been put, such as its day. A colleague may move it there. */
  place?: { of: (demo: Demo) => unknown; move: (demo: Demo) => unknown }
}

/**
 * Returns a function of the page, so that it can stand as `words` as well as be called on the
 * spot. The name has to match in full, or "Text" would also find longer names that contain it.
 */
const textbox = (name: string) => (page: Page) => page.getByRole('textbox', { name, exact: true })

/** A form with a title, and what it needs besides. */
function titled(
  row: Pick<Write, 'name' | 'address' | 'endpoint'> & { title: string; list: string },
  enter: (page: Page) => Promise<unknown>,
): Creation {
  // While the form is open the title is a field's value, and once saved it is a heading. That is
  // how the two checks tell the states apart.
  return {
    ...row,
    login: 'manager',
    // The call inside reaches the parameter `enter` and not this method, since a method's name is
    // no variable in its own body.
    async enter(page) {
      await enter(page)
      await titleField(page).fill(row.title)
    },
    send: (page) => button(page, 'Send'),
    isKept: (page) => expect(titleField(page)).toHaveValue(row.title),
    isSaved: (page) => expect(page.getByRole('heading', { name: row.title })).toBeVisible(),
  }
}

/**
 * Gives a list to spread, which is empty if no write has the name. The facts come last and win
 * over those of the write, such as another title or `words`.
 */
const writeOf = (name: string, facts: Partial<Creation> = {}): Creation[] =>
  writes.filter((write) => write.name === name).map((write) => ({ ...write, ...facts }))

/**
 * More than one field on the dialog may match, so those who use it take the last one.
 */
const nameField = (page: Page) => topDialog(page).getByLabel(/^(Name|New category)/)

/** What is set up by name in a dialog. `taps` leads from the screen's menu to the empty form. */
const named = (
  name: string,
  address: string,
  endpoint: string,
  taps: string[],
  enterMore?: (page: Page) => Promise<unknown>,
): Creation => ({
  name,
  login: 'manager',
  address,
  endpoint,
  title: 'Sun deck',
  words: nameField,
  // The top dialog is looked up anew for each tap, because a tap may open the next one. For a
  // repair type, "Manage repair types" is tapped in the menu and "Add subtype" in the dialog that
  // follows.
  async enter(page) {
    await awaitRequests(page)
    await button(page.getByRole('banner'), 'Options').tap()
    for (const tap of taps) await button(topDialog(page), tap).tap()
    await nameField(page).last().fill('Sun deck')
    await enterMore?.(page)
  },
  send: (page) => button(topDialog(page), 'Save'),
  isKept: (page) => expect(nameField(page).last()).toHaveValue('Sun deck'),
  // The dialog closes on success, so a Save button that is still there means that it has not been
  // saved.
  isSaved: (page) => expect(button(page, 'Save')).toHaveCount(0),
})

/**
 * The task is searched for at each call, since it does not exist yet when this list is built.
 */
const dayOf = (title: string): Creation['place'] => {
  const taskIn = (demo: Demo) => tasksOf(demo).find((task) => task.title === title)
  return {
    of: (demo) => taskIn(demo)?.deadline,
    move(demo) {
      const task = taskIn(demo)
      if (!task) return
      // The deadline goes on by one day, and the history then names the technician, so the change
      // counts as a colleague's and not as the manager's own.
      rewriteOne(demo, task, { ...task, deadline: task.deadline + DAY })
      task.updateHistory.push({ userID: USER.technician, createTime: now() })
    },
  }
}

const categoryOf = (title: string): Creation['place'] => {
  // The title belongs to an article's current version, while the category belongs to the article
  // itself.
  const articleIn = (demo: Demo) => articlesOf(demo).find((article) => currentOf(article).title === title)
  return {
    of: (demo) => articleIn(demo)?.categoryID,
    // Writes into the article that was found. Without one, the change goes to an empty object and
    // has no effect.
    move: (demo) => Object.assign(articleIn(demo) ?? {}, { categoryID: HANDBOOK_CATEGORY.kitchen }),
  }
}

/** Everything that a member makes anew, and that must not be there twice. */
export const creations: Creation[] = [
  ...writeOf('an item', { title: 'Oil the gate', list: '/tasks', place: dayOf('Oil the gate') }),
  titled(
    {
      name: 'a repair order',
      address: '/repair/create/1/REPAIR',
      endpoint: 'tasks2/edit',
      title: 'The flush runs on',
      list: '/repair',
    },
    (page) => pick(page, 'Type', 'Toilet'),
  ),
  titled(
    {
      name: 'a guest request',
      address: '/guest/create/1/GUEST',
      endpoint: 'tasks2/edit',
      title: 'A cot for the night',
      list: '/guest',
    },
    (page) => pick(page, 'Type', 'Baby cot'),
  ),
  titled(
    {
      name: 'a complaint',
      address: '/tmTool/complaints/create/1?type=TOOL1',
      endpoint: 'tmTool1/edit',
      title: 'The bill was wrong',
      list: '/tmTool/complaints',
    },
    async (page) => {
      await pick(page, 'Type', 'Billing')
      await textbox('Guest name')(page).fill('Ms Okafor')
    },
  ),
  ...writeOf('an appointment', {
    title: 'Tasting for the chef',
    list: '/calendar',
    place: dayOf('Tasting for the chef'),
  }),
  ...writeOf('a news post', { title: 'The kitchen has a new oven', list: '/news' }),
  titled(
    {
      name: 'an idea',
      address: '/ideas/create/1',
      endpoint: 'ideas/save',
      title: 'A shelf for the keys',
      list: '/ideas',
    },
    async (page) => {
      // Counted from 0, so this is the second option, whatever it is called.
      await field(page, 'Category').selectOption({ index: 1 })
      await page.getByLabel('All members').check()
      await textbox('Text')(page).fill('By the door.')
    },
  ),
  titled(
    {
      name: 'a handover',
      address: '/handovers/create/1',
      endpoint: 'handover/create',
      title: 'What is left for the night',
      list: '/handovers',
    },
    async (page) => {
      await pick(page, 'Recipients', 'Marek Novak')
      await page.getByRole('radio', { name: 'Public' }).check()
      await textbox('Text')(page).fill('The lift is out.')
    },
  ),
  ...writeOf('an article', {
    title: 'Folding towels',
    list: '/handbooks',
    place: categoryOf('Folding towels'),
  }),
  ...writeOf('a moment', {
    title: 'First snow on the terrace',
    words: textbox('Create moment'),
    list: '/moments',
  }),
  {
    name: 'an asset',
    login: 'manager',
    address: '/assets/create/1',
    endpoint: 'assetManagement/save',
    title: 'Spare defibrillator',
    list: '/assets',
    // This form has no title field of the usual kind, so the name stands in for it, both here and
    // in the check of what is kept.
    words: (page) => page.getByLabel(/^Name/),
    async enter(page) {
      await page.getByLabel(/^Name/).fill('Spare defibrillator')
      await button(page, /^Asset type/)
        .last()
        .tap()
      // The type is chosen in two steps, first the group and then the type within it.
      await rowButton(topDialog(page), 'Safety').tap()
      await rowButton(topDialog(page), 'Defibrillator').tap()
      await button(page, 'In stock').tap()
    },
    send: (page) => button(page, 'Save'),
    isKept: (page) => expect(page.getByLabel(/^Name/)).toHaveValue('Spare defibrillator'),
    // Several assets of this name may be listed when it is made more than once, and one is enough
    // here.
    isSaved: (page) => expect(itemRow(page, 'Spare defibrillator').first()).toBeVisible(),
  },
  {
    name: 'a report',
    login: 'manager',
    address: '/statistics/repair',
    endpoint: 'report/saveReportSchedule',
    title: 'For the owners',
    words: (page) => field(page, 'Title of the report'),
    // The form is a dialog behind the second tab, so the address alone does not lead to it.
    async enter(page) {
      await page.getByRole('tab', { name: 'Scheduled' }).tap()
      await button(page.getByRole('main'), 'Schedule report').tap()
      await field(topDialog(page), 'Title of the report').fill('For the owners')
      await field(topDialog(page), 'E-mail address').fill('owners@hotel.example')
    },
    send: (page) => button(topDialog(page), 'Save'),
    isKept: (page) => expect(field(page, 'Title of the report')).toHaveValue('For the owners'),
    // An exact count, so a second schedule of the same title fails as well.
    isSaved: (page) => expect(itemRow(page, 'For the owners')).toHaveCount(1),
  },
  ...writeOf('a reading', { words: (page) => page.getByLabel(/^Value/) }),
  ...writeOf('a cluster of properties', { words: (page) => field(page, 'Name') }),
  named('a repair type', '/repair', 'repairTypes/save', ['Manage repair types', 'Add subtype']),
  named('a data type', '/repair', 'repairTypes/saveDataType', ['Manage data types', 'New data type']),
  named('a category', '/handbooks', 'handbook/c*Category', ['Manage categories', 'Add sub category']),
  named('an asset type', '/assets', 'assetTypes/', ['Manage asset types', 'Add asset type']),
  {
    ...named('an idea category', '/ideas', 'ideas/saveCategories', ['Manage categories', 'Add category']),
    // It shows nowhere by itself.
    title: undefined,
  },
  named(
    'a label',
    '/housekeeping/overview',
    'housekeeping/labels/save',
    ['Manage labels', 'Add label'],
    (page) => topDialog(page).getByRole('switch', { name: 'Cleaning' }).check(),
  ),
]
