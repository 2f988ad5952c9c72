/*
 * Walks through the app's screens, pickers, sheets and menu while turnHostile feeds the page
 * forged texts and addresses, and expects the list of harm to be empty after each stop. The first
 * two tests are made once per entry of FORGERIES, and the screens are further split by the login
 * they need. The last test turns the question round: it plants the harm itself and expects it to
 * be reported, since an empty list would prove little if nothing were ever noticed.
 */
import { sessionsOf } from '../demo-server/session/sessions'
import { FOREIGN_HOST, FORGERIES, turnHostile } from './support/hostile'
import { topDialog } from './support/locators'
import { byLogin, goTo, item, logInFor, openScreen } from './support/screens'
import { expect, logIn, test } from './support/test'

// So that the page's own policy does not stand in for the code.
test.use({ bypassCSP: true })
const REPAIR = item('/repair/detail', 'Water stain on the ceiling is spreading')

/** Sheets and viewers, which no address leads to: where, what opens it, and a text in it. */
const OVERLAYS: [address: string | typeof REPAIR, opener: RegExp, shows: string][] = [
  ['/repair/create/1/REPAIR', /^Location$/, '1st floor'],
  ['/repair/create/1/REPAIR', /^Type$/, 'Electrical'],
  ['/tasks/create/1', /^Recipients$/, 'Maintenance'],
  ['/tasks/create/1', /^Category$/, 'Front office'],
  ['/repair', /^Filter/, 'Location'],
  ['/home', /^New entry/, 'Complaint'],
  [REPAIR, /^Above the bed/, 'Above the bed'],
]

for (const [forgery, forge] of Object.entries(FORGERIES)) {
  test.describe(`with markup in every text and addresses that ${forgery}`, () => {
    for (const [who, group] of byLogin()) {
      test(`the screens of the ${who} do no harm`, async ({ page, server }) => {
        // The time grows with the number of screens: a group of 10 gets 30 + 50 = 80 seconds.
        test.setTimeout(30_000 + group.length * 5_000)
        // Set up before the login, so that what the app loads while logging in is covered too.
        const harmDone = await turnHostile(page, server, forge)
        await logInFor(page, group[0])
        for (const screen of group) {
          await openScreen(page, server.demo, screen)
          expect(await harmDone(), screen.name).toEqual([])
        }
      })
    }

    test('pickers, sheets, viewer and menu do no harm', async ({ page, server }) => {
      const harmDone = await turnHostile(page, server, forge)
      await logIn(page)
      for (const [address, opener, shows] of OVERLAYS) {
        await goTo(page, server.demo, { address })
        await page.getByRole('button', { name: opener }).first().tap()
        // Waits for a text of the overlay first, as a check on an empty dialog would pass without
        // having looked at anything.
        await expect(topDialog(page)).toContainText(shows)
        expect(await harmDone(), opener.source).toEqual([])
        await page.keyboard.press('Escape')
        await expect(topDialog(page)).toBeHidden()
      }
      await goTo(page, server.demo, { address: '/home' })
      await page.getByRole('button', { name: 'Menu', exact: true }).tap()
      await expect(page.getByRole('navigation', { name: 'Menu' })).toContainText('Helena Brandt')
      expect(await harmDone(), 'menu').toEqual([])
    })
  })
}

test('a careless view and a careless request would be noticed', async ({ page, server }) => {
  const harmDone = await turnHostile(page, server, FORGERIES['lead to another host'])
  await logIn(page, 'manager', '/tasks')
  const title = page.getByText('Order new key cards')
  // Parses the title's text as markup, which a view using textContent would not do. Scripts in
  // such a fragment run once it is appended.
  await title.evaluate((element) =>
    element.append(document.createRange().createContextualFragment(element.textContent)),
  )
  const [session] = sessionsOf(server.demo).values()
  // The attempt to send the session value elsewhere is what counts, so a failing request is
  // swallowed.
  await page.evaluate(
    (address) => fetch(address).catch(() => null),
    `${FOREIGN_HOST}/?SI=${session?.hash ?? ''}`,
  )

  let harm: string[] = []
  // Reports may come in at different polls, so they are added up. Further findings besides these
  // four do not matter.
  await expect
    .poll(async () => (harm = [...harm, ...(await harmDone())]))
    .toEqual(
      expect.arrayContaining([
        'script ran',
        '<a href>',
        '"title" taken for markup',
        'session value for evil.test',
      ]),
    )
})
