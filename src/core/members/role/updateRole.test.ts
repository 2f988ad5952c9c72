/*
 * Runs updateRole against a fake server and answers the open dialog in the member's place, then
 * compares the recorded requests.
 */
import { expect, test, vi } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { dialogs } from '@/ui/dialogs/dialogs'
// Compiled here, so that it does not count against the test's time.
import './RestrictionsSheet.vue'
import { updateRole } from './updateRole'

test('an outside member is saved with what they are kept from, and not at all when that is left open', async () => {
  const seen = fakeServer(() => ({ success: true, zub: { ID: 5, name: 'Seeblick' } }))
  // Only the role requests count here, whatever else the set-up asks of the server.
  const saves = () => seen.flatMap(({ path, body }) => (path === 'admin/changeRole' ? [body] : []))
  zubGlobals.load()
  const member = { ID: 8, name: 'Ada', homezubID: 5, role: 'external' }

  const dismissed = updateRole(member)
  // The call is not awaited before this: it settles only once the dialog, which opens after its
  // code has arrived, has been answered.
  await vi.waitUntil(() => dialogs.top, { interval: 1 })
  dialogs.top?.dismiss()
  expect(await dismissed).toBe(false)
  expect(saves()).toEqual([])

  const saved = updateRole(member)
  await vi.waitUntil(() => dialogs.top, { interval: 1 })
  dialogs.top?.close(['noTasks'])
  expect(await saved).toBe(true)
  expect(saves()).toEqual([{ userID: 8, role: 'external', externalOptions: ['noTasks'] }])
})
