import type { Locator, Page } from '@playwright/test'
import { checklistsOf } from '../demo-server/checklists/store'
import { button, topDialog } from './support/locators'
import { addressIn, item, minibar, post, work, type Screen } from './support/screens'
import { expect, test } from './support/test'
import { openWork, tab } from './support/works'

interface Field {
  address: Screen['address']
  /** What has to be tapped first. */
  taps?: (string | RegExp)[]
  label: string | RegExp
  /** A larger number is told to be too big. */
  max?: number
  /** Takes only whole numbers, from 0 on. */
  isCount?: true
  /** Takes so many decimals that "4,200" may mean either number. */
  asks?: true
  /** A time that may be missing. Any other stays as it was when its field is emptied. */
  isClearable?: true
}

const REPAIR_TYPE = ['Type', 'Water damage']

const numberFields: Record<string, Field> = {
  'the cost of an asset': {
    address: '/assets/create/1',
    taps: ['Purchase and life cycle'],
    label: 'Purchase cost',
  },
  'a meter reading': { address: '/asset/add/measurement/111', label: /^Value/ },
  'a conversion factor': { address: '/assets/edit/111', label: 'Conversion factor', asks: true },
  'a compensation': { address: '/tmTool/complaints/create/1', label: /^Compensation/ },
  'a field with limits': {
    address: '/repair/create/1/REPAIR',
    taps: REPAIR_TYPE,
    label: 'Affected area in m²',
    max: 50,
  },
  'the limit of a field': {
    address: '/repair',
    taps: ['Options', 'Manage data types', 'Custom fields', /^Affected area/],
    label: 'Maximum',
  },
  'a minibar count': { address: minibar('204'), label: 'Beer', max: 99, isCount: true },
}

const timeFields: Record<string, Field> = {
  'a deadline': { address: '/tasks/create/1', label: 'Time' },
  'the start of an appointment': { address: '/calendar/createApp/1', label: 'Time' },
  'a time of a custom field': {
    address: '/repair/create/1/REPAIR',
    taps: [...REPAIR_TYPE, 'Noticed at', 'Confirm'],
    label: 'Time',
  },
  'the time of a reading': { address: '/asset/add/measurement/111', label: 'Time' },
  'the time of a report': {
    address: '/reports/detail/1',
    taps: ['Edit'],
    label: /^Time/,
    isClearable: true,
  },
  'the time of a summary': {
    address: '/settings/emailSettings',
    taps: ['Daily summary'],
    label: 'Time',
  },
  'the end of a post': {
    address: post('/news/edit', 'Fire drill on Thursday'),
    taps: ['Limit validity', 'Valid until'],
    label: 'Time',
  },
}

const NO_NUMBER = 'Please enter a number'
const TOO_BIG = 'The number is too big!'
const NO_TIME = 'Please enter a time, such as 14:30'

/** What is typed, what it stands for, and how the phone shows it. */
type Typed = [text: string, number: number, shown: string]

const phones: Record<string, Typed[]> = {
  'en-US': [
    ['4,200', 4200, '4200'],
    ['4.2', 4.2, '4.2'],
    ['12,5', 12.5, '12.5'],
    ['4,200.50', 4200.5, '4200.5'],
  ],
  'de-DE': [
    ['4.200', 4200, '4200'],
    ['4,2', 4.2, '4,2'],
    ['12.5', 12.5, '12,5'],
    ['4.200,50', 4200.5, '4200,5'],
  ],
  'th-TH': [
    ['4,200', 4200, '4200'],
    ['๑๒.๕', 12.5, '12.5'],
    ['4,200.50', 4200.5, '4200.5'],
  ],
}

const times = ['14.30', '14,30', '14h30', '14 30', '1430', '2:30 pm', '๑๔.๓๐']

async function open(page: Page, address: string, { taps = [], label }: Field): Promise<Locator> {
  // Leaves the form before without its question.
  await page.goto('about:blank')
  await page.goto(`/#!${address}`)
  for (const name of taps) {
    const roles = ['button', 'switch', 'radio', 'tab'] as const
    const controls = roles.map((role) => page.getByRole(role, { name }))
    await controls
      .reduce((any, control) => any.or(control))
      .last()
      .tap()
  }
  return page.getByRole('textbox', { name: label, exact: true }).last()
}

