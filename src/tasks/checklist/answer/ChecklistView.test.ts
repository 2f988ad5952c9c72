/*
 * Mounts the checklist view on an api from makeApi and checks what happens to taps and typed text
 * while time passes or the checklist is replaced. A replacement follows one order: a new api is
 * made, it is shown with the former one, and then the view gets it as its prop. Time is faked, so
 * pauses between taps and delayed sending are moved on by hand.
 */
import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { leftForms } from '@/common/form/kept/leftForms'
import { fakeServer } from '@/core/http/fakeServer'
import { answerServer, makeApi, ME, statesOf } from '../testing'
import type { WireQuest } from '../wire'
import ChecklistView from './ChecklistView.vue'

beforeEach(() => {
  answerServer()
  vi.useFakeTimers()
})
afterEach(() => vi.useRealTimers())

/**
 * A detail of 1 marks the first click of a pointer, where a click by key has 0. The height stays
 * the same for all taps here.
 */
const tapAt = (clientY: number) => ({ bubbles: true, detail: 1, clientY })

function openChecklist() {
  const api = makeApi([{ quest: 'Air the room' }])
  const view = mount(ChecklistView, { props: { api }, attachTo: document.body })
  const box = view.get('[role=checkbox]').element
  return { api, tap: () => box.dispatchEvent(new MouseEvent('click', tapAt(300))) }
}

test('the second half of a double tap does not take an answer back, but a later tap does', async () => {
  const { api, tap } = openChecklist()
  const seen: string[] = []
  // The taps fall at 0, 400 and 600 ms. The second is ignored, but the third counts although it
  // comes only 200 ms after it, so the pause is measured from the tap that took effect.
  for (const pause of [0, 400, 200]) {
    await vi.advanceTimersByTimeAsync(pause)
    tap()
    seen.push(...statesOf(api))
  }
  expect(seen).toEqual(['done', 'done', 'unset'])
})

test('a tap that comes just after the same answer of a colleague does not take it back', async () => {
  const quests = [{ quest: 'Air the room' }]
  const former = makeApi(quests, { mode: 'cooperative' })
  const view = mount(ChecklistView, { props: { api: former }, attachTo: document.body })
  const api = makeApi(quests, { mode: 'cooperative', responses: [{ questID: 1, userID: 8, state: 'done' }] })
  api.show(former)
  await view.setProps({ api })
  const seen: string[] = []
  // The first tap comes 100 ms after the colleague's answer appeared and leaves it standing; the
  // one a second later takes it back.
  for (const pause of [100, 1000]) {
    await vi.advanceTimersByTimeAsync(pause)
    view.get('[role=checkbox]').element.dispatchEvent(new MouseEvent('click', tapAt(300)))
    seen.push(...statesOf(api))
  }
  expect(seen).toEqual(['done', 'unset'])
})

test('what a member types stays while colleagues answer and change the checklist, and outlives its point', async () => {
  const leak = { quest: 'Where is the leak?', response: 'required' as const }
  let api = makeApi([leak], { mode: 'cooperative' })
  const view = mount(ChecklistView, { props: { api } })
  const field = view.get('textarea')
  async function readAnew(quests: WireQuest[], response: string): Promise<void> {
    // Quests without an ID are numbered from 1, so the colleague's answer belongs to the first
    // quest either way.
    const questID = quests[0]?.ID ?? 1
    const next = makeApi(quests, {
      mode: 'cooperative',
      responses: [{ questID, userID: 8, state: 'done', response }],
    })
    next.show(api)
    api = next
    await view.setProps({ api })
  }
  await readAnew([leak], 'Bath')
  expect(field.element.value).toBe('Bath')
  // The field was filled by a colleague and not by typing, so nothing is kept when its point goes.
  await readAnew([{ ID: 5, quest: 'Another point' }], '')
  expect(leftForms.value).toEqual([])

  await readAnew([leak], 'Bath')
  await view.get('textarea').setValue('Bath, below the')
  // formerQuestID ties quest 11 to quest 1, so the typed words move along and are not replaced by
  // "Kitchen".
  await readAnew([{ ...leak, ID: 11, formerQuestID: 1 }], 'Kitchen')
  expect(view.get('textarea').element.value).toBe('Bath, below the')
  // Quest 12 names no former one, so the typed words have no field left and are kept under the
  // title of their old point.
  await readAnew([{ ID: 12, quest: 'Another point' }], '')
  expect(leftForms.value).toMatchObject([{ title: 'Where is the leak?', words: 'Bath, below the' }])
})

