/*
 * Checks that paging through participants goes by the rows received, not by the distinct people
 * among them.
 */
import { expect, test } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { chatApi } from './chatApi'

test('whoever is listed twice does not end the list of participants', async () => {
  // `index || 1` lists user 1 twice: 1000 rows but 999 people, so user 1000 comes with the second
  // page.
  const pages = [Array.from({ length: 1000 }, (_, index) => index || 1), [1000]]
  const requests = fakeServer(() => ({
    success: true,
    participants: pages.shift()?.map((userID) => ({ userID })),
  }))
  const all = await chatApi.getAllParticipants(5)
  expect([all.length, all.at(-1)?.ID, requests.length]).toEqual([1000, 1000, 2])
})
