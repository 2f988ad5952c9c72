/*
 * Drives the places in the app where something that exists already can be edited. An entry of the
 * list says how its form is reached, which endpoint belongs to it and what can be changed there.
 * The order is `openSheet`, then `make` of a change on the form that `formOf` finds, then
 * `saveSheet`, then `isSaved`. No state is kept between these calls: what an undo needs is held by
 * the function that `make` gives back.
 */
import type { Locator, Page } from '@playwright/test'
import { USER } from '../../demo-server/hotel/ids'
import type { Demo } from '../../demo-server/state'
import { awaitRequests } from './awaitRequests'
import { button, rowButton, screenRows, topDialog } from './locators'
import { addressIn, chatPage, item, post, type Screen } from './screens'
import { expect } from './test'

/** Makes the change, and gives what takes it back. */
type Undo = () => Promise<unknown>
interface Change {
  make: (form: Locator) => Promise<Undo>
  /** What another member writes in the same place. */
  rival?: { make: (form: Locator) => Promise<unknown>; text: string }
  /**
   * Required, though it may be `undefined`, so that a change which cannot be read back from the
   * form has to say so outright, as `moved` does.
   */
  isMade: ((form: Locator) => Promise<unknown>) | undefined
}

/**
 * Swaps the last character for a 2: "By the sea" becomes "By the se2", and "1100" becomes "1102",
 * which is still a number. A text that ends in 2 would come out unchanged, and both members would
 * write the same.
 */
const rivalOf = (text: string) => `${text.slice(0, -1)}2`
/**
 * Inputs and text areas have a `value`. A rich text editor is an element without one, so its
 * visible text is read instead.
 */
const wordsIn = (field: Locator) =>
  field.evaluate((element: HTMLElement) => ('value' in element ? String(element.value) : element.innerText))
const written = (find: (form: Locator) => Locator, text: string): Change => ({
  async make(form) {
    const field = find(form)
    // Has to come before `fill`, which replaces all that the field holds.
    const former = await wordsIn(field)
    await field.fill(text)
    // The locator looks for its element again when the undo runs, so the app may have drawn the
    // field anew in between.
    return () => field.fill(former)
  },
  rival: { make: (form) => find(form).fill(rivalOf(text)), text: rivalOf(text) },
  // Reads again until the words match. `toHaveValue` would not do, as it refuses an element that
  // is no input, such as a rich text editor.
  isMade: (form) => expect.poll(() => wordsIn(find(form))).toBe(text),
})
/**
 * A label given as a string also matches in part and in any case, so "Name" would find "Group
 * name" too. The first match is taken.
 */
const typed = (label: string | RegExp, text: string) =>
  written((form) => form.getByLabel(label).first(), text)
/**
 * The control must be off at first. One that is on would be turned off by the tap, and `isMade`
 * would wait in vain for it to be checked. The undo is a second tap.
 */
const ticked = (role: 'switch' | 'checkbox', name: string | RegExp): Change => ({
  async make(form) {
    const control = form.getByRole(role, { name, exact: true })
    await control.tap()
    return () => control.tap()
  },
  isMade: (form) => expect(form.getByRole(role, { name, exact: true })).toBeChecked(),
})
/** `rival` is the option that another member takes, by its label. */
const chosen = (label: string, value: string, rival?: string, stored = value): Change => ({
  async make(form) {
    const field = form.getByLabel(label, { exact: true })
    // This is the value of the option, not its label. `selectOption` takes either, so the undo can
    // pass it back as it is.
    const former = await field.inputValue()
    await field.selectOption(value)
    return () => field.selectOption(former)
  },
  rival: rival
    ? { make: (form) => form.getByLabel(label, { exact: true }).selectOption(rival), text: rival }
    : undefined,
  // `stored` is for a choice that reads back under another value: the reminder is set with "time"
  // and is then expected to be "datetime".
  isMade: (form) => expect(form.getByLabel(label, { exact: true })).toHaveValue(stored),
})
const removed = (name: string, field: string): Change => ({
  async make(form) {
    await button(form, `Remove ${name}`).tap()
    return async () => {
      // The choice opens above the form, so the name is looked for in the top dialog and not in
      // `form`. Escape then closes it, which leaves the form on top for the next step.
      await button(form, field).press('Enter')
      await topDialog(form.page()).getByText(name).first().tap()
      await form.page().keyboard.press('Escape')
    }
  },
  // A form that has not drawn its entries yet would pass as well, so it must have loaded before
  // this is asked.
  isMade: (form) => expect(form.getByText(name)).toHaveCount(0),
})
/**
 * The undo taps the row that the item came from. With "Plumbing", "Electrical" and "Heating", one
 * member moves the type to Electrical, the other to Heating, and the undo goes back to Plumbing.
 */
