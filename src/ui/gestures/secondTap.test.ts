import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import ActionSheet from '../dialogs/ActionSheet.vue'
import { secondTap } from './secondTap'

afterEach(() => vi.useRealTimers())

const tap = (clientY: number, clientX = 100) =>
  new MouseEvent('click', { detail: 1, clientX, clientY, bubbles: true })

it('keeps the second tap out for a full second from when the change shows, and no other tap', async () => {
  vi.useFakeTimers()
  dispatchEvent(tap(700))
  void secondTap.keepOut()
  const second = tap(710)
  dispatchEvent(second)
  expect([second, tap(400), tap(710, 300)].map((one) => secondTap.isSecond(one))).toEqual([
    true,
    false,
    false,
  ])
  // The frame on which the change shows comes first.
  await vi.advanceTimersToNextTimerAsync()
  await vi.advanceTimersByTimeAsync(990)
  // Whoever goes on tapping does not get through.
  const third = tap(705)
  dispatchEvent(third)
  expect(secondTap.isSecond()).toBe(true)
  await vi.advanceTimersByTimeAsync(990)
  const fourth = tap(705)
  await vi.advanceTimersByTimeAsync(20)
  expect(secondTap.isSecond(tap(705))).toBe(false)
  // What the change has still to draw can hold a tap up until now.
  dispatchEvent(fourth)
  expect(secondTap.isSecond()).toBe(true)
})

it('does not choose from a menu that has come up under the finger', async () => {
  dispatchEvent(tap(20))
  const sheet = mount(ActionSheet, {
    props: { title: 'Change status', actions: [{ label: 'Discard', run: () => undefined }] },
    attachTo: document.body,
  })
  await flushPromises()
  const discard = sheet.get('.list-row button').element
  discard.dispatchEvent(tap(20))
  expect(sheet.emitted('close')).toBeUndefined()
  discard.dispatchEvent(tap(20, 300))
  expect(sheet.emitted('close')).toHaveLength(1)
  sheet.unmount()
})
