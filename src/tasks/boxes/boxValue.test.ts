/*
 * Mounts BoxValue with a single row, to check how it treats links in texts and how it turns stored
 * IDs into names.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { zubs } from '@/core/zubs/zubs'
import BoxValue from './BoxValue.vue'

test("a link in a box's text leaves the app through its own door", async () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  const row = { type: 'text', label: 'Note', value: '<a href="https://far.test/">Manual</a>' }
  const box = mount(BoxValue, { props: { row, typeName: () => undefined }, attachTo: document.body })
  const event = new MouseEvent('click', { bubbles: true, cancelable: true })
  box.get('a').element.dispatchEvent(event)
  expect(event.defaultPrevented).toBe(true)
  // The click is cancelled at once, but window.open may be called later, so the test waits for it.
  await vi.waitUntil(() => open.mock.calls.length, { interval: 1 })
  expect(open.mock.calls[0]?.[0]).toBe('https://far.test/')
})

test('those who are stored by their IDs show by name', () => {
  const ines = { ID: 3, name: 'Ines Carvalho', homezubID: 1, isActivated: 1 }
  zubs.set({ 1: { ID: 1, name: '', products: [], users: { 3: ines }, groups: {} } })
  // The ID is a string here and a number in the user record. Label and name are separate elements,
  // so their texts join without a space.
  const row = { type: 'user_group', label: 'Told', value: '[{"type":"user","ID":"3"}]' }
  expect(mount(BoxValue, { props: { row, typeName: () => undefined } }).text()).toBe('ToldInes Carvalho')
})
