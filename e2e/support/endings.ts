/*
 * Plays through what can happen between filling in a form and its being saved: a refusal, a lost
 * request or answer, an ended app or session, a colleague's change. Each ending drives the app
 * through the functions of a creation, so the same story runs for many kinds of entry. Requests
 * are held, dropped or answered by routes, which have to be in place before the form is sent.
 * Where the number of entries matters, the ending is wrapped so that the demo's state is compared
 * before and after.
 */
import { test, type Page, type Route } from '@playwright/test'
import { sessionsOf } from '../../demo-server/session/sessions'
import type { Demo } from '../../demo-server/state'
import { awaitRequests } from './awaitRequests'
import type { Creation } from './creations'
import { arrival, endApp, offer } from './endApp'
import { holdNext } from './holdNext'
import { button, heading, topDialog } from './locators'
import { changesSince, entriesOf } from '../rough/truth'
import {
  arriveUnheard,
  bringLineBack,
  hearOfLostAnswer,
  loseLine,
  loseRequest,
  lostAnswer,
  sayItIsThere,
} from './lostAnswer'
import { tryFailedReadsAgain } from './retries'
import { pick, titleField } from './taskForm'
import { expect, submitLogin } from './test'

/** Takes what a member enters at `address` to one of its ends, and expects nothing lost, doubled or unsaid. */
type Ending = (page: Page, way: Creation, address: string, demo: Demo) => Promise<unknown>

/**
 * A way without `words` of its own is typed into the title field. The last match is the one in the
 * form on top.
 */
const fieldOf = ({ words = titleField }: Creation, page: Page) => words(page).last()

/**
 * The parameter hides the function's own name in here. A way without a send button or a question
 * to confirm skips that tap, as the optional call ends the whole chain.
 */
async function send(page: Page, { send, confirm }: Creation): Promise<void> {
  await send?.(page).tap()
  await confirm?.(page).tap()
}

/** Sends it, and holds it on its way. */
async function sendHeld(page: Page, way: Creation, answer?: (route: Route) => Promise<void>) {
  // The hold is set before the tap, or the request could be gone before anyone waits for it.
  const request = await holdNext(page, `**/${way.endpoint}`, answer)
  await send(page, way)
  await request.sent
  // It is still under way at this point, and the caller has to release it.
  return request
}

/** What stands in a sheet is left for the page below, and anything else for another screen. */
async function leaveOnItsWay(page: Page): Promise<void> {
  // The question comes up only while something is being saved, so this has to follow a request
  // that is held.
  await page.goBack()
  await expect(topDialog(page)).toContainText('This is still being saved. You can leave, and it will go on.')
  await button(topDialog(page), 'Leave').tap()
  await expect(page.getByRole('dialog')).toHaveCount(0)
}

/** Types on where the member would, and not by the test's own reach into the field. */
async function typeOn(page: Page, way: Creation): Promise<void> {
  // The tap goes to the middle of the field: for one at 16, 200 that is 340 wide and 40 high, to
  // 186, 220. Whatever covers the field there gets the tap instead, just as under a finger.
  const box = await fieldOf(way, page).boundingBox()
  if (!box) throw new Error('The field has gone')
  await page.touchscreen.tap(box.x + box.width / 2, box.y + box.height / 2)
  await page.keyboard.type('more')
}

async function enterAnew(page: Page, way: Creation, address: string): Promise<void> {
  await page.goto(`/#!${address}`)
  await way.enter?.(page)
  // By what is there already, the phone knows what is new.
  await awaitRequests(page)
}

/**
 * Ends with the app at rest, so that the next step does not run into requests of this one.
 */
async function save(page: Page, way: Creation): Promise<void> {
  await send(page, way)
  await way.isSaved(page)
  await awaitRequests(page)
}

/** Goes on with what the end of the app has left. */
async function takeUp(page: Page, way: Creation): Promise<void> {
  // Checks the words before sending, so that an offer that opens an empty form fails here and not
  // at the save.
  await button(offer(page), 'Edit').tap()
  await way.isKept(page)
  await save(page, way)
}

/** Leaves two forms that say the same on their way. Only the first one arrives, and neither gets an answer. */
async function sendForTwoRooms(page: Page, way: Creation, address: string): Promise<void> {
  // With the last route, the browser would also let go of what is still held.
  await page.route(`**/${way.endpoint}`, (route) => route.fallback())
  // Both are collected first and let go only after the second form has been left, so they are on
  // their way at the same time.
  const requests = []
  for (const room of ['Room 201', 'Room 202']) {
    const arrives = room === 'Room 201'
    // The first round starts on the form that is already open, and the second needs a new one.
    if (!arrives) await page.goto(`/#!${address}`)
    await way.enter?.(page)
    await pick(page, 'Location', room)
    requests.push(
      await sendHeld(page, way, async (route) => {
        // The fetch lets the server make the entry, and the abort keeps the answer from the app.
        // For Room 202 there is only the abort, so the server never hears of it.
        if (arrives) await route.fetch()
        await route.abort()
      }),
    )
    await leaveOnItsWay(page)
  }
  for (const request of requests) await request.release()
  // The first is found by itself.
  await awaitRequests(page)
}

