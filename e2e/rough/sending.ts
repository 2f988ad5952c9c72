import type { Locator } from '@playwright/test'
import type { Member } from './member'
import type { Random } from './random'

/** What a member knows of something that they have sent. */
export type Knowledge = 'it is there' | 'it is not there' | 'it may be there'

export interface Form {
  words: Locator
  send: Locator
  /** Whether it has been taken. By default the form has gone with its button. */
  isSent?: () => Promise<boolean>
}

export interface Sent {
  knowledge: Knowledge
  /** What stood in the form at the end. */
  words: string
  isDraft?: true
  /** The member has gone elsewhere meanwhile. */
  isElsewhere?: true
  /** They do not want it any more. */
  isGivenUp?: boolean
}

/** The words as they stand in a field, whatever kind of field it is. */
export const wordsIn = (field: Locator, timeout?: number): Promise<string> =>
  field.evaluate(
    (element) => {
      if (element instanceof HTMLInputElement || element instanceof HTMLTextAreaElement) return element.value
      return element.textContent
    },
    undefined,
    { timeout },
  )

interface Interruption {
  name: string
  weight: number
  happen?: (member: Member, form: Form) => Promise<unknown>
  /** It takes the member away from the form. */
  leaves?: true
  endsApp?: true
}

/** What may come between in the moment after "Send". */
const interruptions: Interruption[] = [
  { name: 'waits', weight: 5 },
  {
    name: 'taps again',
    weight: 2,
    happen: (_member, { send }) => send.tap({ timeout: 500 }).catch(() => undefined),
  },
  {
    name: 'goes on tapping',
    weight: 2,
    async happen({ page }, { send }) {
      const box = await send.boundingBox({ timeout: 500 }).catch(() => null)
      for (let tap = 0; box && tap < 5; tap++) {
        await page.touchscreen.tap(box.x + box.width / 2, box.y + box.height / 2)
        await page.waitForTimeout(300)
      }
    },
  },
  {
    name: 'types more',
    weight: 2,
    async happen({ page }, { words }) {
      // The form may have gone, or take no input.
      await words.tap({ timeout: 500 }).catch(() => undefined)
      await page.keyboard.press('Control+End')
      await page.keyboard.insertText(' and more')
    },
  },
  { name: 'goes back', weight: 1, leaves: true, happen: ({ page }) => page.evaluate(() => history.back()) },
  { name: 'goes home', weight: 1, leaves: true, happen: (member) => member.enter('/home') },
  { name: 'looks at another list', weight: 1, leaves: true, happen: (member) => member.enter('/guest') },
  {
    name: 'puts the phone away for a moment',
    weight: 2,
    async happen(member) {
      await member.hideApp(true)
      await member.page.waitForTimeout(300)
      await member.hideApp(false)
    },
  },
  {
    name: 'loses the network for a moment',
    weight: 2,
    async happen(member) {
      await member.setNetwork(false)
      await member.page.waitForTimeout(1500)
      await member.setNetwork(true)
    },
  },
  { name: 'has their session ended', weight: 2, happen: (member) => member.endSession() },
  { name: 'starts the app again', weight: 1, endsApp: true, happen: (member) => member.restartApp() },
]

const LONGEST_MS = 180_000

/** Sends a form until the app says that it is saved, or the member has left it. */
export async function send(member: Member, random: Random, form: Form): Promise<Sent> {
  const { name, happen, leaves, endsApp } = random.weighted(interruptions)
  const keepsDrafts = random.chance(0.5)
  const isSent = form.isSent ?? (async () => !(await form.send.isVisible()))
  member.log(`  sends it and ${name}`)
  member.expectAnswer()
  let words = await wordsIn(form.words)

  const end = Date.now() + LONGEST_MS
  for (let isFirst = true; Date.now() < end; isFirst = false) {
    await form.send.tap()
    if (isFirst && leaves) {
      const way = await member.leave(() => happen?.(member, form), keepsDrafts)
      // What has come of the save may have been told under the question.
      await member.answerQuestion()
      // Who is not asked has nothing to lose.
      if (!way || way === 'Leave') return { knowledge: 'it is there', words, isElsewhere: true }
      const knowledge = member.isInDoubt ? 'it may be there' : 'it is not there'
      return way.startsWith('Save')
        ? { knowledge, words, isDraft: true }
        : { knowledge, words, isGivenUp: true }
    }
    if (isFirst && happen) {
      await happen(member, form)
      if (endsApp) return { knowledge: 'it may be there', words, isGivenUp: await member.giveUpForm() }
      // What stands there now is what they believe to have sent, unless that had gone before they typed on.
      const present = await wordsIn(form.words, 3000).catch(() => '')
      if (present.includes(member.current)) words = present
      else if (present) await form.words.fill('')
    }
    if (await member.hears(form.send, isSent)) {
      const rest = form.isSent ? await wordsIn(form.words) : ''
      // Its request has just failed, and it is back in its field.
      if (rest.includes(member.current)) {
        words = rest
        continue
      }
      if (rest.trim()) await form.words.fill('')
      return { knowledge: 'it is there', words: words.slice(0, words.length - rest.length).trimEnd() }
    }
    words = await wordsIn(form.words)
  }
  throw new Error(`${member.login} cannot send "${words}"`)
}
