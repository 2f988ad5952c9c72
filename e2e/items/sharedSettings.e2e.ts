import type { Locator, Page } from '@playwright/test'
import { awaitRequests } from '../support/awaitRequests'
import { button, topDialog } from '../support/locators'
import { addressIn, item, type Screen } from '../support/screens'
import { expect, logIn, test } from '../support/test'

interface Change {
  make: (form: Locator) => Promise<unknown>
  isMade: (form: Locator) => Promise<unknown>
}

const typed = (label: string | RegExp, text: string): Change => ({
  make: (form) => form.getByLabel(label).first().fill(text),
  isMade: (form) => expect(form.getByLabel(label).first()).toHaveValue(text),
})
const ticked = (role: 'switch' | 'checkbox', name: string): Change => ({
  make: (form) => form.getByRole(role, { name, exact: true }).check(),
  isMade: (form) => expect(form.getByRole(role, { name, exact: true })).toBeChecked(),
})
const chosen = (label: string, value: string): Change => ({
  make: (form) => form.getByLabel(label, { exact: true }).selectOption(value),
  isMade: (form) => expect(form.getByLabel(label, { exact: true })).toHaveValue(value),
})

const removed = (name: string): Change => ({
  make: (form) => form.getByRole('button', { name: `Remove ${name}` }).tap(),
  isMade: (form) => expect(form.getByText(name)).toHaveCount(0),
})

/** What is set up in a dialog, the taps that lead to it from a screen, and what each of two members changes in it. */
const settings: [
  name: string,
  address: Screen['address'],
  taps: [string, ...(string | RegExp)[]],
  changes: [Change, Change],
][] = [
  [
    'a cluster',
    '/analytics?type=member&area=1&areaKind=cluster',
    ['Options', /^Edit cluster/],
    [typed('Name', 'By the sea'), removed('Silberbucht Resort')],
  ],
  [
    'a repair type',
    '/repair',
    ['Options', 'Manage repair types', /^Plumbing/, 'Edit'],
    [typed('Name', 'Plumbing and pipes'), ticked('switch', 'Priority')],
  ],
  [
    'a data type',
    '/repair',
    ['Options', 'Manage data types', /^Lift fault/],
    [typed('Name', 'Lift fault, in detail'), ticked('checkbox', 'Source')],
  ],
  [
    'a handbook category',
    '/handbooks',
    ['Options', 'Manage categories', /^Kitchen/, 'Edit category'],
    [typed('Name', 'Kitchen and bar'), ticked('switch', 'Restrict edit access')],
  ],
  [
    'an asset type',
    '/assets',
    ['Options', 'Manage asset types', /^Safety/, 'Edit asset type'],
    [typed('Name', 'Safety first'), chosen('Data type', '4')],
  ],
  [
    'a label',
    '/housekeeping/overview',
    ['Options', 'Manage labels', /^Baby cot/],
    [typed('Name', 'Baby cot and blanket'), ticked('switch', 'Periodic task')],
  ],
  [
    'a report',
    '/reports/detail/1',
    ['Edit'],
    [typed('Title of the report', 'For the owners'), chosen('Repetition', 'daily')],
  ],
  [
    'a dashboard module',
    '/dashboard',
    ['Options', 'Edit dashboard', /^Edit module: Status repairs/],
    [typed('Title', 'Status repairs of the house'), chosen('Period', '90')],
  ],
  [
    'an announcement',
    item('/repair/detail', 'Treadmill belt slips'),
    ['Options', 'Show on home page'],
    [typed('Headline', 'Drill'), typed('Teaser', 'On Thursday')],
  ],
]

for (const [name, address, taps, changes] of settings) {
  test(`two members change ${name}, and both changes stay`, async ({ page, server, phoneOf }) => {
    const other = await phoneOf('manager')
    await logIn(page, 'manager')
    const save = async (phone: Page) => {
      await button(topDialog(phone), 'Save').tap()
      await expect(topDialog(phone).getByRole('button', { name: 'Save', exact: true })).toBeHidden()
    }
    async function open(phone: Page): Promise<void> {
      await phone.goto(`/#!${addressIn(server.demo, address)}`)
      await phone.reload()
      await awaitRequests(phone)
      await button(phone, taps[0]).first().tap()
      for (const tap of taps.slice(1)) await button(phone, tap).last().tap()
      await awaitRequests(phone)
    }
    await open(page)
    await open(other)
    await changes[0].make(topDialog(page))
    await changes[1].make(topDialog(other))
    await save(other)
    await save(page)
    await open(page)
    for (const { isMade } of changes) await isMade(topDialog(page))
  })
}
