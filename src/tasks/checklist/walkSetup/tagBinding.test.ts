/*
 * Checks when a scanned tag is refused for a checkpoint because another one carries it already, or
 * because the scan is empty.
 */
import { expect, test } from 'vitest'
import type { QuestMeta } from '../records'
import { readQuest } from '../wire'
import { bindingError, type ScannedTag } from './tagBinding'

test.each<[QuestMeta, ScannedTag, boolean, boolean]>([
  [{ nfcID: 'a' }, { nfcID: 'a' }, true, true],
  [{ nfcID: 'a' }, { nfcID: 'a' }, false, false],
  [{ smartTagID: '\u0004door' }, { smartTagID: 'door' }, true, true],
  [{ nfcID: 'a', smartTagID: '' }, { smartTagID: 'door' }, true, false],
  [{}, { smartTagID: 'door' }, true, false],
  [{}, { nfcID: '', smartTagID: '' }, true, true],
])('beside %j the scan %j (NFC IDs compared: %s) is refused: %s', (meta, tag, comparesNfcIds, isRefused) => {
  const quests = [readQuest({ meta }), readQuest({})]
  expect(bindingError(quests, quests[1], tag, comparesNfcIds, true) !== undefined).toBe(isRefused)
})

test.each([
  [true, undefined],
  [false, expect.stringContaining('already used this code') as string],
])('a tag that is read twice before an inspected point, in a fixed order: %s', (hasFixedOrder, error) => {
  const quests = [readQuest({ meta: { nfcID: 'a' } }), readQuest({}), readQuest({})]
  // In a fixed order only index 1 is a neighbour of index 2, so the tag at index 0 does not
  // matter; in a free order it does.
  expect(bindingError(quests, quests[2], { nfcID: 'a' }, true, hasFixedOrder)).toEqual(error)
})
