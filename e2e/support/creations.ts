import type { Page } from '@playwright/test'
import { button, field, itemRow, rowButton, topDialog } from './locators'
import { pick, titleField } from './taskForm'
import { expect } from './test'
import { writes, type Write } from './writes'

export interface Creation extends Write {
  /** The words by which the new entry is known again. Without them it has no form of its own. */
  title?: string
  /** Where its kind is listed. */
  list?: RegExp
}

const textbox = (name: string) => (page: Page) => page.getByRole('textbox', { name, exact: true })

/** A form with a title, and what it needs besides. */
function titled(
  row: Pick<Write, 'name' | 'address' | 'endpoint'> & { title: string; list: RegExp },
  enter: (page: Page) => Promise<unknown>,
): Creation {
  return {
    ...row,
    login: 'manager',
    async enter(page) {
      await enter(page)
      await titleField(page).fill(row.title)
    },
    send: (page) => button(page, 'Send'),
    isKept: (page) => expect(titleField(page)).toHaveValue(row.title),
    isSaved: (page) => expect(page.getByRole('heading', { name: row.title })).toBeVisible(),
  }
}

const writeOf = (name: string, title: string, list: RegExp): Creation[] =>
  writes.filter((write) => write.name === name).map((write) => ({ ...write, title, list }))

/** Everything that a member makes anew, and that must not be there twice. */
export const creations: Creation[] = [
  ...writeOf('an item', 'Oil the gate', /#!\/tasks(\?|$)/),
  titled(
    {
      ...{ name: 'a repair order', address: '/repair/create/1/REPAIR', endpoint: 'tasks2/edit' },
      ...{ title: 'The flush runs on', list: /#!\/repair(\?|$)/ },
    },
    (page) => pick(page, 'Type', 'Toilet'),
  ),
  titled(
    {
      ...{ name: 'a guest request', address: '/guest/create/1/GUEST', endpoint: 'tasks2/edit' },
      ...{ title: 'A cot for the night', list: /#!\/guest(\?|$)/ },
    },
    (page) => pick(page, 'Type', 'Baby cot'),
  ),
  titled(
    {
      ...{ name: 'a complaint', address: '/tmTool/complaints/create/1?type=TOOL1', endpoint: 'tmTool1/edit' },
      ...{ title: 'The bill was wrong', list: /#!\/tmTool\/complaints(\?|$)/ },
    },
    async (page) => {
      await pick(page, 'Type', 'Billing')
      await textbox('Guest name')(page).fill('Ms Okafor')
    },
  ),
  ...writeOf('an appointment', 'Tasting for the chef', /#!\/calendar(\?|$)/),
  ...writeOf('a news post', 'The kitchen has a new oven', /#!\/news(\?|$)/),
  titled(
    {
      ...{ name: 'an idea', address: '/ideas/create/1', endpoint: 'ideas/save' },
      ...{ title: 'A shelf for the keys', list: /#!\/ideas(\?|$)/ },
    },
    async (page) => {
      await field(page, 'Category').selectOption({ index: 1 })
      await page.getByLabel('All members').check()
      await textbox('Text')(page).fill('By the door.')
    },
  ),
  titled(
    {
      ...{ name: 'a handover', address: '/handovers/create/1', endpoint: 'handover/create' },
      ...{ title: 'What is left for the night', list: /#!\/handovers(\?|$)/ },
    },
    async (page) => {
      await pick(page, 'Recipients', 'Marek Novak')
      await page.getByRole('radio', { name: 'Public' }).check()
      await textbox('Text')(page).fill('The lift is out.')
    },
  ),
  ...writeOf('an article', 'Folding towels', /#!\/handbooks(\?|$)/),
  ...writeOf('a moment', 'First snow on the terrace', /#!\/moments(\?|$)/),
  {
    ...{ name: 'an asset', login: 'manager', address: '/assets/create/1' },
    ...{ endpoint: 'assetManagement/save', title: 'Spare defibrillator', list: /#!\/assets(\?|$)/ },
    async enter(page) {
      await page.getByLabel(/^Name/).fill('Spare defibrillator')
      await button(page, /^Asset type/)
        .last()
        .tap()
      await rowButton(topDialog(page), 'Safety').tap()
      await rowButton(topDialog(page), 'Defibrillator').tap()
      await button(page, 'In stock').tap()
    },
    send: (page) => button(page, 'Save'),
    isKept: (page) => expect(page.getByLabel(/^Name/)).toHaveValue('Spare defibrillator'),
    isSaved: (page) => expect(itemRow(page, 'Spare defibrillator')).toHaveCount(1),
  },
  {
    ...{ name: 'a report', login: 'manager', address: '/statistics/repair' },
    endpoint: 'report/saveReportSchedule',
    async enter(page) {
      await page.getByRole('tab', { name: 'Scheduled' }).tap()
      await button(page.getByRole('main'), 'Schedule report').tap()
      await field(topDialog(page), 'Title of the report').fill('For the owners')
      await field(topDialog(page), 'E-mail address').fill('owners@hotel.example')
    },
    send: (page) => button(topDialog(page), 'Save'),
    isKept: (page) => expect(field(page, 'Title of the report')).toHaveValue('For the owners'),
    isSaved: (page) => expect(itemRow(page, 'For the owners')).toHaveCount(1),
  },
]
