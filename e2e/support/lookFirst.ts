import type { BrowserContext, Locator } from '@playwright/test'

/** What has come or changed under the finger takes a tap by then. */
const SEEN_MS = 400
/** After "Send", what comes there takes one only after a pause. */
const PAUSE_MS = 1050
/** "Back" and "Menu" take turns in one place, and count once in this time. */
const WAY_BACK = 'header .row > button:first-child'
const TURN_MS = 750
/** Some pages never rest. */
const LONGEST_LOOK_MS = 1500

const PACE = { seenMs: SEEN_MS, pauseMs: PAUSE_MS, wayBack: WAY_BACK, turnMs: TURN_MS }

interface Seen {
  touch?: PointerEvent
  wentBackAt: number
  changedAt: number
}
declare global {
  interface Element {
    scrollIntoViewIfNeeded(): void
  }
  var seen: Seen | undefined
}

/** Runs in the page. No function in it has a name, since some compilers would bring along a helper for that. */
function watchPage(wayBack: string): void {
  const seen: Seen = { changedAt: 0, wentBackAt: -Infinity }
  globalThis.seen = seen
  const everything = { subtree: true, childList: true, characterData: true, attributes: true }
  new MutationObserver(() => dispatchEvent(new Event('mutation'))).observe(document, everything)
  for (const type of ['mutation', 'change', 'scroll', 'focusin'])
    addEventListener(type, ({ timeStamp }) => (seen.changedAt = timeStamp), { capture: true })
  addEventListener(
    'pointerdown',
    (touch) => {
      seen.touch = touch
      if (touch.target instanceof Element && touch.target.closest(wayBack)) seen.wentBackAt = touch.timeStamp
    },
    { capture: true },
  )
}

/** How long a member would still look. What a finger from elsewhere may not tap yet is a row of a list, or in a dialog. */
function timeToLook(element: Element, { seenMs, pauseMs, wayBack, turnMs }: typeof PACE): number {
  const { seen = { changedAt: 0, wentBackAt: -Infinity } } = globalThis
  const now = new Event('look').timeStamp
  if (element.matches(wayBack) && now < seen.wentBackAt + turnMs) return seen.wentBackAt + turnMs - now
  const { y: placeBefore } = element.getBoundingClientRect()
  element.scrollIntoViewIfNeeded()
  const { x, y, width, height } = element.getBoundingClientRect()
  if (y !== placeBefore) seen.changedAt = now
  const { touch, changedAt } = seen
  const isNear =
    touch && Math.max(Math.abs(x + width / 2 - touch.clientX), Math.abs(y + height / 2 - touch.clientY)) < 50
  if (isNear) return Math.max(changedAt + seenMs, touch.timeStamp + pauseMs) - now
  return element.closest('li, .row-list > *, dialog') ? changedAt + seenMs - now : 0
}

/** Brings the target into sight, and ends when a member would have seen it. */
export async function look(target: Locator, timeout?: number): Promise<void> {
  await target.waitFor({ timeout })
  const end = Date.now() + LONGEST_LOOK_MS
  const rest = () => target.evaluate(timeToLook, PACE, { timeout })
  for (let time = await rest(); time > 0 && Date.now() < end; time = await rest())
    await new Promise((resolve) => setTimeout(resolve, time))
}

type Tap = (this: Locator, options?: { timeout?: number }) => Promise<void>
const taught = new WeakSet<object>()

/** Lets the taps of a test be those of a member, who taps what they have seen. For others, see `tapTwice`. */
export async function lookFirst(context: BrowserContext): Promise<void> {
  await context.addInitScript(watchPage, WAY_BACK)
  context.on('page', (page) => {
    const locator = Object.getPrototypeOf(page.locator('body')) as Record<string, Tap>
    if (taught.has(locator)) return
    taught.add(locator)
    for (const name of ['tap', 'click', 'check', 'uncheck']) {
      const tap = locator[name]
      if (!tap) continue
      locator[name] = async function (options) {
        await look(this, options?.timeout)
        await tap.call(this, options)
      }
    }
  })
}
