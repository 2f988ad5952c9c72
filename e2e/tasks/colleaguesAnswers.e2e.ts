/*
 * Tests what happens when two members answer the same checklist item of a handover at nearly the
 * same time. The colleague is played by writing into the server's store, which the open page does
 * not notice until it next talks to the server. Additions such as notes and photos must join the
 * colleague's answer, whereas a tick, text or choice must not replace it before the member has
 * seen it. Each test gets the item, its address and its stored answer from one helper, opens the
 * page, and then slips the colleague's answer in between two steps.
 */
import type { Page } from '@playwright/test'
import { checklistOf, checklistsOf, instanceOf, type Answer } from '../../demo-server/checklists/store'
import { USER } from '../../demo-server/hotel/ids'
import { postsOf } from '../../demo-server/posts/store'
import type { DemoServer } from '../../demo-server/server'
import { awaitRequests } from '../support/awaitRequests'
import { button, topDialog } from '../support/locators'
import { bringLineBack, loseLine } from '../support/lostAnswer'
import { attachPhone } from '../support/phone/fakePhone'
import { expect, logIn, test } from '../support/test'

const POINT = 'Count the cash'
const WARNING = 'There was another response in the meantime. Please check before overwriting!'

/** A handover's checklist, which its author may change whoever has answered it. */
function handoverOf({ demo }: DemoServer) {
  // The handover and its item are the store's own objects. Tests change the item's kind through
  // them, and do so before the log-in so that the page loads it that way.
  const handover = postsOf(demo, 'handover').find(({ title }) => title.startsWith('Front desk, early'))
  const quest = checklistOf(demo, handover?.checklistID)?.quests.find((one) => one.quest === POINT)
  if (!handover || !quest) throw new Error('There is no such handover')
  const instance = instanceOf({ handoverID: handover.ID })
  const { answers } = checklistsOf(demo)
  return {
    quest,
    address: `/handover/detail/${handover.ID}`,
    // Searches again on each call, so it suits polling, and gives undefined until someone has
    // answered. The result is the stored object itself, and assigning to it changes what the
    // server holds.
    stored: () => answers.find((answer) => answer.instance === instance && answer.questID === quest.ID),
    // Adds an answer without telling any page. The given fields are spread last and win over the
    // defaults, so a caller can replace the manager as its author or set a state other than
    // 'unset'.
    answer(fields: Partial<Answer>): void {
      const by = { userID: USER.manager, activeUserID: USER.manager }
      // Times are kept in whole seconds: 1,500 milliseconds would become 1.
      const createTime = Math.floor(Date.now() / 1000)
      const blank = { state: 'unset', response: '', comment: '', meta: {} } as const
      answers.push({ instance, questID: quest.ID, ...by, createTime, ...blank, ...fields })
    },
  }
}

const options = (page: Page) => button(page, `Options for ${POINT}`)

async function choose(page: Page, name: string): Promise<void> {
  await options(page).tap()
  await button(topDialog(page), name).tap()
}

const PROBLEM = { state: 'problem', comment: 'The safe is locked' } as const
const READING = { state: 'done', response: '480' } as const
const number = { questType: 'measurement', response: 'number' } as const

// In the first case the note fills the empty comment beside the reading. In the second there is a
// comment already, and the note goes below it on a new line, so neither text is lost.
for (const [theirs, kind, answer, together] of [
  ['reading', number, READING, { ...READING, comment: 'Coins are short' }],
  ['note', {}, { comment: 'The safe is locked' }, { comment: 'The safe is locked\nCoins are short' }],
] as const)
  test(`a note goes to the ${theirs} that a colleague has given meanwhile`, async ({ page, server }) => {
    const handover = handoverOf(server)
    Object.assign(handover.quest, kind)
    await logIn(page, 'reception', handover.address)
    await choose(page, 'Add note')
    await topDialog(page).getByRole('textbox').fill('Coins are short')
    // The colleague answers after the note has been written and before it is saved, so the page
    // sends it without knowing of that answer.
    handover.answer(answer)
    await button(topDialog(page), 'Save').tap()
    await expect.poll(handover.stored).toMatchObject(together)
    await expect(page.getByText('Coins are short')).toBeVisible()
    // A note takes nothing away from the colleague, so no warning about overwriting may appear.
    await expect(page.getByText(WARNING)).toBeHidden()
  })

test('a photo goes to the problem that a colleague has reported meanwhile', async ({ page, server }) => {
  const phone = await attachPhone(page, { without: ['Dialog'] })
  const handover = handoverOf(server)
  await logIn(page, 'reception', handover.address)
  await choose(page, 'Add attachment')
  await button(topDialog(page), 'Take picture').tap()
  // The camera is already open at this point, so the photo comes back to an item that has changed
  // in the meantime.
  handover.answer(PROBLEM)
  await phone.takePicture({ name: 'safe.jpg', mimeType: 'image/jpeg', content: 'picture' })
  await expect(page.getByText('The safe is locked')).toBeVisible()
  await expect(page.getByText('safe.jpg')).toBeVisible()
  // State and comment must be unchanged, with a pool for the photo added to them.
  await expect.poll(handover.stored).toMatchObject({ ...PROBLEM, poolID: expect.any(Number) })
})

