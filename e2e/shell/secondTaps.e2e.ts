/*
 * Checks two opposite demands on taps. The second half of a double tap must not hit what the first
 * half has brought up, and quick taps that are meant must each count. The cases in doubleTaps
 * become tests that tap one target twice and check the outcome twice, at once and after a wait.
 * Those in quickTaps run at two speeds and tap through a callback that measures the places first.
 * Two tests in between cover a thumb that keeps hitting one place and one that calmly takes the
 * next step. Most pauses are multiples of GAP_MS.
 */
import type { Locator, Page } from '@playwright/test'
import { messageField } from '../support/chat'
import { chooseOption } from '../support/dialogs'
import { button, statusStep, topDialog } from '../support/locators'
import { addressIn, chatPage, item, minibar, work, type Screen } from '../support/screens'
import { GAP_MS, placeOf, tapQuickly, tapTwice, type Place } from '../support/tapTwice'
import { attachFile, pick, stored, titleField } from '../support/taskForm'
import { expect, logIn, test } from '../support/test'

/**
 * One double tap. Fields left out get their defaults in the loop below: the manager, /home and a
 * pause of 2 * GAP_MS. Locators come from functions because the page exists only inside the test.
 * The outcome runs twice, so it must check and not act.
 */
interface Case {
  name: string
  login?: string
  address?: Screen['address']
  /** Brings the target before the member. */
  prepare?: (page: Page) => Promise<unknown>
  target: (page: Page) => Locator
  /** Between the taps, if they are slow. */
  pause?: number
  /** What the first half has done, and the second has not changed. */
  outcome: (page: Page) => Promise<unknown>
}

/**
 * Matches the remove buttons of photos and of the three recipients chosen below, so both removal
 * cases can share it.
 */
const removals = (page: Page) => button(page, /^Remove (.*svg|Marek.*|Amara.*|Jonas.*)$/)

/** Expects of each tap what it means. */
type QuickTaps = (page: Page, tap: (...targets: (Locator | Place)[]) => Promise<void>) => Promise<void>