test('what is typed names the answer that its member has read, not one that came later', async () => {
  const server = answerServer()
  const leak = { quest: 'Where is the leak?', response: 'required' as const }
  // As a creator, the member may change what a colleague has answered; otherwise the late answer
  // could get this one refused.
  const recipients = { [ME]: { roles: ['creater'] } } as const
  const former = makeApi([leak], { recipients })
  const view = mount(ChecklistView, { props: { api: former } })
  await view.get('textarea').setValue('Bath')
  const responses = [
    { questID: 1, activeUserID: 8, state: 'done', response: 'Kitchen', createTime: 50 },
  ] as const
  const api = makeApi([leak], { recipients, responses: [...responses] })
  api.show(former)
  await view.setProps({ api })
  await view.get('textarea').trigger('blur')
  await vi.advanceTimersByTimeAsync(200)
  // Nothing had been answered when the typing began, so "unset" is sent and not the time 50 of the
  // answer that came in between. This lets the server notice the conflict.
  expect(server.stored[0]).toMatchObject({ response: 'Bath', curQuestResponseTime: 'unset' })
})

test('what is typed before and after the phone was put away is one text', async () => {
  const api = makeApi([{ quest: 'Left behind', response: 'required' }])
  const field = mount(ChecklistView, { props: { api } }).get('textarea')
  await field.setValue('A blue ')
  // Together with the event below, this is what the page sees when the phone is put away.
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  document.dispatchEvent(new Event('visibilitychange'))
  await vi.advanceTimersByTimeAsync(1000)
  expect(api.getResponses()).toMatchObject([{ state: 'done', response: 'A blue' }])
  // The answer is sent trimmed, but the field keeps its trailing space, or the next word would be
  // joined to "blue".
  expect(field.element.value).toBe('A blue ')
})

test('a number that is too big is told once, whatever was wrong before', async () => {
  const api = makeApi([{ quest: 'Degrees', response: 'number', meta: { numberMax: '50' } }])
  const view = mount(ChecklistView, { props: { api }, attachTo: document.body })
  // Every element counts as visible and scrolling does nothing, whether or not the test DOM
  // provides these two.
  HTMLElement.prototype.checkVisibility = () => true
  HTMLElement.prototype.scrollIntoView = () => undefined
  const errors = () => view.findAll('[role=alert]').map((error) => error.text())
  const tick = () => view.get('[role=checkbox]').trigger('click')
  await tick()
  expect(errors()).toEqual(['A value is required!'])
  await vi.advanceTimersByTimeAsync(1000)
  await view.get('input').setValue('70')
  await tick()
  // One message is left: the one about the missing value has gone, and the limit from the meta is
  // added to the new one.
  expect(errors()).toEqual(['The number is too big! (≤ 50)'])
})

test.each([
  [6, { success: true, assets: { ID: 6, name: 'Water meter, cellar' } }, 'Water meter, cellar'],
  [7, { success: false, error: 'no access' }, 'Measurement Asset: You are not allowed to see this entry.'],
])(
  'a reading without a text names its meter, or says why it cannot: %#',
  async (assetID, answer, heading) => {
    fakeServer(() => answer)
    const api = makeApi([{ questType: 'measurement', response: 'number', meta: { assetID } }])
    const view = mount(ChecklistView, { props: { api } })
    const words = () => view.findAll('.head strong, .head strong + p').map((part) => part.text())
    // The name is fetched after mounting. waitFor moves the faked clock on between its attempts,
    // so it works with fake timers too.
    await vi.waitFor(() => expect(words().join(' ')).toBe(heading))
  },
)