const moved = (from: string, to: string, rival: string): Change => ({
  async make(form) {
    await rowButton(form, to).tap()
    return () => rowButton(form, from).tap()
  },
  rival: { make: (form) => rowButton(form, rival).tap(), text: rival },
  // What leads to it from the screen has changed, too.
  isMade: undefined,
})

export interface Sheet extends Pick<Screen, 'name' | 'address'> {
  /** What leads to it from the screen. None for a screen of its own. */
  taps: (string | RegExp | ((page: Page) => Locator))[]
  endpoint: string
  /** It belongs to an action of its item. */
  isAction?: true
  /** What can be changed in it. Two members change the first two at once. */
  changes: [Change, ...Change[]]
  /** The button that saves it, if not "Save". */
  save?: RegExp
  /** The answer to the question that saving it raises. */
  confirm?: string
}

/** All that changes something that is there already, but for the forms of items. */
export const sheets: Sheet[] = [
  {
    name: 'a cluster',
    address: '/analytics?type=member&area=1&areaKind=cluster',
    taps: ['Options', /^Edit cluster/],
    endpoint: 'analytics/areaSave',
    changes: [typed('Name', 'By the sea'), removed('Silberbucht Resort', 'Properties')],
  },
  {
    name: 'a repair type',
    address: '/repair',
    taps: ['Options', 'Manage repair types', /^Plumbing/, 'Edit'],
    endpoint: 'repairTypes/save',
    changes: [typed('Name', 'Plumbing and pipes'), ticked('switch', 'Priority')],
  },
  {
    name: 'the place of a repair type',
    address: '/repair',
    taps: ['Options', 'Manage repair types', /^Plumbing/, /^Dripping/, 'Options', 'Move type'],
    endpoint: 'repairTypes/save',
    changes: [moved('Plumbing', 'Electrical', 'Heating')],
    save: /^Move$/,
  },
  {
    name: 'a data type',
    address: '/repair',
    taps: ['Options', 'Manage data types', /^Lift fault/],
    endpoint: 'repairTypes/saveDataType',
    changes: [typed('Name', 'Lift fault, in detail'), ticked('checkbox', 'Source')],
  },
  {
    name: 'a custom field',
    address: '/repair',
    taps: ['Options', 'Manage data types', 'Custom fields', /^Source/],
    endpoint: 'repairTypes/editCustomField/*',
    changes: [typed('Name', 'Source of the fault'), ticked('switch', 'Required')],
  },
  {
    name: 'a handbook category',
    address: '/handbooks',
    taps: ['Options', 'Manage categories', /^Kitchen/, 'Edit category'],
    endpoint: 'handbook/changeCategory',
    changes: [typed('Name', 'Kitchen and bar'), ticked('switch', 'Restrict edit access')],
  },
  {
    name: 'an idea category',
    address: '/ideas',
    taps: ['Options', 'Manage categories'],
    endpoint: 'ideas/saveCategories',
    changes: [written((form) => form.getByRole('textbox').nth(1), 'Climate')],
  },
  {
    name: 'an asset type',
    address: '/assets',
    taps: ['Options', 'Manage asset types', /^Safety/, 'Edit asset type'],
    endpoint: '*/saveType',
    changes: [typed('Name', 'Safety first'), chosen('Data type', '4')],
  },
  {
    name: 'the place of an asset type',
    address: '/assets',
    taps: ['Options', 'Manage asset types', /^Safety/, /^Defibrillator/, 'Move asset type'],
    endpoint: '*/saveType',
    changes: [moved('Safety', 'Kitchen', 'Meters')],
    save: /^Move$/,
  },
  {
    name: 'a label',
    address: '/housekeeping/overview',
    taps: ['Options', 'Manage labels', /^Baby cot/],
    endpoint: 'housekeeping/labels/save',
    changes: [
      typed('Name', 'Baby cot and blanket'),
      ticked('switch', 'Periodic task'),
      chosen('Priority', '3', '10 (lowest)'),
    ],
  },
  {
    name: 'a report',
    address: '/reports/detail/1',
    taps: ['Edit'],
    endpoint: 'report/saveReportSchedule',
    changes: [typed('Title of the report', 'For the owners'), chosen('Repetition', 'daily', 'Yearly')],
  },
  {
    name: 'a dashboard module',
    address: '/dashboard',
    taps: ['Options', 'Edit dashboard', /^Edit module: Status repairs/],
    endpoint: 'dashboard/editModule',
    changes: [typed('Title', 'Status repairs of the house'), chosen('Period', '90', 'Last 60 days')],
  },
  {
    name: 'an announcement',
    address: item('/repair/detail', 'Treadmill belt slips'),
    taps: ['Options', 'Show on home page'],
    endpoint: 'home/editAnnouncement',
    changes: [typed('Headline', 'Drill'), typed('Teaser', 'On Thursday')],
  },
  {
    name: 'a memorized entry',
    address: '/memorized',
    // With a reminder it moves up.
    taps: [(page) => button(screenRows(page).filter({ hasText: 'Refill bottles' }), 'Options'), 'Edit'],
    endpoint: 'watchList/add/*',
    changes: [typed('Note', 'Ask the bar'), chosen('Reminder', 'time', undefined, 'datetime')],
  },
  {
    name: 'a poll',
    address: post('/news/detail', 'What shall we do for the staff party?'),
    taps: [(page) => button(page.getByRole('main'), 'Options').last(), 'Edit poll'],
    endpoint: 'poll/edit',
    changes: [typed('Question', 'Where shall we go?')],
  },
  {
    name: "an idea's state",
    address: post('/ideas/detail', 'Motion sensors for the corridor lights'),
    taps: ['Change status'],
    endpoint: 'ideas/submitNewStatus',
    changes: [written((form) => form.getByRole('textbox').first(), 'The stand is ordered')],
  },
  {
    name: 'a reading',
    address: '/assets/detail/111',
    taps: ['Edit measurement'],
    endpoint: 'assetManagement/modifyMeasurement',
    changes: [typed(/^Value/, '1100')],
    confirm: 'Edit',
  },
  {
    name: 'a compensation',
    address: item('/tmTool/complaints/detail', 'Charged twice for parking'),
    taps: ['Record compensation'],
    endpoint: 'tasks2/doAction',
    isAction: true,
    changes: [typed(/^Compensation/, '80')],
    save: /^Submit$/,
  },
  {
    name: 'a parked repair order',
    address: item('/repair/detail', 'Window handle is broken'),
    taps: ['Options', 'Park repair'],
    endpoint: 'tasks2/setSecondaryState',
    changes: [written((form) => form.getByRole('textbox').first(), 'It comes on Monday')],
    save: /^Park$/,
  },
  {
    name: 'the participants of a chat',
    address: chatPage('Heads of department', '/recipient-selection?networkFilter=1'),
    taps: [],
    endpoint: 'chat/*/edit/recipients',
    changes: [ticked('checkbox', /^Kitchen/), ticked('checkbox', /^Service/)],
    save: /^Confirm participants/,
    confirm: 'Continue',
  },
  {
    name: 'the name of a group',
    address: chatPage('Heads of department', '/edit'),
    taps: [],
    endpoint: 'chat/*/edit/name',
    changes: [typed('Group name', 'Heads')],
  },
  {
    name: 'a profile',
    address: `/settings/profileSettings?userID=${USER.technician}`,
    taps: [],
    endpoint: 'user/changeUserSettings',
    changes: [typed('Position', 'Chief engineer'), typed('Department', 'Pool')],
  },
]

