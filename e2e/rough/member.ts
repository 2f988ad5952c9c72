import type { Browser, BrowserContext, Locator, Page } from '@playwright/test'
import { USER } from '../../demo-server/hotel/ids'
import { sessionsOf } from '../../demo-server/session/sessions'
import type { Demo } from '../../demo-server/state'
import { hideApp } from '../support/hideApp'
import { lookFirst } from '../support/lookFirst'
import { phone } from '../../tools/chromium'
import { submitLogin } from '../support/test'
import { linesOn } from '../support/answers'
import type { Line } from './line'
import { answerTo, isOfOtherRoom } from './questions'
import { isStored } from './photos'
import type { Knowledge } from './sending'

export interface Version {
  words: string
  files: string[]
}

/** Something that a member has written, and what they believe has become of it. */
export interface Note {
  /** A word of its own, which stands in the words of each version. */
  mark: string
  /** Of several, any may be there: an edit was left without an answer. */
  versions: [Version, ...Version[]]
  /** How many photos they have taken for it. */
  photos: number
  /** The words by which the entry is known that it belongs to, if it is a comment or a message. */
  on?: string
  /** Tells it from another one of the same words. */
  room?: string
  knowledge: Knowledge
  /** Whether it waits among the drafts. */
  isDraft?: boolean
  /** The screen that shows it. */
  address?: string
}

/** Without any news. */
const PATIENCE_MS = 60_000
/** On a line on which one try after the other fails. */
const LONGEST_MS = 180_000
/** Nobody goes on before they have seen what has come of the last tap. */
const REACTION_MS = 300
/** A busy machine needs that long for a look at a button. */
const BUSY_LOOK_MS = 2000
/** After that, a tap on Back may only have closed a dialog. */
const LEAVING_MS = 6000
/** In that time, each of the home page's slides has been on show. */
const SLIDES_MS = 40_000

const onlyShown = (line: string) => `"${line}" is only shown`

export type Login = 'manager' | 'dispatcher' | 'supervisor'

/** Somebody with a phone, who reads what is on its screen, and remembers what they have done. */
export class Member {
  page!: Page
  readonly notes: Note[] = []
  /** What was left without an answer, and is looked after when the line is good again. */
  readonly toDo: (() => Promise<unknown>)[] = []
  /** What else the app has told them, and how to see that it is so. */
  claims: { told: string; isTrue: () => boolean }[] = []
  /** The mark of what is being sent. */
  current = ''
  /** The marks of what they have left to be sent, while they went on. */
  readonly left: string[] = []
  /** Whether they want to get out of the screen that they are on. */
  isLeaving = false
  /** Whether they then save what they have begun. */
  keepsDrafts = false
  /** The button by which the app has let them go. */
  private wayTaken = ''
  /** Whether it has yet to lead them out. */
  private isLetGo = false
  /** Whether the app has told them that what they sent may have arrived. */
  isInDoubt = false
  /** Whether the app has told them that somebody else was quicker. */
  hasHeardOfOthers = false
  /** What the app has asked them to do again. */
  toRepeat = ''
  /** The same of what they have removed. */
  toRemove = ''
  private context!: BrowserContext
  private count = 0
  /** How often they have logged in anew. */
  private newLogins = 0
  /** What the passing time changes on a screen. */
  private clockWords = /(\d+|One) (seconds?|minutes?|hours?) ago|just now/g

  constructor(
    readonly login: Login,
    private readonly initial: string,
    readonly line: Line,
    private readonly problems: string[],
    readonly log: (event: string) => void,
    private readonly demo: Demo,
  ) {}

