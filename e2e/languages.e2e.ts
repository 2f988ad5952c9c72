/*
 * Runs the app in other languages against the demo server and reads what the page then shows. Most
 * tests write the language into a member's record in the server's state before the page starts,
 * and one changes it through the profile form instead. The last tests are generated from the
 * offered languages that have translations. They walk through one shared list of screens and look
 * for English lines that neither the language nor the hotel's own content accounts for.
 */
import { CALENDAR } from '../demo-server/calendar/calendars'
import { memberOf } from '../demo-server/hotel/hotel'
import { USER, ZUB } from '../demo-server/hotel/ids'
import { addTask } from '../demo-server/tasks/store'
import { keySet } from '../tools/texts/keySet'
import { isEnglish, type Language, offeredLanguages } from '../tools/texts/languages'
import { translationsOf } from '../tools/texts/translations'
import { linesOn, recordAnswers } from './support/answers'
import { holdNext } from './support/holdNext'
import { button, heading } from './support/locators'
import { chatPage, item, openScreen, work } from './support/screens'
import { expect, logIn, test } from './support/test'

const root = process.cwd()
/**
 * A language without translations gets no test, because englishTexts would then have nothing to
 * subtract and would count ordinary texts as left over.
 */
const translated = offeredLanguages(root).filter(
  (language) => !isEnglish(language.id) && translationsOf(root, language).size > 0,
)

test.describe('on a German phone', () => {
  test.use({ locale: 'de-DE' })

  test('the login speaks German', async ({ page }) => {
    await page.goto('/')
    await expect(heading(page, 'Anmelden')).toBeVisible()
  })
})

test('a language that is saved in the profile changes the open screen, however late it comes', async ({
  page,
}) => {
  await logIn(page, 'reception', `/settings/profileSettings?userID=${USER.reception}`)
  await page.getByText('Language and app').click()
  await page.getByLabel('Language', { exact: true }).selectOption('Deutsch')
  // The hold has to be in place before the save. The confirmation then appears in English while
  // the German texts are still on their way, and the same message has to turn German after the
  // release, without a reload.
  const german = await holdNext(page, '**/assets/de_DE*')
  await button(page, 'Save').click()
  await page.getByText('Your changes have been saved.').first().waitFor()
  await german.release()
  await expect(page.getByText('Ihre Änderungen wurden gespeichert.').first()).toBeVisible()
  await expect(page.locator('html')).toHaveAttribute('lang', 'de-DE')
  await expect(page.getByText('Language and app')).toHaveCount(0)
})

test("a start speaks the member's language before it has asked the server", async ({ page, server }) => {
  memberOf(server.demo, USER.manager).record.language = 'pt_PT.utf8.quivora'
  await logIn(page)
  // A handler that does nothing leaves the request pending for good. It is set after the login, so
  // the first start could still learn the language, and the reloaded page has to know it without
  // this answer.
  await page.route('**/user/sessionInfo.json', () => undefined)
  await page.reload()
  await expect(page.locator('html')).toHaveAttribute('lang', 'pt-PT')
})

test('a count is named also where the language puts it with one', async ({ page, server }) => {
  const { record } = memberOf(server.demo, USER.manager)
  record.language = 'fr_FR.utf8.quivora'
  await logIn(page)
  // French uses the singular for 0 as well as for 1. The pattern therefore asks for a word after
  // the 0 too, which would be absent if the text for one carried no number or name.
  const media = {
    name: 'chat media',
    address: chatPage('Rooms of the day', '/media'),
    shows: /^2 \D+, 0 \D+$/,
  }
  await openScreen(page, server.demo, media)

  record.language = 'ru_RU.utf8.quivora'
  // Computed in the page, so that noon is noon in the browser's time zone. Minutes, seconds and
  // milliseconds are set to zero, so the division gives whole seconds.
  const today = await page.evaluate(() => new Date().setHours(12, 0, 0, 0) / 1000)
  // Russian counts 21 with the form for one, which is why a single appointment would not be enough
  // here.
  for (let index = 0; index < 21; index++) {
    addTask(server.demo, {
      type: 'CALENDAR',
      zubID: ZUB.city,
      createrID: USER.manager,
      title: `Meeting ${index}`,
      deadline: today,
      appointment: { calendarID: CALENDAR.house, duration: 1800, isAllDay: false, hasParticipation: false },
    })
  }
  await page.reload()
  await page.goto('/#!/calendar')
  // The pattern takes any count from 21 to 29, so a few other appointments on the same day do no
  // harm.
  await expect(page.locator('[aria-current=date]')).toHaveAccessibleName(/, \D*2[1-9]\D*$/)
})

test('informal German addresses the reader so', async ({ page, server }) => {
  memberOf(server.demo, USER.manager).record.language = 'de_DE.utf8.quivora_du'
  // The clock has to be replaced before the app starts. Timers set earlier would run in real time,
  // and the jump of 31 seconds below would not reach them.
  await page.clock.install()
  await logIn(page, 'manager', '/tasks/create/1')
  await page
    .getByRole('main')
    .locator('textarea[aria-required=true], input[aria-required=true]')
    .first()
    .fill('Ficus')
  await page.clock.fastForward(31_000)
  await page.getByRole('banner').getByRole('button').first().click()
  // Whole words are asked for: "du", "dein" and "deine" match, while "deiner" or a "du" inside a
  // longer word does not.
  await expect(page.getByRole('dialog')).toHaveText(/\b(du|deine?)\b/i)
})

/**
 * The same `shows` is awaited in whichever language is set, so it has to be a text that the app
 * does not translate.
 */
const SCREENS = [
  { name: 'home', address: '/home', shows: 'took a guest request' },
  {
    name: 'repair order',
    address: item('/repair/detail', 'Water stain on the ceiling is spreading'),
    shows: 'Suite 403 lies on top.',
  },
  { name: 'room', address: work('housekeeping', '204'), shows: '204' },
  { name: 'chat', address: chatPage('Rooms of the day'), shows: '305 has no water pressure' },
  { name: 'calendar', address: '/calendar', shows: 'Fire safety training' },
]

/** The texts that are English only. */
function englishTexts(language: Language): string[] {
  // A text that the language uses itself is no sign of English. If "Chat" is also a translation,
  // it is dropped, and so is "OK", which lacks three letters in a row.
  const own = new Set([...translationsOf(root, language).values()].flatMap(({ value }) => value))
  const texts = [...keySet(root, language).values()].flatMap(({ value }) => value)
  return texts.filter((text) => /\p{L}{3}/u.test(text) && !own.has(text))
}

for (const language of translated) {
  test(`the main screens speak ${language.name}`, async ({ page, server }) => {
    memberOf(server.demo, USER.manager).record.language = language.id
    // Recording starts before the login so that the first answers are included. A line that came
    // from the server is excused later, even if it equals an English text.
    const answers = await recordAnswers(page)
    await logIn(page)
    await expect(page.locator('html')).toHaveAttribute('lang', language.tag)

    const english = new Set(englishTexts(language))
    for (const screen of SCREENS) {
      await openScreen(page, server.demo, screen)
      // What the hotel has written itself stays as it is.
      const leftOver = async () =>
        (await linesOn(page)).filter((text) => english.has(text) && !answers().includes(text))
      // Polled because texts can still change after the screen has appeared. Each try reads the
      // page anew, and a failure lists the lines left over under the screen's name.
      await expect.poll(leftOver, screen.name).toEqual([])
    }
  })
}
