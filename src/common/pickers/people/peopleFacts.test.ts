/*
 * Checks how votes and reads are reduced to one time per member, on an item that mixes text and
 * numbers for IDs and times.
 */
import { expect, it } from 'vitest'
import { readsOf, votesOf, type PeopleItem } from './peopleFacts'

const item: PeopleItem = {
  lastChange: '200',
  lastAction: 300,
  replies: [
    { userID: '1', answerID: '8', createTime: 20 },
    { userID: 1, answerID: 7, createTime: 10 },
  ],
  roles: [
    { recipientID: 1, roles: ['recipient'], readTime: 100, latestReadTime: 100 },
    { objID: '2', roles: ['recipientViaGroup'], readTime: 100, latestReadTime: 200 },
    { recipientID: 3, roles: ['recipient'], readTime: '0', latestReadTime: '0' },
    { recipientID: 4, roles: ['creator'], readTime: 400, latestReadTime: 400 },
  ],
}

it("gives a vote's own time for an answer, and the latest for the poll", () => {
  // Member 1 chose answer 7 at 10 and answer 8 at 20, so the poll as a whole gives 20. Nobody
  // chose 9.
  expect([7, 8, 9, undefined].map((answer) => votesOf(item, answer).get(1))).toEqual([10, 20, undefined, 20])
})

// The times to reach are 0, 200 and 300. Member 1 last read at 100, member 2 at 200; member 3 has
// time 0 and member 4 is no recipient.
it.each([
  [0, [1, 2]],
  [1, [2]],
  [2, []],
] as const)('counts as read with readChanges %i: %j', (readChanges, readers) => {
  expect([...readsOf(item, readChanges).keys()]).toEqual(readers)
})
