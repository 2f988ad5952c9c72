/*
 * Runs the detail controller against a fake server and checks the order in which requests arrive
 * while a checklist answer is stuck in the queue. The respond endpoint first has no network, then
 * works; the reads, the action and the delivered answer note their names in one list, which is
 * what the test compares.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { flushPromises } from '@vue/test-utils'
import { effectScope } from 'vue'
import { freshApp, noNetwork } from '@/core/session/testing/freshApp'
import { recordOf } from '@/lib/collections/recordOf'
// Compiled here, so that it does not count against the first test's time.
import './useTasksDetailCtrl'

/**
 * A dayID of 0 leaves it to the server which occurrence is meant.
 */
const key = { taskID: 3, dayID: 0 }
const event = {
  ...key,
  zubID: 5,
  type: 'TASK',
  recipients: [{ recipientID: 7 }],
  attachements: [{ ID: 1, title: '', role: 'checklist', item: { ID: 9, quests: [{ ID: 1 }] } }],
}
const trees = ['roomLocation/get', 'repairTypes/get', 'guestRequestTypes/get', 'tasks2/categories']
const cancel = { action: 'cancel', text: '', needsResult: false, additionalFields: [] }

beforeEach(() => localStorage.clear())

test('neither a reload nor an action on the whole item overtakes a queued answer', async () => {
  const arrived: string[] = []
  // Notes the name at the moment of the request, then gives the same event whatever was asked.
  const noting = (name: string) => () => (arrived.push(name), { success: true, event })
  const server: Record<string, unknown> = {
    'zub.json': { success: true, zubs: { 5: { ID: 5, products: ['tmChecklists'] } } },
    ...recordOf(trees, () => ({ success: true })),
    'tasks2/detail': noting('read'),
    'tasks2/doAction': noting('action'),
    'tm2/checklists/respond': noNetwork,
  }
  await (await freshApp(server)).logIn()
  const { useTasksDetailCtrl } = await import('./useTasksDetailCtrl')
  // No component is mounted, so this scope owns the controller's watchers and ends them after the
  // test.
  const scope = effectScope()
  onTestFinished(() => scope.stop())
  const ctrl = scope.run(() => useTasksDetailCtrl(key, { close: vi.fn() }))
  const quest = await vi.waitUntil(() => ctrl?.clApi?.getQuest(1))
  // The call rejects, yet the answer stays queued; the rest of the test depends on that.
  await expect(ctrl?.clApi?.respond({ state: 'done', userID: 7 }, quest)).rejects.toThrow()

  await ctrl?.reloadItem()
  await ctrl?.changeStatus({ ...cancel, userID: 'global' })
  await flushPromises()
  // Only the opening read is there: neither the reload nor the action got through ahead of the
  // answer.
  expect(arrived).toEqual(['read'])

  server['tm2/checklists/respond'] = noting('answer')
  await ctrl?.changeStatus({ ...cancel, userID: 'global' })
  // The answer goes first, so the read that follows already knows of it, and the action comes
  // last.
  expect(arrived).toEqual(['read', 'answer', 'read', 'action'])
})
