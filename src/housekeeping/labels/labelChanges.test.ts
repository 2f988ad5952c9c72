/*
 * Checks that deleting or deactivating a label becomes possible again when the server never
 * answers. Fake timers make the wait immediate.
 */
import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { fakeServer } from '@/core/http/fakeServer'
import { dialogs } from '@/ui/dialogs/dialogs'
import { useLabelDeactivation, useLabelDeletion } from './labelChanges'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test.each([
  ['Deletion', useLabelDeletion],
  ['Deactivation', useLabelDeactivation],
])('%s without an answer does not hold up the next one for ever', async (_, useChange) => {
  // This promise never settles, so only a time limit can end the request.
  const requests = fakeServer(() => new Promise(() => undefined))
  const setup = () => ({ change: useChange({ zubID: 5, basicSettingsType: 'housekeeping' }, vi.fn()) })
  const { change } = mount(defineComponent({ setup, render: () => null })).vm
  void change.run({ ID: 6, name: 'Cot' })
  // Lets pending promises run, so that the dialog is open before it is confirmed.
  await vi.advanceTimersByTimeAsync(0)
  dialogs.top?.close({ id: 'confirm' })
  await vi.advanceTimersByTimeAsync(0)
  // The request is out and still holds the action busy; 40 seconds later it must not.
  expect([requests.length, change.isBusy]).toEqual([1, true])
  await vi.advanceTimersByTimeAsync(40_000)
  expect(change.isBusy).toBe(false)
})
