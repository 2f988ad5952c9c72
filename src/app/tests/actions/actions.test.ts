/*
 * Plays the cases of the three case files against mounted screens and a fake server, from the tap
 * to the request. open() mounts a screen and returns handles on it, tap() presses the control, and
 * question() waits for the dialog that asks back. What was sent is found by leaving out the paths
 * that were already known at the tap. Questions are run with each answer and with Back, some also
 * with a late, lost or refused answer. The dialogs, the router and the user are shared by all
 * tests, so beforeEach puts them into a known state first.
 */
import { mount } from '@vue/test-utils'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { fakeServer, type SeenRequest } from '@/core/http/fakeServer'
import { router } from '@/core/navigation/router'
import { rights } from '@/core/rights/rights'
import { user } from '@/core/session/user'
import { afterPaint } from '@/lib/dom/afterPaint'
import { rootBus } from '@/lib/rootBus'
import { pageHeader } from '@/shell/header/pageHeader'
import { startPageFlags } from '@/shell/screen/pageFlags'
import type { ConfirmButton } from '@/ui/dialogs/confirmConfig'
import { dialogs } from '@/ui/dialogs/dialogs'
import type { MenuAction } from '@/ui/dialogs/menuAction'
import type { ActionCase, AskingCase } from './actionCase'
import { itemQuestions } from './itemQuestions.cases'
import { otherQuestions } from './otherQuestions.cases'
import { plainActions } from './plainActions.cases'

startPageFlags()
const alert = vi.fn()

class NoObserver {
  observe = () => undefined
  disconnect = () => undefined
}

beforeEach(() => {
  // The dialog stack outlives a test, so one left open by a failed case would be taken for the
  // next one's question.
  dialogs.dismissAll('cancel', { force: true })
  vi.stubGlobal('IntersectionObserver', NoObserver)
  vi.stubGlobal('ResizeObserver', NoObserver)
  vi.stubGlobal('alert', alert.mockClear())
  const products = ['repairTool']
  // The acting member is 7 throughout, so a case with createrID 8 is about someone else's task.
  vi.spyOn(user, 'get').mockReturnValue({ ...user.get(), ID: 7 })
  vi.spyOn(user, 'isLoggedIn').mockReturnValue(true)
  vi.spyOn(user, 'getUserIsAdmin').mockReturnValue(true)
  vi.spyOn(user, 'getSortedZubs').mockReturnValue([
    { ID: 5, name: 'Seeblick', products, users: {}, groups: {} },
  ])
  vi.spyOn(rights, 'hasAccess').mockReturnValue(true)
  // Catches whatever address a screen leads to, so that a push to '/tasks' resolves without the
  // real routes. The route of a case is more specific and still wins, which gives the screen its
  // params.
  router.addRoute({ path: '/:any(.*)', component: {} })
})

const topDialog = <Props>() => vi.waitUntil(() => dialogs.top?.props as Props | undefined)
const nextTask = () => new Promise((resolve) => setTimeout(resolve))

/**
 * What a task offers next is read after each step, and whether its checklist is still open before one. So is what a colleague has made
 * of a reading or of a room.
 */
const FURTHER_READS = [
  'tasks2/addListingDetails.json',
  'tasks2/detail',
  'assetManagement/measurements.json',
  'housekeeping/work/details',
]

/**
 * Cuts off the query, so that reads of the same path with different parameters count as one.
 */
const baseOf = ({ path }: Pick<SeenRequest, 'path'>) => path.replace(/\?.*/, '')

/**
 * The address is reached and the server stands before the screen is mounted, because a screen may
 * read both as soon as it is set up.
 */
async function open({ screen, props, address = '/', route = '/', answers = {}, taps }: ActionCase) {
  router.addRoute({ path: route, component: {} })
  await router.push(address)
  const held: Promise<unknown>[] = []
  /** What is answered in place of `answers`, by path. */
  const others: Record<string, () => unknown> = {}
  const seen = fakeServer(async (request) => {
    // Holds back the answer, not the request: seen has it already while this waits. Only requests
    // that come after a push to held are delayed by it.
    await Promise.all(held)
    const path = baseOf(request)
    // An entry in others goes first, and can be changed while the screen is open. Otherwise the
    // case's own answer is laid over a plain success.
    return others[path]?.() ?? { success: true, ...answers[path] }
  })
  const wrapper = mount(screen, { props, global: { plugins: [router], stubs: { teleport: true } } })
  onTestFinished(() => wrapper.unmount())

  const [control, entry] = taps
  const button = () =>
    wrapper.findAll('button').find((one) => [one.text(), one.attributes('aria-label')].includes(control))
  // The control can be an entry of the page header's menu, which is state and not part of the
  // mounted screen. It goes before a button of the same name.
  const row = () => (pageHeader.state.menu ?? []).find((one) => one && one.label === control)
  let known = new Set<string>()

  return {
    wrapper,
    held,
    others,
    seen,
    async tap(): Promise<void> {
      await vi.waitUntil(() => row() ?? button())
      // What is below the head of a screen reads its own a frame later.
      await afterPaint()
      await nextTask()
      // Taken at each tap, after the screen has loaded. A path that was read before is left out of
      // sent() from here on, even if the action itself calls it.
      known = new Set([...seen.map(baseOf), ...FURTHER_READS])
      const chosen = row()
      // Not awaited, as the action may stay pending until its question is answered, which happens
      // only after this returns.
      if (chosen) void chosen.run()
      else void button()?.trigger('click')
      if (!entry) return
      const { actions } = await topDialog<{ actions: MenuAction[] }>()
      // Closing the menu with the chosen action is what picks it. The dialog that the action opens
      // comes after that.
      dialogs.top?.close(actions.find(({ label }) => label === entry))
    },
    /** What was sent since, apart from reading anew. */
    sent: () => seen.filter((request) => !known.has(baseOf(request))),
  }
}

