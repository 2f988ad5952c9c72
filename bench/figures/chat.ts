/*
 * Measures the chat in three ways: how soon a typed key and a sent message are painted, how the
 * work for an incoming message grows with the messages loaded, and whether socket listeners pile
 * up as conversations are opened and left. The benchmarks take their phones from the rig and reach
 * the demo's data directly, so the chats they open are known before the page shows them. The taps
 * are reported as times, the other two as a ratio of a large case to a small one.
 */
import type { Page } from '@playwright/test'
import { sendMessage } from '../../demo-server/chat/actions'
import type { DemoChat } from '../../demo-server/chat/model'
import { addMessage, chatsFor } from '../../demo-server/chat/store'
import { USER } from '../../demo-server/hotel/ids'
import type { Demo } from '../../demo-server/state'
import type { Benchmark } from '../figure'
import { instrumentsOf } from '../instruments'
import { timeToNextPaint } from '../interactions'
import { button, logIn, settle } from '../journeys'
import { median, repeat } from '../statistics'
import { toFigures } from './taps'

const MESSAGES = 20
const INCOMING = 15
const FEW = 20
const MANY = 1000
const CONVERSATIONS = 50

const SENTENCE = 'Room 204 is ready, the towels are on the trolley.'
/** A plain selector, so that the page itself can look for it. */
const MESSAGE = '[role=log] article'

function groupOf(demo: Demo): DemoChat {
  const chat = chatsFor(demo, USER.manager).find(({ name }) => name === 'Rooms of the day')
  if (!chat) throw new Error('The demo has no group to write in')
  return chat
}

/**
 * The chat must hold at least one message, or the wait for the first one ends in a timeout.
 */
async function openChat(page: Page, { ID }: DemoChat): Promise<void> {
  await page.goto(`/#!/chat/${ID}`)
  await page.locator(MESSAGE).first().waitFor()
  await settle(page)
}

/** The time from the end of the tap in `act` to the frame with a further message. */
async function timeToMessage(page: Page, act: () => Promise<unknown>): Promise<number> {
  const shown = await page.evaluateHandle((selector) => {
    // The count, the touch listener and the observer must all be in place before `act` runs, since
    // the message may be drawn before another call gets into the page.
    const count = document.querySelectorAll(selector).length
    let start = 0
    // An event's time stamp and `performance.now()` run on the same clock, so their difference is
    // the time since the finger was lifted, including any wait before the handlers ran.
    addEventListener('touchend', ({ timeStamp }) => (start = timeStamp), { capture: true, once: true })
    const painted = new Promise<number>((resolve) => {
      new MutationObserver((_, observer) => {
        // Other changes to the page, such as the emptied field, leave the count as it was and are
        // passed over.
        if (document.querySelectorAll(selector).length === count) return
        observer.disconnect()
        // The frame callback runs just before the paint and the task it posts comes after it, so
        // the clock is read once the message has been rendered.
        requestAnimationFrame(() => {
          void scheduler.postTask(() => resolve(performance.now() - start), { priority: 'user-blocking' })
        })
      }).observe(document, { childList: true, subtree: true })
    })
    return { painted }
  }, MESSAGE)
  await act()
  const time = await shown.evaluate(({ painted }) => painted)
  await shown.dispose()
  return Math.round(time)
}

/** The server's answer is held back until the message has been seen. */
export const chatTaps: Benchmark = async (rig) => {
  const phone = await rig.newPhone()
  const page = await logIn(phone)
  await openChat(page, groupOf(rig.demoOf(phone)))
  const field = page.getByRole('textbox', { name: 'Message', exact: true })
  const instruments = await instrumentsOf(page)

  await field.tap()
  await instruments.slowDown()
  const keys: number[] = []
  for (const key of SENTENCE) keys.push(await timeToNextPaint(page, () => page.keyboard.press(key)))

  const sends = await repeat(MESSAGES, async () => {
    // Filling the field is mere preparation. In the first round this also ends the slowdown left
    // on by the keys.
    await instruments.fullSpeed()
    await field.fill(SENTENCE)
    await settle(page)
    const box = await button(page, 'Send').boundingBox()
    if (!box) throw new Error('There is nothing to send with')
    // The promise runs its callback at once, so `answer` already holds the real `resolve` on the
    // next line. The empty function only gives it a value until then.
    let answer: () => void = () => undefined
    const seen = new Promise<void>((resolve) => (answer = resolve))
    // Holds the request until `answer` is called, so that the message seen is the one the client
    // draws by itself. The route serves a single request, which is why each round sets up its own.
    await page.route('**/chat/*/messages', (route) => seen.then(() => route.continue()), { times: 1 })
    await instruments.slowDown()
    const time = await timeToMessage(page, () =>
      page.touchscreen.tap(box.x + box.width / 2, box.y + box.height / 2),
    )
    // Lets the held request go, and the page settles with the reply before the next round begins.
    answer()
    await settle(page)
    return time
  })
  return [...toFigures('chat message sent', sends, 100), ...toFigures('chat message key', keys, 100)]
}

