/*
 * Opens four kinds of items, has their content translated and looks for the marker "[Translated]"
 * before the words that say where each belongs. Showing the original must then remove every
 * marker.
 */
import { PLACE } from '../../demo-server/reference/locations'
import { tasksOf } from '../../demo-server/tasks/store'
import { button } from '../support/locators'
import { addressIn, item, post } from '../support/screens'
import { expect, logIn, test } from '../support/test'

for (const [name, address, words] of [
  [
    'a task',
    item('/tasks/detail', 'Prepare the suite for Mrs Lindqvist'),
    ['Suite 402', '4th floor', 'Arrivals'],
  ],
  ['an appointment', item('/calendar/detail', 'Fire safety training'), ['Conference room']],
  ['an idea', post('/ideas/detail', 'Refill bottles in place of small ones'), ['Sustainability']],
  ['an asset', '/assets/detail/101', ['Boiler', 'Back of house > Boiler room']],
] as const) {
  test(`${name} is translated with where it belongs`, async ({ page, server }) => {
    const training = tasksOf(server.demo).find(({ title }) => title === 'Fire safety training')
    // The training gets a place here, because its row in the table expects "Conference room" to be
    // translated.
    Object.assign(training ?? {}, { locationID: PLACE.conferenceRoom })
    await logIn(page, 'manager', addressIn(server.demo, address))
    await button(page, 'Translate content').click()
    // A word may stand in several places of the screen; the first one is enough.
    for (const word of words) await expect(page.getByText(`[Translated] ${word}`).first()).toBeVisible()
    await button(page, 'Show original').click()
    await expect(page.getByText('[Translated]')).toHaveCount(0)
  })
}