/** The sheet, or the screen. */
export const formOf = (page: Page, { taps }: Sheet): Locator =>
  taps.length ? topDialog(page) : page.getByRole('main')

/** Opens it as the server has it. */
export async function openSheet(page: Page, demo: Demo, { address, taps }: Sheet): Promise<void> {
  // Going to an address that differs only after the "#" does not load the page again. The blank
  // page in between forces a full load, so nothing that the app held in memory survives.
  await page.goto('about:blank')
  await page.goto(`/#!${addressIn(demo, address)}`)
  await awaitRequests(page)
  for (const [index, tap] of taps.entries()) {
    const controls =
      typeof tap === 'function' ? tap(page) : button(page, tap).or(page.getByRole('tab', { name: tap }))
    // The first tap takes the first match on the screen, the later ones the last match, since what
    // has opened on top comes later in the page. On the way to the place of a repair type,
    // "Options" is tapped at index 0 and again at index 4, where the one of the screen would be
    // wrong.
    await (index ? controls.last() : controls.first()).tap()
  }
  await awaitRequests(page)
}

/**
 * Ends with the last tap and does not wait for the server's answer.
 */
export async function saveSheet(page: Page, sheet: Sheet): Promise<void> {
  await button(formOf(page, sheet), sheet.save ?? 'Save')
    .last()
    .tap()
  // The question lies above the form, also where the form is the screen itself: for the
  // participants of a chat, "Confirm participants" is tapped in the main part of the page, and
  // "Continue" in the dialog.
  if (sheet.confirm) await button(topDialog(page), sheet.confirm).tap()
}

/** Waits until it has gone. */
export const isSaved = (page: Page, { save = /^Save$/ }: Sheet) => expect(button(page, save)).toHaveCount(0)