test('a photo that has arrived unheard is not missing, whatever a colleague has made of the answer since', async ({
  page,
  server,
}) => {
  const phone = await attachPhone(page, { without: ['Dialog'] })
  const alerts: string[] = []
  // With a listener in place the browser's dialogs have to be answered, or the page would stand
  // still. Their texts are kept to prove at the end that none came up.
  page.on('dialog', (alert) => {
    alerts.push(alert.message())
    void alert.accept()
  })
  const handover = handoverOf(server)
  await logIn(page, 'reception', handover.address)
  await loseLine(page, 'checklists/respond')
  await choose(page, 'Add attachment')
  await button(topDialog(page), 'Take picture').tap()
  await phone.takePicture({ name: 'safe.jpg', mimeType: 'image/jpeg', content: 'picture' })
  await expect(page.locator('.unsaved.queued')).toBeVisible()
  // Five seconds are added so that the colleague's change is clearly later than the photo, even if
  // both fall within the same second.
  const by = { activeUserID: USER.manager, createTime: Math.floor(Date.now() / 1000) + 5 }
  // The change is made to the answer that the photo has created, so the server already has the
  // photo while the page still shows it as queued.
  Object.assign(handover.stored() ?? {}, { ...PROBLEM, ...by })
  await bringLineBack(page)
  await expect(page.getByText(PROBLEM.comment)).toBeVisible()
  // Sending the photo blindly again would show it twice, and giving it up as missing would raise
  // an alert.
  await expect(page.getByText('safe.jpg')).toHaveCount(1)
  await expect(page.locator('.unsaved')).toHaveCount(0)
  expect(alerts).toEqual([])
})

test('only its author adds to what a colleague has answered, and others do once that is taken back', async ({
  page,
  server,
}) => {
  const handover = handoverOf(server)
  const by = { userID: USER.reception, activeUserID: USER.reception }
  const addition = button(topDialog(page), 'Add attachment')
  await logIn(page, 'manager', handover.address)
  await expect(options(page)).toBeVisible()
  // The answer is written by reception while the manager looks on, so the manager is not its
  // author.
  handover.answer({ ...PROBLEM, ...by })
  await options(page).tap()
  // The menu was opened before the answer had come.
  await expect(page.getByText('The safe is locked')).toBeVisible()
  await addition.tap()
  await expect(page.getByText('This subtask is taken by someone else.')).toBeVisible()

  await options(page).tap()
  // "Show history" is awaited first to be sure that the menu is drawn. Otherwise the missing entry
  // would prove nothing.
  await expect(button(topDialog(page), 'Show history')).toBeVisible()
  await expect(addition).toBeHidden()
  // Back to 'unset', the answer belongs to nobody and others may add to it. The page is reloaded
  // because a change in the store sends no news.
  Object.assign(handover.stored() ?? {}, { state: 'unset' })
  await page.reload()
  await options(page).tap()
  await expect(addition).toBeVisible()
})

const tick = (page: Page) => page.getByRole('checkbox', { name: POINT }).tap()
const type = async (page: Page, text: string) => {
  await page.getByRole('textbox', { name: POINT }).fill(text)
  await page.keyboard.press('Enter')
}
const pick = async (page: Page, option: string) => {
  await button(page, POINT).tap()
  await topDialog(page).getByText(option).tap()
}

// Each row gives the item's kind, the colleague's answer, the gesture that is made twice, and what
// must be stored after the second time. A tick on a reported problem takes it back, hence 'unset'
// and not 'done'.
for (const [own, kind, answer, act, replacement] of [
  ['tick', {}, PROBLEM, tick, { state: 'unset' }],
  ['reading', number, READING, (page: Page) => type(page, '450'), { response: '450' }],
  [
    'text',
    { response: 'required' },
    { state: 'done', response: 'All there' },
    (page: Page) => type(page, 'Two short'),
    { response: 'Two short' },
  ],
  [
    'choice',
    { response: 'select', meta: { selectOptions: ['Complete', 'Short'] } },
    { state: 'done', response: 'Short' },
    (page: Page) => pick(page, 'Complete'),
    { response: 'Complete' },
  ],
] as const)
  test(`a ${own} replaces what a colleague has answered only once that has been on show`, async ({
    page,
    server,
  }) => {
    const handover = handoverOf(server)
    Object.assign(handover.quest, kind)
    // The clock has to be replaced before the app starts, so that the app measures its delays by
    // it and the test can move time on.
    await page.clock.install()
    await logIn(page, 'reception', handover.address)
    await expect(options(page)).toBeVisible()
    handover.answer(answer)
    await act(page)
    // The first attempt was made without knowledge of the colleague's answer, so it brings up the
    // warning and leaves the store as it was.
    await expect(page.getByText(WARNING)).toBeVisible()
    expect(handover.stored()).toMatchObject(answer)

    // A tap just after a colleague's answer has come does not mean that.
    await awaitRequests(page)
    // Moving the clock by a second gets past the moment in which a tap is still ignored. The
    // second attempt is then taken as meant and replaces the answer.
    await page.clock.fastForward(1000)
    await act(page)
    await expect.poll(handover.stored).toMatchObject(replacement)
    await expect(page.getByText(WARNING)).toBeHidden()
  })
