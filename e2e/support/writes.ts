import type { Locator, Page } from '@playwright/test'
import { USER } from '../../demo-server/hotel/ids'
import { PICTURE } from './account'
import { button, commentForm, field, screenRows, statusStep } from './locators'
import { item, minibar, work, type Screen } from './screens'
import { pick } from './taskForm'
import { expect } from './test'
import { action, inDialog } from './works'

export interface Write extends Pick<Screen, 'name' | 'login' | 'address'> {
  endpoint: string
  /** Types, counts or chooses what must not get lost. */
  enter?: (page: Page) => Promise<unknown>
  /** The control that sends it. None where entering does. */
  send?: (page: Page) => Locator
  /** The control that tries again, where that is another one. */
  again?: (page: Page) => Locator
  /** Another step takes the place of `send` once the answer is there. */
  hasNextStep?: true
  /** The answer to the question that `send` raises. */
  confirm?: (page: Page) => Locator
  /** How a failure is told, where not by the error dialog. */
  told?: RegExp
  toldOfRefusal?: RegExp
  /** A failure is told by the phone's own alert. */
  alerts?: true
  isKept: (page: Page) => Promise<unknown>
  isSaved: (page: Page) => Promise<unknown>
}

type Find = (page: Page) => Locator

const shows = (text: string) => (page: Page) => expect(page.getByText(text).first()).toBeVisible()
const tap = (name: string) => (page: Page) => button(page, name)
const textbox = (name: string) => (page: Page) => page.getByRole('textbox', { name, exact: true })
const typed = (find: Find, text: string) => ({
  enter: (page: Page) => find(page).fill(text),
  isKept: (page: Page) => expect(find(page)).toHaveValue(text),
})

const stainRow = (page: Page) => screenRows(page).filter({ hasText: 'Water stain' })
const questField = textbox('Replace the worn part')