  async start(browser: Browser, clockError: number): Promise<void> {
    // For a clock that is behind, what is new lies ahead, and has a date until its time has come.
    if (clockError < 0)
      this.clockWords = /(\d+|One) (seconds?|minutes?|hours?) ago|just now|\d\d\.\d\d\.\d{4} \d\d:\d\d/g
    this.context = await browser.newContext({ ...phone, baseURL: this.line.url, reducedMotion: 'reduce' })
    this.context.setDefaultTimeout(PATIENCE_MS)
    await lookFirst(this.context)
    // As text, since a function would bring along helpers of its compiler.
    await this.context.addInitScript(`Date = new Proxy(Date, {
      construct: (Date, values) => new Date(...(values.length ? values : [Date.now() + ${clockError * 60_000}])),
      get: (Date, key) => key === 'now' ? () => Date.now() + ${clockError * 60_000} : Reflect.get(Date, key),
    })`)
    const tell = (text: string) => void this.problems.push(`${this.login}: ${text}`)
    this.context.on('weberror', (event) => tell(event.error().stack ?? event.error().message))
    this.context.on('console', (message) => {
      if (message.type() === 'error' && message.text().startsWith('Uncaught')) tell(message.text())
    })
    await this.openApp()
    await submitLogin(this.page, this.login)
    await this.page.waitForURL(/#!\/home/)
  }

  private async openApp(): Promise<void> {
    this.page = await this.context.newPage()
    this.page.on('dialog', (alert) => {
      this.read(alert.message(), 'OK')
      void alert.accept().catch(() => undefined)
    })
    // What was sent before may ask about itself above whatever the member does by now.
    const late = this.page.getByRole('dialog').filter({ hasText: 'will not be saved twice' }).first()
    await this.page.addLocatorHandler(late, () => this.answerQuestion(), { noWaitAfter: true })
    await this.page.goto('/')
  }

  /** The phone ends the app without asking, and the member starts it again. */
  async restartApp(): Promise<void> {
    await this.seeThrough()
    await this.hideApp(true)
    await this.page.close()
    await this.openApp()
    await this.page.locator('#container > *').first().waitFor()
  }

  private offer(answer: 'Edit' | 'Discard'): Locator {
    return this.page.getByRole('status').getByRole('button', { name: answer, exact: true })
  }

  /** Goes on with the form that was open when the app ended. */
  async takeUpForm(): Promise<void> {
    await this.see(this.offer('Edit'))
    await this.offer('Edit').tap()
  }

  /** Lets go of what was open when the app ended, and gives whether anything was. It may have been saved just before. */
  async giveUpForm(): Promise<boolean> {
    await this.rest()
    if (!(await this.offer('Discard').isVisible())) return false
    this.log('  discards what was left')
    await this.offer('Discard').tap()
    await this.dialog().getByRole('button', { name: 'Discard', exact: true }).tap()
    return true
  }

  /** Stays with the app until what was left to be sent has arrived. */
  async seeThrough(): Promise<void> {
    if (!this.left.length) return
    await this.rest()
    this.left.length = 0
  }

  /** Waits until nothing is under way, and what has come of it shows. */
  async rest(): Promise<void> {
    await this.until(() => Promise.resolve(this.line.restMs > 1000))
    await this.page.evaluate('new Promise(requestAnimationFrame)')
  }

  end(): Promise<void> {
    return this.context.close()
  }

  /** The server ends their session, and they log in again as soon as the app has met that. */
  async endSession(): Promise<void> {
    for (const [ID, { userID }] of sessionsOf(this.demo))
      if (userID === USER[this.login]) sessionsOf(this.demo).delete(ID)
    const before = this.newLogins
    await this.until(async () => {
      if (this.newLogins > before && !(await this.dialog().getByLabel('Password').isVisible())) return true
      // With the return to the app it asks the server.
      await this.hideApp(true)
      await this.hideApp(false)
      return false
    })
  }

  /** The name is there already. */
  private async logInAgain(): Promise<void> {
    this.log('  logs in again')
    this.newLogins++
    const dialog = this.dialog()
    const login = dialog.getByRole('button', { name: 'Login', exact: true })
    await dialog
      .getByLabel('Password', { exact: true })
      .fill('demo', { timeout: 1000 })
      .then(() => login.tap({ timeout: 1000 }))
      .catch(() => undefined)
  }

  hideApp(isHidden: boolean): Promise<void> {
    return hideApp(this.page, isHidden)
  }

  /** The whole line fails, and the phone knows. */
  async setNetwork(isOnline: boolean): Promise<void> {
    this.line.isDown = !isOnline
    await this.page.evaluate((online) => {
      Object.defineProperty(navigator, 'onLine', { value: online, configurable: true })
      dispatchEvent(new Event(online ? 'online' : 'offline'))
    }, isOnline)
  }

  /** Begins something new. The mark makes sure that nobody else has written the same. */
  write(words: string, on?: string): Note {
    this.current = `${this.initial}${++this.count}`
    const note: Note = {
      mark: this.current,
      versions: [{ words: `${words} ${this.current}`, files: [] }],
      photos: 0,
      on,
      knowledge: 'it is not there',
    }
    this.notes.push(note)
    return note
  }

  /** Begins the same for a room of its own. */
  writeAgain({ versions, ...note }: Note, room: string): Note {
    const another: Note = { ...note, versions: [{ ...versions[0], files: [] }], room, address: undefined }
    this.notes.push(another)
    return another
  }

  expectAnswer(): void {
    this.isInDoubt = false
  }

  private read(text: string, button: string): void {
    this.log(`  reads "${text.replace(/\s+/g, ' ').slice(0, 160)}" and taps "${button}"`)
    if (/may have been/.test(text)) this.isInDoubt = true
    if (/someone already did it/.test(text)) this.hasHeardOfOthers = true
    if (/add them again/.test(text)) this.toRepeat += text
    if (/remove them again/.test(text)) this.toRemove += text
  }

  private dialog(): Locator {
    return this.page.getByRole('dialog').or(this.page.getByRole('alertdialog')).last()
  }

  /** Looks for the photos of which the app cannot tell any more whether they have arrived. */
  private async checkPhotos(): Promise<boolean> {
    const notice = this.page.getByRole('status').filter({ hasText: /^\s*\w+-\d+\.svg/ })
    if (!(await notice.isVisible())) return false
    const text = await notice.innerText({ timeout: 1000 }).catch(() => '')
    const names = text.match(/\w+-\d+\.svg/g) ?? []
    const missing = names.filter((name) => !isStored(this.demo, this.login, name))
    this.log(`  is asked to look for ${names.join(', ')}, and misses ${missing.join(', ') || 'none'}`)
    this.toRepeat += missing.join(' ')
    for (const place of [notice, this.dialog()])
      await place.getByRole('button', { name: 'Discard', exact: true }).tap()
    return true
  }

  /** Answers what the app asks at the moment, if it does. */
  async answerQuestion(): Promise<boolean> {
    if (await this.checkPhotos()) return true
    const dialog = this.dialog()
    // It may go by itself while it is read.
    const text = (await dialog.isVisible()) && (await dialog.innerText({ timeout: 1000 }).catch(() => ''))
    if (!text) return false
    if (text.includes('Your session has ended')) {
      await this.logInAgain()
      await this.page.waitForTimeout(REACTION_MS)
      return true
    }
    const buttons = dialog.getByRole('button')
    // A button may say more on further lines.
    const labels = (await buttons.allInnerTexts()).map((label) =>
      isOfOtherRoom(label, text) ? '' : label.replace(/\n.*/s, ''),
    )
    const answer = answerTo(text, labels, this)
    if (!answer) return false
    this.read(text, answer)
    if (this.isLeaving && /^(Save|Discard|Delete|Leave)/.test(answer)) {
      this.wayTaken = answer
      this.isLetGo = true
    }
    await buttons
      .nth(labels.indexOf(answer))
      .getByText(answer, { exact: true })
      .first()
      .tap({ timeout: 1000 })
      .catch(() => undefined)
    return true
  }

  /** Answers the app's questions until `isReached`. */
  async until(isReached: () => Promise<boolean>): Promise<void> {
    const start = Date.now()
    let lastNews = start
    while (Date.now() < Math.min(lastNews + PATIENCE_MS, start + LONGEST_MS)) {
      if (await this.answerQuestion()) lastNews = Date.now()
      else if (await isReached()) return
      await this.page.waitForTimeout(50)
    }
    throw new Error(`${this.login} waits in vain`)
  }

  /** Waits for something on the screen, and has the app try again what it could not load. */
  see(wanted: Locator): Promise<void> {
    const again = this.page.getByRole('main').getByRole('button', { name: 'Try again', exact: true }).first()
    return this.until(async () => {
      if (await wanted.isVisible()) return true
      if (await again.isVisible()) await again.tap({ timeout: 1000 }).catch(() => undefined)
      return false
    })
  }

  /** Goes to a screen of the app. */
  async open(address: string): Promise<void> {
    const { page } = this
    await page.waitForTimeout(REACTION_MS)
    // The same screen would stay, with another entry.
    const screenOf = (path: string) => path.split('/').slice(1, 3).join()
    const present = page.url().replace(/.*#!/, '')
    if (address === present) return
    if (screenOf(address) === screenOf(present)) await this.open('/home')
    // An entry that has been postponed is named by its present day.
    const onAnyDay = address.replace(/(\/detail\/\d+\/)\d+$/, '$1')
    const isThere = () => page.url().split(`#!${onAnyDay}`)[1]?.startsWith('/') === false
    // The app may just have been leading on from the screen before.
    for (let tries = 0; tries < 3 && !isThere(); tries++) await this.leave(() => this.enter(address))
  }

  /** The address bar may have kept it from the last try, and a browser does nothing for the same address. */
  enter(address: string): Promise<unknown> {
    return this.page.evaluate(
      (hash) => (location.hash = hash === location.hash ? `${hash}?` : hash),
      `#!${address}`,
    )
  }

  /** Leaves the screen, and gives the button by which it let the member go, if it has asked. */
  async leave(go: () => unknown, keepsDrafts = false): Promise<string> {
    const screen = await this.page.locator('#container > *').first().elementHandle()
    this.isLeaving = true
    this.keepsDrafts = keepsDrafts
    this.wayTaken = ''
    await this.until(async () => {
      if (await screen.isHidden()) return true
      const isGone = screen.waitForElementState('hidden', { timeout: LEAVING_MS }).catch(() => undefined)
      // One step too many would lead out of the app.
      if (this.isLetGo) await isGone
      else {
        await go()
        await this.page.waitForTimeout(REACTION_MS)
        const isAsked = this.dialog()
          .waitFor({ timeout: LEAVING_MS })
          .catch(() => undefined)
        await Promise.race([isGone, isAsked])
      }
      this.isLetGo = false
      return false
    })
    this.isLeaving = false
    if (this.wayTaken === 'Leave') this.left.push(this.current)
    return this.wayTaken
  }

  /** Waits for what comes of a tap on "Send": true when it has been taken, false when it can be sent again. */
  async hears(button: Locator, isSent: () => Promise<boolean>): Promise<boolean> {
    let timesAtRest = 0
    let hasGone = false
    await this.until(async () => {
      if ((hasGone = await isSent())) return true
      const isBusy = await button.getAttribute('aria-busy', { timeout: BUSY_LOOK_MS }).catch(() => 'true')
      // An answer and what it brings about do not show in the same moment.
      timesAtRest = isBusy ? 0 : timesAtRest + 1
      return timesAtRest > 4
    })
    return hasGone
  }

  /** The lines on the screen once nothing is under way, without what the clock changes. */
  private async linesOnShow(): Promise<string[]> {
    let lines: string[] = []
    let timesSame = 0
    await this.until(async () => {
      const before = lines.join()
      const all = await linesOn(this.page)
      lines = all.filter(Boolean).map((line) => line.replace(this.clockWords, 'lately'))
      // The app's own sign of being busy leaves out what it reads in the background, such as the count at the bell.
      const isAtRest = this.line.restMs > REACTION_MS && !(await this.page.locator('.toast').count())
      // While one slide gives way to the next, both are on show.
      const isQuiet = lines.join() === before && isAtRest
      timesSame = isQuiet ? timesSame + 1 : 0
      return timesSame > 6
    })
    return lines
  }

  /** What has come to a list since may have moved its last rows to the next page. */
  private async linesFurtherOn(): Promise<string[]> {
    const end = this.page.getByRole('main').getByRole('button', { name: 'Load more' })
    if (!(await end.isVisible())) return []
    // A list reads on by itself when its end comes near.
    await end.scrollIntoViewIfNeeded({ timeout: 1000 }).catch(() => undefined)
    return this.linesOnShow()
  }

  /** What the screen shows otherwise than after a fresh start. Who takes the phone in hand again sees it read anew. */
  async staleLines(): Promise<string[]> {
    await this.hideApp(true)
    await this.hideApp(false)
    const shown = await this.linesOnShow()
    await this.page.reload()
    // A start draws its screen piece by piece, and the home page's slides turn by themselves: the closest look counts.
    let stale: string[] | undefined
    const end = Date.now() + SLIDES_MS
    while (stale?.length !== 0 && Date.now() < end) {
      const fresh = await this.linesOnShow()
      const now = [
        ...shown.filter((line) => !fresh.includes(line)).map(onlyShown),
        ...fresh.filter((line) => !shown.includes(line)).map((line) => `"${line}" is not shown`),
      ]
      if (!stale || now.length < stale.length) stale = now
      if (stale.length) await this.page.waitForTimeout(500)
    }
    if (!stale?.length) return []
    const further = (await this.linesFurtherOn()).map(onlyShown)
    return stale.filter((difference) => !further.includes(difference))
  }
}
