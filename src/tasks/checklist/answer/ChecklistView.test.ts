import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { answerServer, makeApi, statesOf } from '../testing'
import ChecklistView from './ChecklistView.vue'

beforeEach(() => {
  answerServer()
  vi.useFakeTimers()
})
afterEach(() => vi.useRealTimers())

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
  for (const pause of [0, 900, 200]) {
    await vi.advanceTimersByTimeAsync(pause)
    tap()
    seen.push(...statesOf(api))
  }
  expect(seen).toEqual(['done', 'done', 'unset'])
})

test('the second half of the tap that has opened the screen answers nothing', async () => {
  vi.spyOn(Element.prototype, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 280, 390, 60))
  dispatchEvent(new MouseEvent('click', tapAt(310)))
  const { api, tap } = openChecklist()
  await vi.advanceTimersByTimeAsync(600)
  tap()
  expect(statesOf(api)).toEqual(['unset'])
})

test("a colleague's answer shows, unless the member is typing their own", async () => {
  const quests = [{ quest: 'Where is the leak?', response: 'required' as const }]
  const answered = (response: string) =>
    makeApi(quests, { mode: 'cooperative', responses: [{ questID: 1, userID: 8, state: 'done', response }] })
  const view = mount(ChecklistView, { props: { api: makeApi(quests, { mode: 'cooperative' }) } })
  const field = view.get('textarea')
  await view.setProps({ api: answered('Bath') })
  expect(field.element.value).toBe('Bath')
  await field.setValue('Bath, below the')
  await view.setProps({ api: answered('Kitchen') })
  expect(field.element.value).toBe('Bath, below the')
})