/** One of each kind of write. */
export const writes: Write[] = [
  {
    name: 'an item',
    login: 'manager',
    address: '/tasks/create/1',
    endpoint: 'tasks2/edit',
    async enter(page) {
      await pick(page, 'Recipients', 'Marek Novak')
      await textbox('Title')(page).fill('Oil the gate')
    },
    send: tap('Send'),
    alerts: true,
    isKept: (page) => expect(textbox('Title')(page)).toHaveValue('Oil the gate'),
    isSaved: (page) => expect(page.getByRole('heading', { name: 'Oil the gate' })).toBeVisible(),
  },
  {
    name: 'a comment',
    login: 'manager',
    address: item('/repair/detail', 'Television has no signal'),
    endpoint: 'comments/create',
    enter: (page) => commentForm(page).getByRole('textbox').fill('The cable is loose'),
    send: (page) => button(commentForm(page), 'Comment'),
    told: /Your comment was not sent/,
    async isKept(page) {
      await expect(commentForm(page).getByRole('textbox')).toHaveText('The cable is loose')
      // A second tap that had missed the button would have taken the focus away.
      await expect(commentForm(page).getByRole('textbox')).toBeFocused()
    },
    isSaved: (page) => expect(page.getByRole('listitem').getByText('The cable is loose')).toHaveCount(1),
  },
  {
    name: 'an upload',
    login: 'manager',
    address: '/repair/create/1/REPAIR',
    endpoint: 'attachement/add',
    async enter(page) {
      const chooser = page.waitForEvent('filechooser')
      await button(page, 'Upload file').tap()
      await (await chooser).setFiles(PICTURE)
    },
    again: tap('Send me.svg again'),
    told: /Internal Server Error|unexpected error|No Internet Connection/,
    isKept: shows('me.svg'),
    isSaved: (page) => expect(button(page, 'Crop me.svg')).toHaveCount(1),
  },
  {
    name: 'a checklist answer',
    login: 'technician',
    address: item('/repair/detail', 'Tap drips'),
    endpoint: 'checklists/respond',
    async enter(page) {
      await questField(page).fill('New cartridge')
      await page.keyboard.press('Enter')
    },
    again: tap('Retry sending'),
    told: /The answer could not be saved|Checklist not saved yet/,
    isKept: (page) => expect(questField(page)).toHaveValue('New cartridge'),
    async isSaved(page) {
      await expect(button(page, 'Retry sending')).toBeHidden()
      await page.reload()
      await expect(questField(page)).toHaveValue('New cartridge')
    },
  },
  {
    name: 'a status action',
    login: 'technician',
    address: item('/repair/detail', 'Water stain on the ceiling is spreading'),
    endpoint: 'tasks2/doAction',
    send: (page) => statusStep(page, 'Accept'),
    hasNextStep: true,
    isKept: shows('Not accepted'),
    isSaved: (page) => expect(page.getByRole('article').locator('header').first()).toContainText('Open'),
  },
  {
    name: 'a status action in a list',
    login: 'technician',
    address: '/repair',
    endpoint: 'tasks2/doAction',
    send: (page) => button(stainRow(page), 'Accept'),
    hasNextStep: true,
    isKept: (page) => expect(stainRow(page)).toContainText('Not accepted'),
    isSaved: (page) => expect(stainRow(page)).toContainText('Open'),
  },
  {
    name: 'a work status',
    login: 'attendant',
    address: work('housekeeping', '204'),
    endpoint: 'allocatedWork/status',
    send: (page) => action(page, 'Start cleaning'),
    hasNextStep: true,
    toldOfRefusal: /The change was not accepted/,
    isKept: shows('Cleaning pending'),
    isSaved: (page) => expect(action(page, 'Pause')).toBeEnabled(),
  },
  {
    name: 'a minibar charge',
    login: 'attendant',
    address: minibar('204'),
    endpoint: 'minibar/debitMinibarStock',
    ...typed((page) => page.getByRole('textbox', { name: 'Beer' }), '3'),
    send: tap('Submit consumption'),
    confirm: (page) => inDialog(page, 'Continue'),
    isSaved: shows('Booked'),
  },
  {
    name: 'a reading',
    login: 'technician',
    address: '/asset/add/measurement/111',
    endpoint: 'assetManagement/saveMeasurement',
    ...typed((page) => page.getByLabel(/^Value/), '1100'),
    send: tap('Save'),
    isSaved: shows('1,100.0 m³'),
  },
  {
    name: 'a profile',
    login: 'manager',
    address: `/settings/profileSettings?userID=${USER.manager}`,
    endpoint: 'user/changeUserSettings',
    ...typed((page) => field(page, 'Position'), 'Director'),
    send: (page) => button(page, 'Save').last(),
    told: /Something went wrong changing the settings|No Internet Connection/,
    isSaved: shows('Director · Management'),
  },
  {
    name: 'a dashboard module',
    login: 'manager',
    address: '/dashboard',
    endpoint: 'dashboard/editModule',
    async enter(page) {
      await button(page, 'Edit dashboard').tap()
      await button(page, 'Edit module: Status repairs').tap()
      await field(page, 'Title').fill('What is open')
    },
    send: tap('Save'),
    isKept: (page) => expect(field(page, 'Title')).toHaveValue('What is open'),
    isSaved: (page) => expect(page.getByRole('heading', { name: 'What is open' })).toBeVisible(),
  },
  {
    name: 'a cluster of properties',
    login: 'manager',
    address: '/analytics?type=member',
    endpoint: 'analytics/areaSave',
    async enter(page) {
      await expect(page.getByRole('heading', { name: 'Active members' })).toBeVisible()
      await button(page.getByRole('banner'), 'Options').tap()
      await button(page, 'New cluster').tap()
      await field(page, 'Name').fill('By the sea')
    },
    send: tap('Save'),
    isKept: (page) => expect(field(page, 'Name')).toHaveValue('By the sea'),
    isSaved: (page) => expect(page.getByRole('heading', { name: 'New cluster' })).toBeHidden(),
  },
  {
    name: 'an e-mail address',
    login: 'manager',
    address: '/settings/emailSettings',
    endpoint: 'user/changeEmail',
    async enter(page) {
      await field(page, 'E-mail').fill('helena@lindenkai.example')
      await field(page, 'Repeat e-mail').fill('helena@lindenkai.example')
    },
    send: tap('Save'),
    isKept: (page) => expect(field(page, 'Repeat e-mail')).toHaveValue('helena@lindenkai.example'),
    isSaved: shows('Your changes have been saved.'),
  },
]