/** Expects that the ending adds one entry for each of the titles, and changes no other. */
const adding =
  (titlesOf: (title: string) => string[], end: Ending): Ending =>
  async (page, way, address, demo) => {
    // Taken before the ending starts, so entries that the demo already has under the same title do
    // not count.
    const before = entriesOf(demo)
    await end(page, way, address, demo)
    const { added, ...others } = changesSince(before, entriesOf(demo))
    expect(others).toEqual({ gone: [], changed: [] })
    // The title is what stands before the first " | ". Both sides are sorted, as the order of
    // making does not matter, but the number does: two equal titles expected means exactly two
    // entries added.
    expect(added.map(({ text }) => text.split(' | ')[0]).sort()).toEqual(titlesOf(way.title ?? '').sort())
  }

/**
 * The endings that begin with `enter` count on the form's screen being open already, while others
 * go to `address` themselves. `satisfies` checks each one as an `Ending` and still keeps the names
 * as known keys.
 */
export const endings = {
  'can be left on its way, and mended if it is refused': async (page, way, address) => {
    // Leaving a sheet ends on the page that it belongs to, so there is nowhere to go back to.
    const comeBack = () => (way.isSheet ? undefined : page.goto(`/#!${address}`))
    await way.enter?.(page)
    const refusal = { status: 400, json: { success: false } }
    // The route answers in the server's place, so nothing has been made when the refusal is heard.
    const refused = await sendHeld(page, way, (route) => route.fulfill(refusal))
    await test.step('left on its way', () => leaveOnItsWay(page))
    // An empty form of the same kind must not stand in its way.
    await comeBack()
    // Or its author would write it again.
    if (way.endpoint.startsWith('comments/')) await way.isKept(page)
    // Only now does the app learn of the refusal, with its member already away from the form.
    await refused.release()
    await test.step('refused after that', async () => {
      await button(topDialog(page), 'Edit').tap()
      await way.isKept(page)
    })
    // A plain form is sent and done with. A sheet or a thread is left a second time, to see that
    // the mended entry also arrives without its member waiting.
    if (!way.isSheet && !way.isInThread) await send(page, way)
    else {
      const saved = await sendHeld(page, way)
      await leaveOnItsWay(page)
      await comeBack()
      await saved.release()
    }
    await test.step('saved after that', () => way.isSaved(page))
  },

  'is there once and as it was last, although the first answer was lost': async (page, way) => {
    const { title } = way
    await way.enter?.(page)
    // The server has made the entry after this, but the app cannot know.
    const lost = await sendHeld(page, way, (route) => arriveUnheard(page, route))
    if (!way.isInThread) {
      // Where `isKept` compares the whole value, as with titled forms, the typed "more" must not
      // have got in: "The flush runs on" has to stay just that.
      await test.step('typed on while it is on its way', () => typeOn(page, way))
      await way.isKept(page)
    }
    await lost.release()
    await test.step('lost the answer', async () => {
      await hearOfLostAnswer(page)
      await way.isKept(page)
    })
    if (title) await fieldOf(way, page).fill('Put in better words')
    await send(page, way)
    // Without a title there are no words to tell old from new, so being saved is all that is
    // checked.
    if (!title) return way.isSaved(page)
    // Other words may be the next comment.
    if (way.endpoint === 'comments/create') await sayItIsThere(page, 'Yes')

    await test.step('sent again with a change', async () => {
      // A thread keeps its field and empties it. Elsewhere the form goes away, seen by its send
      // button or, for a way without one, by the form element.
      if (way.isInThread) await expect(fieldOf(way, page)).toHaveText('')
      else await expect(way.send?.(page) ?? page.locator('form')).toHaveCount(0)
      await expect(page.getByText('Put in better words').first()).toBeVisible()
      // With the new words there and the old title gone, the second send has changed the first
      // entry and not added another.
      await expect(page.getByText(title)).toHaveCount(0)
    })
  },

  'is done with by itself once the line is back after a lost answer, wherever its member is': adding(
    (title) => [title, title],
    async (page, way, address) => {
      await test.step('in the form', async () => {
        await way.enter?.(page)
        await awaitRequests(page)
        // Each of the two steps adds one entry, which makes the two titles expected. Nothing is
        // sent a second time by hand in either.
        await loseLine(page, way.endpoint)
        await send(page, way)
        await expect(lostAnswer(page)).toBeVisible()
        await bringLineBack(page)
        await expect(lostAnswer(page)).toHaveCount(0)
        await way.isSaved(page)
      })
      await test.step('on another screen', async () => {
        // A thread is still on its screen after the first step, while a form has closed and must
        // be opened again.
        if (way.isInThread) await way.enter?.(page)
        else await enterAnew(page, way, address)
        await loseLine(page, way.endpoint)
        // Routes run with the latest first. The hold therefore has to come after the loss, and its
        // fallback then hands the request on to it.
        const request = await holdNext(page, `**/${way.endpoint}`, (route) => route.fallback())
        await send(page, way)
        await request.sent
        await leaveOnItsWay(page)
        void request.release()
        await expect(topDialog(page)).toContainText('this may have been saved')
        await bringLineBack(page)
        await expect(page.getByRole('dialog')).toHaveCount(0)
      })
    },
  ),

  'is there as often as it was sent, whatever gets lost, and nobody is asked': adding(
    (title) => ['Put in better words', title, title, title],
    async (page, way, address) => {
      // Leaves the form open with its words kept, for the step to send again. The steps add one
      // entry each: the first, second and fourth under the title, the third in better words, hence
      // three titles and one other.
      async function lose(lost: typeof loseLine): Promise<void> {
        await enterAnew(page, way, address)
        await lost(page, way.endpoint)
        await send(page, way)
        await hearOfLostAnswer(page)
        await way.isKept(page)
      }

      await test.step('the request is lost, and this phone has made none before', async () => {
        await lose(loseRequest)
        await save(page, way)
      })
      await test.step('the answer is lost', async () => {
        // The server already has this one, so the save must find it and not add to it.
        await lose(loseLine)
        await save(page, way)
      })
      await test.step('the answer is lost, and the words change', async () => {
        await lose(loseLine)
        // The lost entry has the old title on the server. Sending the new words must rename it, or
        // there would be one title too many.
        await fieldOf(way, page).fill('Put in better words')
        await send(page, way)
        await awaitRequests(page)
        await expect(page.getByText('Put in better words').first()).toBeVisible()
      })
      await test.step('the request is lost, the former one says the same, and the app ends', async () => {
        // The entries of the first two steps have the same words, and must not be taken for this
        // one, which never arrived.
        await lose(loseRequest)
        const next = await endApp(page)
        await next.goto('/')
        await takeUp(next, way)
      })
    },
  ),

  'is there once though others that say the same were made before it was taken up the next morning': adding(
    (title) => [title, title, title, title],
    async (page, way, address) => {
      await enterAnew(page, way, address)
      const arrived = arrival(page, way.endpoint)
      await send(page, way)
      const request = await arrived
      // The server has the entry by now. The app is ended together with the abort, so that it has
      // no time to act on the failure.
      const [next] = await Promise.all([endApp(page), request.abort()])
      // 86,400,000 milliseconds are 24 hours, so the next run starts a day later.
      await next.clock.install({ time: Date.now() + 86_400_000 })
      // Three entries in the same words, with the one that arrived, make the four expected. Taking
      // up the old one must therefore add nothing.
      for (let count = 0; count < 3; count++) {
        await enterAnew(next, way, address)
        await save(next, way)
      }
      await takeUp(next, way)
    },
  ),

  'is there for each of two rooms that it was sent for in the same words': adding(
    (title) => [title, title],
    async (page, way, address) => {
      await sendForTwoRooms(page, way, address)
      await expect(topDialog(page)).toContainText('Room 202')
      // Room 201 was found on the server, so this question is about Room 202 alone, and trying
      // again makes the second entry.
      await button(topDialog(page), 'Try again').tap()
      await awaitRequests(page)
      await expect(page.getByRole('dialog')).toHaveCount(0)
    },
  ),

  'is there for each of two rooms, though the app has ended before it is sent again': adding(
    (title) => [title, title],
    async (page, way, address) => {
      await sendForTwoRooms(page, way, address)
      const next = await endApp(page)
      await next.goto('/')
      // The offer is picked by its room, as the words are the same for both.
      await button(offer(next).filter({ hasText: 'Room 202' }), 'Edit').tap()
      await way.isKept(next)
      await save(next, way)
      // Nothing is offered for Room 201 either, since its entry was found before the app ended.
      await expect(offer(next)).toHaveCount(0)
    },
  ),

  'is there once, where a colleague has moved it before it is sent again': adding(
    (title) => [title],
    async (page, way, _address, demo) => {
      await way.enter?.(page)
      await awaitRequests(page)
      await loseLine(page, way.endpoint)
      await send(page, way)
      await hearOfLostAnswer(page)
      // The entry now lies elsewhere than the form says, so the app must know it by something
      // other than its place.
      way.place?.move(demo)
      const place = way.place?.of(demo)
      await save(page, way)
      // The place is read after the move, so a save that put the entry back where the form has it
      // would fail here.
      expect(way.place?.of(demo)).toEqual(place)
    },
  ),

  'is there once and nobody is asked, though the server has ended the session in the middle of the save':
    adding(
      (title) => [title],
      async (page, way, address, demo) => {
        async function sendInVain(from: Page): Promise<void> {
          await from.route(
            `**/${way.endpoint}`,
            (route) => {
              // The session ends just before the request goes on, so the server refuses it and
              // makes nothing. The route serves once, and later requests pass.
              sessionsOf(demo).clear()
              return route.continue()
            },
            { times: 1 },
          )
          await send(from, way)
          await expect(heading(from, 'Your session has ended')).toBeVisible()
        }
        // Logging in sends nothing by itself here. The words come back through the offer and wait
        // in the form for the next send.
        async function comeBack(to: Page): Promise<void> {
          await submitLogin(to, way.login ?? 'manager')
          await expect(offer(to)).toContainText('This has not been saved.')
          await button(offer(to), 'Edit').tap()
          await way.isKept(to)
        }

        // The form is sent in vain three times and saved once, so one entry is expected in the
        // end.
        await enterAnew(page, way, address)
        await sendInVain(page)
        const next = await endApp(page)
        await test.step('the phone has ended the app before a new login', async () => {
          await next.goto('/')
          await comeBack(next)
        })
        await sendInVain(next)
        await test.step('a colleague has logged in there', async () => {
          // Someone else uses the phone in between, and the words must still be there for their
          // author afterwards.
          await submitLogin(next, 'technician')
          await button(next, 'Menu').tap()
          await button(next, 'Logout').tap()
          await comeBack(next)
        })
        await sendInVain(next)
        await test.step('its member logs in there', async () => {
          // The same member returns to a page that is still open, and the save goes through
          // without another tap on send.
          await submitLogin(next, way.login ?? 'manager')
          await way.isSaved(next)
        })
      },
    ),

  'outlasts the app, and is there once': async (page, way, address) => {
    await way.enter?.(page)
    const second = await endApp(page)
    await test.step('ended with words typed', async () => {
      // A thread shows its unsent words again at its own address. Other forms are taken up from
      // the offer on the start screen.
      await second.goto(way.isInThread ? `/#!${address}` : '/')
      if (!way.isInThread) await button(offer(second), 'Edit').tap()
      await way.isKept(second)
      await expect(offer(second)).toHaveCount(0)
    })

    // The route has to stand before the send, and it is awaited afterwards, so that the app ends
    // only once the server has the entry.
    const arrived = arrival(second, way.endpoint)
    await send(second, way)
    const request = await arrived
    const [third] = await Promise.all([endApp(second), request.abort()])
    await test.step('ended while it was on its way', async () => {
      await third.goto('/')
      await button(offer(third), 'Edit').tap()
      await expect(offer(third)).toHaveCount(0)
      // A comment that has arrived is not put back into the field, which is why it is left out
      // here.
      if (way.endpoint !== 'comments/create') await way.isKept(third)
    })
    // A comment is found by itself.
    if (way.endpoint === 'comments/create') await expect(fieldOf(way, third)).toHaveText('')
    else await send(third, way)
    await way.isSaved(third)
  },

  'takes what is typed on as the next one': async (page, way, address) => {
    await way.enter?.(page)
    const request = await sendHeld(page, way)
    // The caret goes to the end first, so that the new words follow those already sent.
    await fieldOf(way, page).press('Control+End')
    await page.keyboard.type(' And more')
    await request.release()
    await way.isSaved(page)
    // What was sent is taken out of the field and the rest stays. The comparison passes over the
    // space in front.
    await expect(fieldOf(way, page)).toHaveText('And more')
    const next = await endApp(page)
    await next.goto(`/#!${address}`)
    // The rest has to outlast the app as well, as the beginning of a comment not yet sent.
    await expect(fieldOf(way, next)).toHaveText('And more')
  },

  'goes out by itself after its member has left': async (page, way, address) => {
    // This request fails without reaching the server, so the entry can only come from a later one
    // that the app sends by itself.
    const request = await holdNext(page, `**/${way.endpoint}`, (route) => route.abort())
    await way.enter?.(page)
    await way.send?.(page).tap()
    await request.sent
    await page.goto('/#!/home')
    await expect(heading(page, 'Home')).toBeVisible()
    // Let go only after the other screen is there, so the failure meets the app with the form
    // already left.
    await request.release()
    await tryFailedReadsAgain(page)
    await page.goto(`/#!${address}`)
    await way.isSaved(page)
  },
} satisfies Record<string, Ending>