const doubleTaps: Case[] = [
  {
    name: '"New entry" opens its sheet',
    target: (page) => button(page, 'New entry'),
    outcome: (page) => expect(topDialog(page)).toContainText('Repair order'),
  },
  {
    name: 'a kind of entry asks for the hotel',
    prepare: (page) => button(page, 'New entry').tap(),
    target: (page) => button(topDialog(page), 'Task'),
    // The hotel is still on offer, so the second half has not chosen one.
    outcome: (page) => expect(button(topDialog(page), /Silberbucht/)).toBeVisible(),
  },
  {
    name: '"Remove" of a photo leaves the next one',
    address: '/tasks/create/1',
    prepare: async (page) => {
      for (const name of ['1.svg', '2.svg', '3.svg']) await attachFile(page, name)
    },
    target: (page) => removals(page).first(),
    // Three photos less one. Had the second half hit the photo that moved up, one would be left.
    outcome: (page) => expect(removals(page)).toHaveCount(2),
  },
  {
    name: '"Remove" of a recipient leaves the next one',
    address: '/tasks/create/1',
    prepare: async (page) => {
      await button(page, 'Recipients').tap({ position: { x: 8, y: 8 } })
      for (const name of ['Marek Novak', 'Amara Okafor', 'Jonas Weller']) {
        // fill replaces the previous name, so each search starts afresh.
        await topDialog(page).getByRole('searchbox').fill(name)
        await topDialog(page).locator('button', { hasText: name }).first().tap()
      }
      await button(topDialog(page), /^Done/).tap()
    },
    target: (page) => removals(page).first(),
    outcome: (page) => expect(removals(page)).toHaveCount(2),
  },
  {
    name: '"Close" of the viewer does not go back',
    address: item('/repair/detail', 'Water stain on the ceiling is spreading'),
    prepare: (page) => button(page, 'Above the bed.svg').first().tap(),
    target: (page) => button(topDialog(page), 'Close'),
    outcome: async (page) => {
      await expect(topDialog(page)).toHaveCount(0)
      // The viewer is gone but its item is still there: the second half did not reach a control of
      // the screen below.
      await expect(page).toHaveURL(/detail/)
    },
  },
  {
    name: 'a level of a tree opens the next one',
    address: '/repair/create/1/REPAIR',
    prepare: (page) => button(page, 'Location').tap(),
    target: (page) => button(topDialog(page), '3rd floor'),
    // The sheet has gone down one level and stays open, so the second half has not picked anything
    // on the new level.
    outcome: (page) => expect(topDialog(page)).toContainText('Select this level'),
  },
  {
    name: '"Pass on" gives a room to nobody',
    login: 'attendant',
    address: work('housekeeping', '204'),
    prepare: (page) => button(page.getByRole('banner'), 'Options').tap(),
    target: (page) => button(topDialog(page), 'Pass on'),
    outcome: (page) =>
      expect(page.getByRole('dialog', { name: 'Pass on' }).locator('.list-row').first()).toBeVisible(),
  },
  {
    name: '"Accept" completes nothing, however slow it is',
    login: 'technician',
    address: item('/repair/detail', 'Water stain on the ceiling is spreading'),
    // Accepting brings up "Complete", which a late second half could hit. The pause is twice the
    // default, so a guard that covers just ordinary double taps would not be enough.
    target: (page) => statusStep(page, 'Accept'),
    pause: 4 * GAP_MS,
    outcome: (page) => expect(statusStep(page, 'Complete')).toBeVisible(),
  },
  {
    name: '"Accept" gives an invitation no other answer, however slow it is',
    login: 'technician',
    address: item('/calendar/detail', 'Fire safety training'),
    target: (page) => button(page, 'Accept'),
    pause: 4.5 * GAP_MS,
    outcome: async (page) => {
      await expect(page.getByText(/^You have accepted at/)).toBeVisible()
      // The answer is final for this thumb: the text tells of the acceptance and the button is
      // gone.
      await expect(button(page, 'Accept')).toHaveCount(0)
    },
  },
  {
    name: '"Take a break" does not end it, however slow it is',
    login: 'attendant',
    address: '/housekeeping',
    target: (page) => button(page, 'Take a break'),
    pause: 4 * GAP_MS,
    // "End break" takes over from "Take a break", and it must still be waiting to be tapped.
    outcome: (page) => expect(button(page, 'End break')).toBeVisible(),
  },
  {
    name: '"Send" leaves the focus in the text',
    address: chatPage('Summer party'),
    prepare: (page) => messageField(page).fill('On my way'),
    target: (page) => button(page, 'Send'),
    outcome: (page) => expect(messageField(page)).toBeFocused(),
  },
  {
    name: 'a checkpoint stays answered',
    login: 'technician',
    address: item('/repair/detail', 'Tap drips'),
    target: (page) => page.getByText('Shut off the water'),
    // A second toggle would clear the box again, so a checked box means that one tap counted.
    outcome: (page) => expect(page.getByRole('checkbox', { name: 'Shut off the water' })).toBeChecked(),
  },
  {
    name: 'a section stays folded',
    address: '/tasks',
    target: (page) => page.locator('.section-toggle button').first(),
    // The first half folds the section, and a second toggle would set the attribute back to true.
    outcome: (page) =>
      expect(page.locator('.section-toggle button').first()).toHaveAttribute('aria-expanded', 'false'),
  },
]

for (const {
  name,
  login = 'manager',
  address = '/home',
  prepare,
  target,
  pause = 2 * GAP_MS,
  outcome,
} of doubleTaps) {
  test(`double tap: ${name}`, async ({ page, server }) => {
    // An address may depend on the demo data, for instance on the ID behind a title, so it is
    // resolved against this test's own server.
    await logIn(page, login, addressIn(server.demo, address))
    await prepare?.(page)
    await tapTwice(page, target(page), pause)
    await outcome(page)
    // Whatever the second half has started would show by now.
    await page.waitForTimeout(5 * GAP_MS)
    await outcome(page)
  })
}