/** The login speaks the phone's language. After it comes the member's own, which is English. */
async function logIn(page: Page): Promise<void> {
  await page.goto('/')
  await page.locator('input[name=username]').fill('manager')
  await page.locator('input[type=password]').fill('demo')
  await page.keyboard.press('Enter')
  await page.waitForURL(/#!\/home/)
}

/** What the field says of the text, or else how it shows what it has taken. */
async function enter(field: Locator, text: string): Promise<string> {
  await field.fill(text)
  await field.blur()
  const message = field.page().getByRole('alert').filter({ visible: true })
  return (await message.count()) ? message.first().innerText() : field.inputValue()
}

for (const [locale, numbers] of Object.entries(phones)) {
  test.describe(`on a phone in ${locale}`, () => {
    test.use({ locale })

    test('each field takes a number as it was meant, or says why not', async ({ page, server }) => {
      await logIn(page)
      for (const [name, numberField] of Object.entries(numberFields)) {
        const field = await open(page, addressIn(server.demo, numberField.address), numberField)
        const { max = Infinity, isCount, asks } = numberField
        for (const [text, number, shown] of numbers) {
          const mayBeEither = asks && /^\d+[.,]\d{3}$/.test(text)
          const refusal = isCount && !Number.isInteger(number) ? NO_NUMBER : number > max && TOO_BIG
          const expected = mayBeEither ? 'Do you mean 4200 or 4' : refusal || shown
          expect(await enter(field, text), `${name}: ${text}`).toContain(expected)
        }
        expect(await enter(field, '20 kg'), name).toContain(NO_NUMBER)
        expect(await enter(field, ''), name).toBe(isCount ? '0' : '')
      }
    })

    test('each field takes a time however it is written, or says that it is none', async ({
      page,
      server,
    }) => {
      await logIn(page)
      for (const [name, timeField] of Object.entries(timeFields)) {
        const field = await open(page, addressIn(server.demo, timeField.address), timeField)
        for (const text of times) {
          await enter(field, '8')
          expect(await enter(field, text), `${name}: ${text}`).toBe('14:30')
        }
        expect(await enter(field, ''), name).toBe(timeField.isClearable ? '' : '14:30')
        expect(await enter(field, 'noon'), name).toBe(NO_TIME)
      }
    })
  })
}

test('what a field cannot read is neither left nor drafted without a word', async ({ page }) => {
  await logIn(page)
  const time = await open(page, '/tasks/create/1', { address: '', label: 'Time' })
  await time.fill('noon')
  await button(page, 'Back').tap()
  await button(topDialog(page), 'Save draft').tap()
  await expect(page.getByText(NO_TIME)).toBeVisible()
  await expect(time).toBeFocused()
  await expect(time).toHaveValue('noon')
})

test('an answer or a count that its field cannot read is asked about, once, before it is left', async ({
  page,
  phoneOf,
  server: { demo },
}) => {
  const points = [...checklistsOf(demo).lists.values()].flatMap(({ quests }) => quests)
  for (const point of points)
    if (['Count the cash', 'Empty the bins'].includes(point.quest)) point.response = 'number'
  await logIn(page)
  const attendant = await phoneOf('attendant')
  const fields: [Page, Field][] = [
    [page, { address: item('/tasks/detail', 'Kitchen hygiene inspection'), label: 'Cold room' }],
    [page, { address: post('/handover/detail', 'Front desk, early to late shift'), label: 'Count the cash' }],
    [attendant, { address: work('housekeeping', '205'), label: 'Empty the bins' }],
    [attendant, { address: work('housekeeping', '207'), taps: [/^Minibar$/], label: 'Beer' }],
  ]
  for (const [phone, field] of fields) {
    const input = await open(phone, addressIn(demo, field.address), field)
    await input.fill('3 kg')
    await button(phone, 'Back').tap()
    await button(topDialog(phone), 'Discard').tap()
    await expect(input).toBeHidden()
  }
})

test('a tab does not take away what a field cannot read', async ({ phoneOf }) => {
  const page = await phoneOf('attendant')
  await openWork(page, 'Room 207')
  await tab(page, 'Minibar').tap()
  const count = page.getByRole('textbox', { name: 'Beer' })
  await count.fill('two')
  await tab(page, 'Cleaning').tap()
  await expect(count).toBeFocused()
  await expect(count).toHaveValue('two')
  await count.fill('2')
  await tab(page, 'Cleaning').tap()
  await expect(count).toBeHidden()
})

test('nothing is saved around a text that its field cannot read', async ({ page }) => {
  await logIn(page)
  const field = await open(page, '/asset/add/measurement/111', { address: '', label: /^Value/ })
  const save = button(page, 'Save')
  const sent = page.waitForRequest(/saveMeasurement/i)
  await field.fill('2 500 m³')
  await save.tap()
  await expect(page.getByText(NO_NUMBER)).toBeVisible()
  await expect(field).toBeFocused()

  await field.fill('2,500')
  await save.tap()
  expect((await sent).postDataJSON()).toMatchObject({ data: { value: 2500 } })
})
