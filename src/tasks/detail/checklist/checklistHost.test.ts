/*
 * Tests how a scan finds its checkpoint, how a scanned checkpoint ends up when its answer fails,
 * and how an earlier item's answers are carried over. The first test calls checkpointOf directly;
 * the other two go through the answers of a fake server and check the states or requests that
 * result.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { effectScope, shallowRef } from 'vue'
import { nativeBridge } from '@/core/host/nativeBridge'
import { fakeServer } from '@/core/http/fakeServer'
import { smartTagAddress } from '@/core/nfc/tagCode'
import { vibration } from '@/platform/vibration'
import { answerServer, bodyOf, makeApi, ME, offline, statesOf } from '../../checklist/testing'
import type { ScannedTag } from '../../checklist/walkSetup/tagBinding'
import { checkpointOf } from './checkpointScan'
import { loadPrevCheckpoints } from './previousAnswers'
import { useCheckpointScan } from './useCheckpointScan'

/**
 * The first checkpoint can only be found by its NFC ID, as its code is empty. The last one has a
 * code with the leading character that a QR code lacks. The outcomes below are the quests' IDs,
 * which match their positions from 1.
 */
const quests = [
  { questType: 'checkpoint', meta: { nfcRequired: true, nfcID: '4:1a', smartTagID: '' } },
  { questType: 'quest' },
  { questType: 'checkpoint', meta: { tagRequired: true, smartTagID: '\u0004door' } },
] as const

// Each row gives the name, whether the order is fixed, the IDs already answered, the scan and the
// outcome. In the row with the longer code, "back-door" contains "door" once the leading character
// is gone, so quest 3 is found.
test.each<[string, boolean, number[], ScannedTag, number | string]>([
  ['the next tag', true, [], { nfcID: '4:1a', smartTagID: '' }, 1],
  ['a later tag', true, [], { smartTagID: 'door' }, 'wrong'],
  ['a tag while a question is next', true, [1], { smartTagID: 'door' }, 'ignored'],
  ['the QR code of a tag that was bound by NFC', true, [1, 2], { smartTagID: 'door' }, 3],
  ['a longer code, in free order', false, [], { nfcID: '9', smartTagID: '\u0004back-door' }, 3],
  ['a passed checkpoint, in free order', false, [1], { nfcID: '4:1a' }, 1],
  ['an unknown tag, in free order', false, [], { nfcID: '9', smartTagID: 'other' }, 'wrong'],
])('scanning %s', (_, fixedOrder, answered, scan, outcome) => {
  const responses = answered.map((questID) => ({ questID, state: 'done' as const, userID: ME }))
  const found = checkpointOf(makeApi([...quests], { fixedOrder, responses }), scan)
  // A found quest is compared by its ID, the two refusing words as they are.
  expect(typeof found === 'string' ? found : found.ID).toBe(outcome)
})

// A refusal takes the answer back to unset, while a dropped connection leaves it done. The last
// vibration has to tell the two apart.
test.each([
  [
    'a refusal',
    () => Response.json({ errors: [{ key: 'expired' }] }, { status: 403 }),
    'unset',
    [100, 200, 100, 200, 100],
  ],
  ['a dropped connection', offline, 'done', 50],
])('after %s a scanned checkpoint shows, and feels, as it stands', async (_, fault, state, lastVibration) => {
  answerServer().fault = fault
  const api = makeApi([{ questType: 'checkpoint', meta: { tagRequired: true, smartTagID: 'door' } }], {
    fixedOrder: true,
  })
  vi.spyOn(nativeBridge, 'scanQR').mockResolvedValue({ text: smartTagAddress('door'), format: 'QR_CODE' })
  const vibrate = vi.spyOn(vibration, 'vibrate')
  const scope = effectScope()
  // The composable runs outside a component, so the scope has to be stopped by hand. Registered
  // here, this happens even if an expectation fails.
  onTestFinished(() => scope.stop())

  await scope.run(() => useCheckpointScan(shallowRef(api)))?.scanQR()
  // Only the last vibration counts, since an earlier one may come before the server's answer is
  // known.
  await vi.waitFor(() => expect(vibrate).toHaveBeenLastCalledWith(lastVibration))
  expect(statesOf(api)).toEqual([state])
})

test('earlier answers go to the quests at the same positions, except headlines and answered ones', async () => {
  const api = makeApi([{ questType: 'headline' }, { questType: 'quest' }, { questType: 'quest' }], {
    responses: [{ questID: 3, state: 'done', userID: ME }],
  })
  // The earlier list has the IDs 51 to 53 at positions 1 to 3, so answers can be matched by
  // position only, not by ID.
  const event = {
    attachements: [{ role: 'checklist', item: { quests: [1, 2, 3].map((pos) => ({ ID: 50 + pos, pos })) } }],
    clResponses: [51, 52, 53].map((questID) => ({ questID, state: 'done', response: `value ${questID}` })),
  }
  const requests = fakeServer(() => ({ success: true, event }))
  await loadPrevCheckpoints({ taskID: 2, dayID: 0 }, () => api)
  // The first request reads the earlier item. Of the three answers, 51 falls on the headline and
  // 53 on the answered quest, so only 52 is sent, to quest 2 and as unset although it was done
  // before.
  expect(requests.slice(1).map(bodyOf)).toMatchObject([{ questID: 2, state: 'unset', response: 'value 52' }])
})