test('an impatient thumb on "Send" sends once, and does nothing to the entry that shows then', async ({
  page,
  server,
}) => {
  await logIn(page, 'technician', '/repair/create/1/REPAIR')
  await titleField(page).fill('Flush runs on')
  await pick(page, 'Type', 'Toilet')
  // Measured before the first tap, because the button goes away with its form. The later taps then
  // land on the same spot of whatever has replaced it.
  const send = await placeOf(button(page, 'Send'))
  await tapQuickly(page, Array<Place>(7).fill(send), 4 * GAP_MS)
  await expect(page).toHaveURL(/repair\/detail/)
  // "Accept" still being enabled, with no dialog open, shows that the remaining taps did not act
  // on the new entry.
  await expect(statusStep(page, 'Accept')).toBeEnabled()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  expect(stored(server, 'Flush runs on')).toHaveLength(1)
})

for (const pause of [600, 800]) {
  test(`a calm thumb takes the next step ${pause} ms after the first`, async ({ page, server }) => {
    await logIn(page, 'attendant', work('housekeeping', 'Gym')(server.demo))
    const place = await placeOf(button(page, 'Start cleaning'))
    // Taken before the first tap, so the time until "Clean" appears counts towards the pause. If
    // that takes 200 of 600 ms, 400 ms remain to wait, or 3 * GAP_MS if that is longer.
    const next = Date.now() + pause
    await tapQuickly(page, [place], 0)
    await button(page, 'Clean').waitFor()
    // A busy machine brings it late, and nobody taps what they have not seen.
    await page.waitForTimeout(Math.max(next - Date.now(), 3 * GAP_MS))
    await tapQuickly(page, [place], 0)
    // "Dirty" appears once "Clean" has been taken, so the second tap at the same place was not
    // swallowed.
    await expect(button(page, 'Dirty')).toBeVisible()
  })
}

/**
 * Keyed by the name of the test. Each entry prepares its screen with ordinary taps, makes the
 * quick ones through the callback, and checks that none was lost.
 */
