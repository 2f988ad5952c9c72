/*
 * Checks the path built for an item: a poll is read through its parent, and slashes or question
 * marks in a type are encoded.
 */
import { expect, it } from 'vitest'
import { fakeServer } from './fakeServer'
import { itemBackendCall } from './itemBackendCall'

it.each([
  ['idea', 'ideas.json/3/4'],
  ['news/poll', 'news.json/3/4'],
  ['../user/logout?', '..%2Fuser%2Flogout%3F.json/3/4'],
])('reads the type %s from %s', async (type, expected) => {
  const seen = fakeServer(() => ({}))
  await itemBackendCall.get(type, 3, 4)
  expect(seen.map(({ path }) => path)).toEqual([expected])
})
