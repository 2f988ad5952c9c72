/*
 * Runs tables of cases against real screens, a fake server and the real router. `tap` opens a
 * screen, uses one control and reports what was sent after that; `question` then reads the buttons
 * of the dialog. Cases with a question are tried with every answer and with Back, while plain
 * actions must act without asking.
 */
import { mount } from '@vue/test-utils'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { router } from '@/core/navigation/router'
import { rights } from '@/core/rights/rights'
import { user } from '@/core/session/user'
import { afterPaint } from '@/lib/dom/afterPaint'
import { pageHeader } from '@/shell/header/pageHeader'
import type { ConfirmButton } from '@/ui/dialogs/confirmConfig'
import { dialogs } from '@/ui/dialogs/dialogs'
import type { MenuAction } from '@/ui/dialogs/menuAction'
import { secondTap } from '@/ui/gestures/secondTap'
import type { ActionCase } from './actionCase'
import { itemQuestions } from './itemQuestions'
import { otherQuestions } from './otherQuestions'
import { plainActions } from './plainActions'

/**
 * Never calls back, so a screen is told of no visibility or size change.
 */
class NoObserver {
  observe = () => undefined
  disconnect = () => undefined
}

beforeEach(() => {
  dialogs.dismissAll('cancel', { force: true })
  vi.stubGlobal('IntersectionObserver', NoObserver)
  vi.stubGlobal('ResizeObserver', NoObserver)
  vi.stubGlobal('alert', () => undefined)
  const products = ['repairTool']
  // The spread is evaluated before the mock value is set, so the member keeps all other fields and
  // only the ID is fixed.
  vi.spyOn(user, 'get').mockReturnValue({ ...user.get(), ID: 7 })
  vi.spyOn(user, 'isLoggedIn').mockReturnValue(true)
  vi.spyOn(user, 'getUserIsAdmin').mockReturnValue(true)
  vi.spyOn(user, 'getSortedZubs').mockReturnValue([
    { ID: 5, name: 'Seeblick', products, users: {}, groups: {} },
  ])
  vi.spyOn(rights, 'hasAccess').mockReturnValue(true)
  // Matches any address, so that navigation to a screen outside the test still resolves.
  router.addRoute({ path: '/:any(.*)', component: {} })
})

const topDialog = <Props>() => vi.waitUntil(() => dialogs.top?.props as Props | undefined)
const nextTask = () => new Promise((resolve) => setTimeout(resolve))

/** Opens the screen and taps. */
async function tap({ screen, props, address = '/', route = '/', answers = {}, taps }: ActionCase) {
  router.addRoute({ path: route, component: {} })
  await router.push(address)
  // Empty while the screen loads, so answers come at once. A test that adds a promise later holds
  // back the requests made from then on.
  const held: Promise<unknown>[] = []
  const seen = fakeServer(async ({ path }) => {
    await Promise.all(held)
    // Answers are found by path without its query, and may override the success.
    return { success: true, ...answers[path.replace(/\?.*/, '')] }
  })
  const wrapper = mount(screen, { props, global: { plugins: [router] } })
  onTestFinished(() => wrapper.unmount())

  // The last answer may have moved the control.
  await vi.waitUntil(() => !secondTap.isKeptOut, { timeout: 3000 })
  const [control, entry] = taps
  const button = () =>
    wrapper.findAll('button').find((one) => [one.text(), one.attributes('aria-label')].includes(control))
  // Some controls sit in the page header's menu, outside the mounted screen, so both places are
  // searched and the menu wins.
  const row = () => (pageHeader.state.menu ?? []).find((one) => one && one.label === control)
  await vi.waitUntil(() => row() ?? button())
  // What is below the head of a screen reads its own a frame later.
  await afterPaint()
  await nextTask()
  // Paths requested until now count as reading. A path has to be new after the tap to appear in
  // `sent`.
  const known = new Set(seen.map(({ path }) => path))
  const chosen = row()
  if (chosen) void chosen.run()
  else void button()?.trigger('click')
  // A second name in `taps` means that the control opens a menu, whose entry is picked by closing
  // the dialog with it.
  if (entry) {
    const { actions } = await topDialog<{ actions: MenuAction[] }>()
    dialogs.top?.close(actions.find(({ label }) => label === entry))
  }
  return {
    wrapper,
    held,
    /** What was sent since, apart from reading anew. */
    sent: () => seen.filter(({ path }) => !known.has(path)),
  }
}

async function question(): Promise<ConfirmButton[]> {
  const { config } = await topDialog<{ config: { buttons: ConfirmButton[] } }>()
  return config.buttons
}

const questions = Object.entries({ ...itemQuestions, ...otherQuestions })

test.each(questions)('%s: only the answer that says so sends it', async (_, one) => {
  const left = new Set(Object.keys(one.sends))
  // Each answer in turn, and at last Back.
  for (let index = 0, count = 1; index <= count; index++) {
    // Every round opens the screen anew, because an answer closes the dialog and may leave the
    // page.
    const { sent } = await tap(one)
    const buttons = await question()
    // The number of answers is known only once the dialog is open. With two buttons the rounds are
    // 0, 1 and, past the last button, 2 for Back.
    count = buttons.length
    const answer = buttons[index]
    const expected = answer && one.sends[answer.text]
    if (answer) dialogs.top?.close(answer)
    else dialogs.top?.leave('backPressed')
    left.delete(answer?.text ?? '')

    // An answer that should send nothing does not wait here; the next task still gives a stray
    // request time to show up.
    await vi.waitUntil(() => sent().length || !expected)
    await nextTask()
    // The lengths of the arrays must match too, so a second request fails the test, as does any
    // request after Back.
    expect(sent(), answer?.text ?? 'Back').toMatchObject(expected ? [expected] : [])
    expect(router.currentRoute.value.path).toBe((expected && one.leadsTo) ?? one.address ?? '/')
    expect(dialogs.top).toBeUndefined()
  }
  // Catches a case that lists an answer the dialog never had, which the loop alone would pass
  // over.
  expect([...left], 'answers that were not offered').toEqual([])
})

test.each(questions.filter(([, { leadsTo }]) => leadsTo))(
  '%s: a late answer leaves the member where they have gone',
  async (_, one) => {
    const { held, sent } = await tap(one)
    const release: (() => void)[] = []
    // Added after the screen has loaded, so only the request of the answer is held.
    held.push(new Promise<void>((resolve) => release.push(resolve)))
    const buttons = await question()
    dialogs.top?.close(buttons.find(({ text }) => text in one.sends))
    // The request must be under way before the member moves on, or the late answer would not be
    // what is tested.
    await vi.waitUntil(() => sent().length)
    await router.push('/tasks/create/5')
    release.forEach((answer) => answer())
    await nextTask()
    // The answer would normally lead to `leadsTo`, but must not pull the member away from the page
    // they chose meanwhile.
    expect(router.currentRoute.value.path).toBe('/tasks/create/5')
  },
)

test.each(Object.entries(plainActions))('%s', async (_, one) => {
  const { sent, wrapper } = await tap(one)
  // Cases that send nothing pass at once and are judged by the event in `ends`, if they name one.
  await vi.waitUntil(() => sent().length || !one.sends)
  await nextTask()
  expect(sent()).toMatchObject(one.sends ? [one.sends] : [])
  if (one.ends) expect(wrapper.emitted()).toHaveProperty(one.ends)
  expect(dialogs.top).toBeUndefined()
})
