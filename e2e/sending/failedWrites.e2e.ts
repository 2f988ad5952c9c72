import type { Locator, Page, Route } from '@playwright/test'
import { creations } from '../support/creations'
import { chooseOption } from '../support/dialogs'
import { button, field, heading, screenRows, statusStep, topDialog } from '../support/locators'
import { hearOfLostAnswer, loseAnswer, lostAnswer, sayItIsNew, sentQuestion } from '../support/lostAnswer'
import { addressIn, item, post } from '../support/screens'
import { expect, logIn, test } from '../support/test'
import { writes, type Write } from '../support/writes'

const FAULTS: Record<string, (route: Route) => Promise<void>> = {
  'a 500': (route) => route.fulfill({ status: 500, json: {} }),
  'a refusal': (route) => route.fulfill({ json: { success: false } }),
  'a dropped connection': (route) => route.abort(),
}

test.beforeEach(({ page }) => page.clock.install())

/**
 * The app takes no tap on what has just come under the finger, and its bottom navigation returns a moment after typing
 * has ended. Members look at what is there for longer than that.
 */
async function lookAt(page: Page, shown: Locator): Promise<void> {
  await expect(shown).toBeVisible()
  await page.clock.runFor(1500)
}

async function hearAnswerIsLost(page: Page, outcome: Parameters<typeof hearOfLostAnswer>[1]): Promise<void> {
  await lookAt(page, lostAnswer(page))
  await hearOfLostAnswer(page, outcome)
}

/** Of a form the lost answer comes first: the question after it takes the finger away from "Send". */
const faultsFor = (write: Write) =>
  isForm(write) ? Object.entries(FAULTS).toReversed() : Object.entries(FAULTS)

/** Where the control comes to rest. */
async function restingBox(control: Locator) {
  const boxes: Awaited<ReturnType<Locator['boundingBox']>>[] = []
  const isAtRest = async () => {
    boxes.push(await control.boundingBox())
    return boxes.length > 1 && boxes.at(-1)?.y === boxes.at(-2)?.y
  }
  await expect.poll(isAtRest, { intervals: [50] }).toBe(true)
  const box = boxes.at(-1)
  if (!box) throw new Error('The control has gone')
  return box
}

/** Two taps on one spot, whatever lies there by the time of the second. */
async function doubleTap(page: Page, control: Locator): Promise<void> {
  await lookAt(page, control)
  await control.tap({ trial: true })
  const box = await restingBox(control)
  for (let tap = 0; tap < 2; tap++) await page.touchscreen.tap(box.x + box.width / 2, box.y + box.height / 2)
}

/** Taps again as soon as another button has come to stand where the control is, and expects it to take no notice. */
async function watchSpot(page: Page, control: Locator): Promise<() => Promise<void>> {
  const box = await restingBox(control)
  // In the middle of "Accept", "Complete" and its "⋮" would meet.
  const spot = { x: box.x + box.width / 2 - 8, y: box.y + box.height / 2 }
  const name = await control.innerText()
  const follower = () =>
    page.evaluate(({ x, y }) => {
      // Between two steps, the row itself lies there.
      const button = document.elementFromPoint(x, y)?.closest<HTMLButtonElement>('button:not(.title)')
      return { name: button?.innerText, isReady: !button?.ariaDisabled && !button?.ariaBusy }
    }, spot)
  let next: string | undefined
  const isAnother = async () => {
    next = (await follower()).name
    return ![undefined, name].includes(next)
  }

  return async () => {
    await expect.poll(isAnother, { intervals: [20] }).toBe(true)
    await page.touchscreen.tap(spot.x, spot.y)
    await expect.poll(follower, 'the next step is still there').toEqual({ name: next, isReady: true })
  }
}

/** The forms say that what they sent may have been saved. */
const isForm = (write: Write) => write.isForm ?? creations.some(({ name }) => name === write.name)

const failureDialog = (page: Page) => page.getByRole('dialog', { name: 'Action Failure' })

/** Lets the request fail, waits until the member has been told, and puts the message away as they would. */
async function failAndHear(
  page: Page,
  write: Write,
  fault: string,
  fail: () => Promise<void>,
): Promise<void> {
  if (fault === 'a dropped connection' && (write.isAction || isForm(write))) {
    await fail()
    return hearAnswerIsLost(page, write.isUnlisted || write.isAction ? 'done' : 'saved')
  }
  const text = write.told
  if (write.alerts) {
    const [alert] = await Promise.all([page.waitForEvent('dialog'), fail()])
    expect(alert.message()).toContain('failed')
    return alert.accept()
  }
  const message = text ? page.getByText(text) : failureDialog(page)
  await expect(message).toBeHidden()
  await fail()
  await lookAt(page, message)
  if (!text) await button(message, 'OK').tap()
}