/** Opens the screen and taps. */
async function tap(one: ActionCase) {
  const opened = await open(one)
  await opened.tap()
  return opened
}

async function question(): Promise<ConfirmButton[]> {
  const { config } = await topDialog<{ config: { buttons: ConfirmButton[] } }>()
  return config.buttons
}

const questions = Object.entries({ ...itemQuestions, ...otherQuestions })

test.each(questions)('%s: only the answer that says so sends it', async (_, one) => {
  // Collects the answers that have not come up yet, so that a renamed button fails the test at the
  // end instead of being skipped.
  const left = new Set(Object.keys(one.sends))
  // Each answer in turn, and at last Back.
  for (let index = 0, count = 1; index <= count; index++) {
    const { sent } = await tap(one)
    const buttons = await question()
    count = buttons.length
    const answer = buttons[index]
    const expected = answer && one.sends[answer.text]
    if (answer) dialogs.top?.close(answer)
    else dialogs.top?.leave('backPressed')
    left.delete(answer?.text ?? '')

    // Passes at once if nothing is expected. The further task below then gives an unwanted request
    // the time to show up.
    await vi.waitUntil(() => sent().length || !expected)
    await nextTask()
    expect(sent(), answer?.text ?? 'Back').toMatchObject(expected ? [expected] : [])
    // Only an answer that sends may lead away: Delete on a task ends at '/tasks', whereas Back
    // leaves the member at the task's own address.
    expect(router.currentRoute.value.path).toBe((expected && one.leadsTo) ?? one.address ?? '/')
    expect(dialogs.top).toBeUndefined()
  }
  expect([...left], 'answers that were not offered').toEqual([])
})

test.each(questions.filter(([, { leadsTo }]) => leadsTo))(
  '%s: a late answer leaves the member where they have gone',
  async (_, one) => {
    const { held, sent } = await tap(one)
    const release: (() => void)[] = []
    // Pushed once the screen has loaded, so that only the answer to the action is held back.
    held.push(new Promise<void>((resolve) => release.push(resolve)))
    const buttons = await question()
    dialogs.top?.close(buttons.find(({ text }) => text in one.sends))
    await vi.waitUntil(() => sent().length)
    await router.push('/tasks/create/5')
    release.forEach((answer) => answer())
    await nextTask()
    expect(router.currentRoute.value.path).toBe('/tasks/create/5')
  },
)

const noAnswer = () => Promise.reject(new TypeError('Failed to fetch'))
const noItem = () => Response.json({ success: false }, { status: 404 })

/** Opens an action that can be tried again and again, each time with another answer. */
async function openAgainAndAgain({ look = { path: '' }, ...one }: AskingCase) {
  const opened = await open(one)
  const { others, seen } = opened
  // Takes only the first answer in sends. For a task that repeats this is Delete, and never the
  // one for all repeats.
  const [text, request] = Object.entries<{ path?: string }>(one.sends)[0] ?? []
  const path = request?.path ?? ''
  // Counts in everything seen rather than in sent(), since a second tap would add the path of the
  // write to the known ones.
  const count = (of: string) => seen.filter((one) => baseOf(one) === of).length
  return {
    writes: () => count(path),
    reads: () => count(look.path),
    // From here on the look finds the action done: either with the answer that the case gives for
    // it, or with a 404 because the item is gone.
    finish: () => (others[look.path] = () => (look.ifDone ? { success: true, ...look.ifDone } : noItem())),
    act: async (answer: () => unknown): Promise<void> => {
      others[path] = answer
      const before = count(path)
      await opened.tap()
      const buttons = await question()
      dialogs.top?.close(buttons.find((button) => button.text === text))
      await vi.waitUntil(() => count(path) > before)
    },
  }
}

const removals = questions.filter(([, { look }]) => look)

test.each(removals)('%s: has gone if it arrived and only the answer was lost', async (_, one) => {
  const { act, finish, reads, writes } = await openAgainAndAgain(one)
  const before = reads()
  // Set before the tap, so that the look after the lost answer already finds the item gone.
  finish()
  await act(noAnswer)
  await vi.waitUntil(() => reads() > before)
  await vi.waitUntil(() => router.currentRoute.value.path === (one.leadsTo ?? one.address ?? '/'))
  await nextTask()
  // One write and no dialog: the lost answer neither led to a second attempt nor was told as a
  // failure.
  expect([writes(), dialogs.stack.length]).toEqual([1, 0])
})

test.each(removals)('%s: a refusal is told, and what is on show is read anew', async (_, one) => {
  // Some log it, too.
  vi.spyOn(console, 'error').mockReturnValue()
  const { act } = await openAgainAndAgain(one)
  const readAnew = vi.fn()
  onTestFinished(rootBus.on('readAnew', readAnew))
  await act(noItem)
  await vi.waitFor(() => expect(readAnew).toHaveBeenCalledExactlyOnceWith('outdated'))
  await nextTask()
  // Some actions tell by an alert and others by a dialog, so the sum has to be 1: told, but not
  // twice.
  expect(alert.mock.calls.length + dialogs.stack.length).toBe(1)
  expect(router.currentRoute.value.path).toBe(one.address ?? '/')
})

test.each(Object.entries(plainActions))('%s', async (_, one) => {
  const { sent, wrapper } = await tap(one)
  // A case without sends must send nothing, and is checked after one more task.
  await vi.waitUntil(() => sent().length || !one.sends)
  await nextTask()
  expect(sent()).toMatchObject(one.sends ? [one.sends] : [])
  if (one.ends) expect(wrapper.emitted()).toHaveProperty(one.ends)
  expect(dialogs.top).toBeUndefined()
})
