/*
 * Logs in to a fresh app with two zubs, of which only 5 has the checklist product, and builds
 * checklist interfaces from an item, a copy and a bare subject.
 */
import { expect, it } from 'vitest'
import { freshApp } from '@/core/session/testing/freshApp'
import { recordOf } from '@/lib/collections/recordOf'
import { toTask } from './toTask'

it("makes an item's checklist interface where the zub has checklists", async () => {
  const zubs = { 2: { ID: 2, products: [] }, 5: { ID: 5, products: ['tmChecklists'] } }
  const trees = ['roomLocation/get', 'repairTypes/get', 'guestRequestTypes/get', 'tasks2/categories']
  const app = await freshApp({
    'zub.json': { success: true, zubs },
    ...recordOf(trees, () => ({ success: true })),
  })
  await app.logIn()
  // Loaded only after the login, since a static import would run before the fresh app exists.
  const { getChecklistApi } = await import('./itemChecklist')
  const walk = toTask({
    taskID: 3,
    dayID: 4,
    zubID: 5,
    type: 'WALK',
    createrID: 7,
    options: { finishType: 'all' },
    recipients: [{ recipientID: 7 }, { recipientID: 8, stateString: 'inactive' }],
    attachements: [{ ID: 1, title: '', role: 'checklist', item: { ID: 9, quests: [] } }],
  })

  // Member 7 is the one logged in, hence "creater"; inactive member 8 keeps an entry without
  // roles.
  expect(getChecklistApi({ item: walk })).toMatchObject({
    subject: { taskID: 3, dayID: 4 },
    checklist: { ID: 9, mode: 'each' },
    recipients: { 7: { roles: ['recipient', 'creater'] }, 8: { roles: [] } },
    options: { cannotRemoveChecklist: true },
  })
  // A copy must not carry the key of the item it came from.
  expect(getChecklistApi({ item: walk, cleanCopy: true })?.subject).not.toHaveProperty('taskID')
  expect(getChecklistApi({ subject: { zubID: 5, type: 'TASK' } })).toMatchObject({
    noChecklist: true,
    recipients: { 7: { roles: ['admin'] } },
  })
  // The product decides, even though this item has a checklist.
  expect(getChecklistApi({ item: { ...walk, zubID: 2 } })).toBeUndefined()
})