/** Holds the write's requests back, and gives each of them to whoever has attempted it. */
async function holdRequests(page: Page, write: Write) {
  const waiting: Route[] = []
  await page.route(`**/${write.endpoint}`, (route) => void waiting.push(route))

  const take = async (): Promise<Route> => {
    const settle = async () => {
      // What was lost on its way to the server is not among the newest entries.
      if (await sentQuestion(page).isVisible()) {
        await lookAt(page, sentQuestion(page))
        await sayItIsNew(page)
      }
      return waiting.length
    }
    await expect.poll(settle, 'requests under way').toBe(1)
    const route = waiting.pop()
    if (!route) throw new Error('Nothing was sent')
    return route
  }

  return {
    waiting,
    take,
    /** The request is held until both taps are through, as on a slow network. */
    attempt: async (control: Locator | undefined): Promise<Route> => {
      if (write.confirm) await control?.tap()
      const last = write.confirm?.(page) ?? control
      if (last) {
        await doubleTap(page, last).catch((failure: unknown) => {
          // On a busy machine the app can be the first to send a message again.
          if (!waiting.length) throw failure
        })
      }
      return take()
    },
  }
}

for (const write of writes.filter(({ isLikeAnother }) => !isLikeAnother)) {
  test(`${write.name}: outlasts every failure, and is sent once for a double tap`, async ({
    page,
    server,
  }) => {
    await logIn(page, write.login, addressIn(server.demo, write.address))
    const { waiting, attempt } = await holdRequests(page, write)
    await write.settle?.(server.demo)
    await write.enter?.(page)

    let control = write.send?.(page)
    for (const [name, fault] of faultsFor(write)) {
      await test.step(name, async () => {
        const route = await attempt(control)
        await failAndHear(page, write, name, () => fault(route))
        await write.isKept(page)
        // A second tap that had missed the button would have taken the focus away.
        if (write.keepsFocus) await expect(write.keepsFocus(page)).toBeFocused()
        expect(waiting).toHaveLength(0)
      })
      control = (write.again ?? write.send)?.(page)
    }

    const route = await attempt(control)
    const secondTap = write.hasNextStep && control ? await watchSpot(page, control) : undefined
    await route.continue()
    await secondTap?.()
    await write.isSaved(page)
    await expect(page.getByRole('dialog').or(page.getByRole('alertdialog'))).toHaveCount(0)
    expect(waiting).toHaveLength(0)
  })
}

for (const [title, address, list, endpoint] of [
  ['Tap drips', item('/repair/detail', 'Tap drips'), '/repair', 'tasks2/delete'],
  [
    'Umbrellas to borrow at the door',
    post('/ideas/detail', 'Umbrellas to borrow at the door'),
    '/ideas',
    'ideas/delete/*',
  ],
] as const) {
  test(`${title}: has gone, although the answer to its deletion was lost`, async ({ page, server }) => {
    await logIn(page, 'manager', address(server.demo))
    await expect(heading(page, title)).toBeVisible()
    await loseAnswer(page, endpoint)
    await chooseOption(page, 'Delete')
    await button(topDialog(page), 'Delete').tap()
    await expect(page).toHaveURL(new RegExp(`#!${list}(\\?|$)`))
    await expect(screenRows(page).first()).toBeVisible()
    await expect(page.getByText(title)).toHaveCount(0)
  })
}

test('an item that was accepted shows what comes next, although the answer was lost', async ({
  page,
  server,
}) => {
  const title = 'Water stain on the ceiling is spreading'
  await logIn(page, 'technician', item('/repair/detail', title)(server.demo))
  const loseOnlyThis = (route: Route) => route.fetch().then(() => route.abort())
  await page.route('**/tasks2/doAction', loseOnlyThis, { times: 1 })
  await statusStep(page, 'Accept').tap()
  // The app can see it by itself, so nobody has to be told.
  await expect(statusStep(page, 'Accept')).toBeHidden()
  await expect(page.getByRole('article').locator('header').first()).toContainText('Open')
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

for (const write of writes.filter(({ isTypical }) => isTypical)) {
  test(`${write.name}: goes on after the privacy terms and a new login`, async ({ page, server }) => {
    await logIn(page, write.login, addressIn(server.demo, write.address))
    const { waiting, attempt, take } = await holdRequests(page, write)
    await write.enter?.(page)

    const refused = await attempt(write.send?.(page))
    await refused.fulfill({ status: 401, json: { reason: 'reconfirmPrivacy' } })
    await button(topDialog(page), 'Accept').tap()

    const ended = await take()
    await ended.fulfill({ status: 401, json: { error: 'no user logged in' } })
    await expect(heading(page, 'Your session has ended')).toBeVisible()
    await field(page, 'Password').fill('demo')
    await button(page, 'Login').tap()

    const route = await take()
    await route.continue()
    await write.isSaved(page)
    await expect(page.getByRole('dialog').or(page.getByRole('alertdialog'))).toHaveCount(0)
    expect(waiting).toHaveLength(0)
  })

  test(`${write.name}: does not look saved without an answer, and can be left`, async ({ page, server }) => {
    await logIn(page, write.login, addressIn(server.demo, write.address))
    const { attempt } = await holdRequests(page, write)
    await write.enter?.(page)
    await attempt(write.send?.(page))
    await write.isKept(page)
    await write.isUnderWay?.(page)

    await page.goto('/#!/feedback')
    const discard = button(page.getByRole('dialog'), /^Discard|^Delete draft|discard$|^Leave$/)
    const arrived = page.getByText('Suggest improvement')
    await expect(discard.or(arrived)).toBeVisible()
    if (await discard.isVisible()) await discard.tap()
    await expect(arrived).toBeVisible()
  })
}