/** Compares the main thread's work, since the way over the socket is the same. */
export const chatGrowth: Benchmark = async (rig) => {
  // Gives the median work for one incoming message with at least `loaded` messages on the page.
  // Both cases store the same 1,000 further messages on a phone of their own, so that they differ
  // in what is loaded and not in what the server holds.
  async function timeIncoming(loaded: number): Promise<number> {
    const phone = await rig.newPhone()
    const demo = rig.demoOf(phone)
    const chat = groupOf(demo)
    // A stored message names its writer by the ID within the chat, not by the user's ID.
    const author = chat.participants.find(({ userID }) => userID === USER.attendant)
    if (!author) throw new Error('The group lacks its writer')
    for (let count = 0; count < MANY; count++) {
      addMessage(demo, chat, { participantID: author.ID, text: `<p>${SENTENCE}</p>` })
    }
    const page = await logIn(phone)
    await openChat(page, chat)
    await page.evaluate(
      async ([selector, wanted]) => {
        // Brings the end of the loaded part into view until enough older messages have come, with
        // a pause in which the page can fetch and draw. If the first load already has enough,
        // nothing is scrolled.
        while (document.querySelectorAll(selector).length < wanted) {
          document.querySelector('.load-more')?.scrollIntoView({ behavior: 'instant' })
          await new Promise((resolve) => setTimeout(resolve, 20))
        }
        // Both cases start from the same scroll offset, wherever the loading has left the list.
        document.querySelector(selector)?.closest('[role=log]')?.scrollTo({ top: 0, behavior: 'instant' })
      },
      [MESSAGE, loaded] as const,
    )
    await settle(page)

    const instruments = await instrumentsOf(page)
    await instruments.slowDown()
    const times = await repeat(INCOMING, async () => {
      await page.waitForTimeout(300)
      // The page tells of the message by itself: looking for it among so many would count as its work.
      const arrival = await page.evaluateHandle(() => {
        const painted = new Promise<void>((resolve) => {
          new MutationObserver((_, observer) => {
            // The first change within the log ends the watch, whatever it is, so the page has to
            // be quiet beforehand.
            observer.disconnect()
            // The idle callback waits until the page has nothing more urgent to do, which keeps
            // the work that follows the frame within the measured time.
            requestAnimationFrame(() => requestIdleCallback(() => resolve()))
          }).observe(document.querySelector('[role=log]') ?? document, { childList: true, subtree: true })
        })
        return { painted }
      })
      const time = await instruments.busyTime(async () => {
        sendMessage(demo, chat, USER.attendant, `<p>${SENTENCE}</p>`)
        await arrival.evaluate(({ painted }) => painted)
      })
      await arrival.dispose()
      return time
    })
    await page.close()
    return median(times)
  }

  const few = await timeIncoming(FEW)
  const many = await timeIncoming(MANY)
  const label = 'An incoming chat message with 1,000 loaded, against 20'
  const detail = `${many.toFixed(0)} ms / ${few.toFixed(0)} ms of main thread`
  return [{ label, value: many / few, limit: 1.5, unit: 'x', detail }]
}

/** Finds the socket in the page's memory: nothing else there keeps its listeners under this name. */
async function countSocketListeners(page: Page): Promise<number> {
  const session = await page.context().newCDPSession(page)
  const prototype = await session.send('Runtime.evaluate', { expression: 'Object.prototype' })
  // Objects are looked up by their prototype, and `Object.prototype` brings back an array of those
  // that inherit from it. The function below runs in the page with that array as `this`.
  const { objects } = await session.send('Runtime.queryObjects', {
    prototypeObjectId: prototype.result.objectId ?? '',
  })
  // `_callbacks` keeps a list of listeners for each event. Flattened over the sockets found, lists
  // of 3 and 2 listeners count as 5.
  const { result } = await session.send('Runtime.callFunctionOn', {
    objectId: objects.objectId,
    returnByValue: true,
    functionDeclaration: `function () {
      const sockets = this.filter((one) => Object.hasOwn(one, '_callbacks') && Object.hasOwn(one, 'nsp'))
      return sockets.flatMap(({ _callbacks }) => Object.values(_callbacks)).flat().length
    }`,
  })
  await session.detach()
  return Number(result.value)
}

export const chatListeners: Benchmark = async (rig) => {
  const phone = await rig.newPhone()
  const chats = chatsFor(rig.demoOf(phone), USER.manager)
  const page = await logIn(phone)

  // Opens one conversation and leaves it again. The rounds start over when the chats run out: with
  // 8 chats, round 9 opens the one at index 1. The messages must be gone before the visit ends, or
  // listeners still in use would be counted.
  async function visit(round: number): Promise<void> {
    const chat = chats[round % chats.length]
    if (chat) await openChat(page, chat)
    await page.goto('/#!/feedback')
    await page.locator(MESSAGE).first().waitFor({ state: 'detached' })
  }

  // The count after one visit is the base, so that listeners the app keeps for good are no growth.
  // With a limit of 1, a single listener left over by the 49 further visits is too many.
  await visit(0)
  const one = await countSocketListeners(page)
  await repeat(CONVERSATIONS - 1, (round) => visit(round + 1))
  const all = await countSocketListeners(page)
  const label = 'Socket listeners after 50 conversations, against one'
  return [{ label, value: all / one, limit: 1, unit: 'x', detail: `${all} / ${one}` }]
}
