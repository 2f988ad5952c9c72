/*
 * Checks when saving a new item also sends a request that links it to the item it came from.
 */
import { expect, it } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { toTask } from '../../item/toTask'
import { linkToOrigin } from './honourIntent'

it('links a new item only to an origin that is a task', async () => {
  const requests = fakeServer(() => ({ success: true }))
  const answer = { event: toTask({ taskID: 9, dayID: 0, zubID: 5, type: 'REPAIR' }) }
  // A room's checklist names the room, which has no such ID.
  for (const taskID of [undefined, null, ''])
    await linkToOrigin.run({ linkNature: 'qvWorkGroup', taskID }, answer, false)
  // Checked before the valid link is sent, so that none of the three empty IDs can have caused a
  // request.
  expect(requests).toEqual([])
  await linkToOrigin.run({ linkNature: 'FOLLOWUP', taskID: '4' }, answer, false)
  expect(requests).toMatchObject([{ body: { data: { taskID: '4', taskGroupID: '4', linkedTaskID: 9 } } }])
})