const quickTaps: Record<string, { login: string; address: Screen['address']; taps: QuickTaps }> = {
  'five switches in a sheet': {
    login: 'manager',
    address: work('housekeeping', '204'),
    taps: async (page, tap) => {
      await chooseOption(page, 'Edit labels')
      const switches = topDialog(page).getByRole('switch')
      const areOn = () => switches.evaluateAll((all: HTMLInputElement[]) => all.map(({ checked }) => checked))
      const before = await areOn()
      await tap(...(await switches.all()).slice(0, 5))
      // The first five must each have flipped and the rest stayed: false, true becomes true,
      // false, and the sixth switch keeps its value.
      await expect.poll(areOn).toEqual(before.map((isOn, index) => (index < 5 ? !isOn : isOn)))
    },
  },
  '"+ + +" in the minibar': {
    login: 'attendant',
    address: minibar('204'),
    taps: async (page, tap) => {
      const beer = page.getByRole('group', { name: 'Beer' })
      // One button three times in a row, which a guard against double taps must not take for a
      // repeat.
      await tap(...Array<Locator>(3).fill(button(beer, 'Increase')))
      await expect(beer.getByRole('textbox')).toHaveValue('3')
    },
  },
  'the months of a calendar': {
    login: 'manager',
    address: '/tasks/create/1',
    taps: async (page, tap) => {
      await button(page, 'Deadline').tap()
      const title = topDialog(page).locator('.calendar-picker .title')
      // The title with "1 " in front of it parses as a date, whose month runs from 0 to 11.
      const month = async () => new Date(`1 ${await title.innerText()}`).getMonth()
      const before = await month()
      await tap(...Array<Locator>(3).fill(button(topDialog(page), 'Next')))
      // The remainder carries over the end of the year: from November, 10 + 3 is 13, which gives 1
      // for February.
      await expect.poll(month).toBe((before + 3) % 12)
    },
  },
  'checkpoints one below the other': {
    login: 'attendant',
    address: work('housekeeping', '204'),
    taps: async (page, tap) => {
      await page.getByRole('button', { name: 'Start cleaning' }).tap()
      const quests = ['Clean shower', 'Replace towels'].map((name) => page.getByRole('checkbox', { name }))
      await tap(...quests)
      for (const quest of quests) await expect(quest).toBeChecked()
    },
  },
  'the people of a new group chat': {
    login: 'reception',
    address: '/chat',
    taps: async (page, tap) => {
      for (const name of ['New chat', 'New group chat']) await page.getByRole('link', { name }).tap()
      const groups = [/^Front Office/, /^Kitchen/].map((name) => page.getByRole('checkbox', { name }))
      await tap(...groups)
      for (const group of groups) await expect(group).toBeChecked()
    },
  },
  'the digits of a PIN': {
    login: 'pin',
    address: '/home',
    taps: async (page, tap) => {
      // The lock comes up when the page starts anew.
      await page.reload()
      const lock = page.getByRole('dialog', { name: /to unlock/ })
      // The last digit opens it, and "Confirm" goes to whatever lies below.
      await tap(...['1', '2', '3', '4', 'Confirm'].map((key) => button(lock, key)))
      await expect(lock).toBeHidden()
      await page.waitForTimeout(5 * GAP_MS)
      await expect(page).toHaveURL(/#!\/home$/)
      await expect(page.getByRole('dialog')).toHaveCount(0)
    },
  },
  'a menu that is known by heart': {
    login: 'manager',
    address: work('housekeeping', '204'),
    taps: async (page, tap) => {
      const options = button(page.getByRole('banner'), 'Options')
      await options.tap()
      // The menu is opened once just to learn where the entry lies. It is passed on as a place,
      // because the entry does not exist when the quick taps are measured.
      const place = await placeOf(button(topDialog(page), 'Edit labels'))
      await button(topDialog(page), 'Close').tap()
      await tap(options, place)
      await expect(topDialog(page).getByRole('switch').first()).toBeVisible()
    },
  },
  'a box below a sheet that has just closed': {
    login: 'manager',
    address: '/tasks/create/1',
    taps: async (page, tap) => {
      const everybody = page.getByLabel('All members')
      await button(page, 'Recipients').tap()
      // Measured while the sheet is still open, as the tap on the box follows the one on "Close"
      // without time to look. The added 5 pixels lead inside its corner.
      const { x = 0, y = 0 } = (await everybody.boundingBox()) ?? {}
      await tap(button(topDialog(page), 'Close'), [x + 5, y + 5])
      await expect(everybody).toBeChecked()
    },
  },
}

for (const [name, { login, address, taps }] of Object.entries(quickTaps)) {
  // Each pair is the pause in milliseconds and the factor by which the processor is slowed.
  for (const [pause, slowdown] of [
    [250, 1],
    [300, 4],
  ] as const) {
    test(`quick taps: ${name}, ${pause} ms apart on a phone ${slowdown} times as slow`, async ({
      page,
      server,
    }) => {
      await logIn(page, login, addressIn(server.demo, address))
      const phone = await page.context().newCDPSession(page)
      await taps(page, async (...targets) => {
        // All places are measured before the first tap, so a locator must already be on the screen
        // when the callback is called. What appears later has to be given as a place. A locator is
        // told from a place by its waitFor method.
        const places: Place[] = []
        for (const target of targets) places.push('waitFor' in target ? await placeOf(target) : target)
        // Set after the measuring, so the preparation runs at full speed. It stays in force for
        // the checks that follow the taps.
        await phone.send('Emulation.setCPUThrottlingRate', { rate: slowdown })
        await tapQuickly(page, places, pause)
      })
    })
  }
}
