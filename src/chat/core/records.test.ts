/*
 * Checks how loose server data becomes chats, participants and message changes, and how keepFor
 * remembers answers. The data mixes strings with numbers and puts fields in different places.
 * Member 1 is the signed-in user throughout, so the expected own part is always that member's. The
 * helper builds an active entry with right 2, and a test overrides what it is about.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { userCore } from '@/core/session/userCore'
import { chatApi } from './chatApi'
import { chatNameOf, generateChatObject } from './chatRecord'
import { keepFor } from './keepFor'
import { toMessageChange } from './messageRecord'
import { getEnrichedParticipants, toParticipant } from './participants'

beforeEach(() => userCore.update({ ID: 1 }))

const participant = (ID: number, userID: number, more = {}) => ({
  ID,
  chatRightID: '2',
  participantStatus: 'active' as const,
  user: { ID: String(userID), name: `Member ${userID}` },
  ...more,
})

test('a member shows once, with the participation that is active, wherever its fields stand', () => {
  const info = { ID: 12, chatRightID: 1, participantStatus: 'active' as const, pinChatTime: '1', unread: 'Y' }
  // Entry 11 has left, so 12 replaces it; 13 finds an active entry held and is ignored. Entry 12
  // has its standing under info alone, and its pin time of 1 reads as 0.
  const list = getEnrichedParticipants([
    participant(11, 1, { participantStatus: 'left' }),
    { user: { ID: 1, name: 'Member 1' }, info },
    participant(13, 1),
  ])
  expect(list).toMatchObject([
    {
      ID: 1,
      participantID: 12,
      chatRightID: 1,
      pinChatTime: 0,
      unreadChat: true,
      participantStatus: 'active',
    },
  ])
})

test('a chat is named after its partner or its name, and knows the member’s own part', () => {
  const pair = generateChatObject({
    ID: '7',
    chatType: '1To1',
    participants: [participant(11, 1), participant(12, 2)],
  })
  expect([pair.ID, chatNameOf(pair), pair.currentParticipant.participantID]).toEqual([7, 'Member 2', 11])

  // The list names only member 2, so the own part has to come from currentParticipant.
  const large = generateChatObject({
    ID: 8,
    chatType: 'group',
    participants: { a: participant(12, 2, { chatRightID: 1, participantStatus: 'left' }) },
    currentParticipant: { ID: '31', chatRightID: '1' },
  })
  expect([chatNameOf(large), large.currentParticipant.participantID]).toEqual(['Group Chat', 31])
})

// In the second case the listed "1" is a value, so it beats 900 and then reads as 0. In the third,
// the null right and the absent pin fall through to the 1 and 9 beside the list.
test.each([
  ['of the list', { chatRightID: 1, pinChatTime: '900' }, { chatRightID: 2, pinChatTime: '1' }, [1, 900]],
  ['of the list, which knows that the pin is gone', { pinChatTime: '1' }, { pinChatTime: '900' }, [2, 0]],
  ['beside the list, where it lacks them', { chatRightID: null }, { chatRightID: 1, pinChatTime: 9 }, [1, 9]],
])("the member's role and pin are those %s", (_, listed, beside, expected) => {
  // Member 2 stands first as a manager, so taking the first entry instead of the member's own
  // would give the second case a right of 1.
  const { currentParticipant: own } = generateChatObject({
    ID: 7,
    participants: [participant(12, 2, { chatRightID: 1 }), participant(11, 1, listed)],
    currentParticipant: { ID: 11, participantStatus: 'active', ...beside },
  })
  expect([own.chatRightID, own.pinChatTime]).toEqual(expected)
})

test.each([
  [
    'a manager beside one who has left',
    { chatRightID: 1 },
    { chatRightID: 1, participantStatus: 'left' },
    true,
  ],
  ['a manager beside another one', { chatRightID: 1 }, { chatRightID: '1' }, false],
  ['a member of a group without a manager', {}, {}, false],
] as const)('%s', async (_, own, other, expected) => {
  const participants = [participant(11, 1, own), participant(12, 2, other)]
  fakeServer(() => ({ success: true, participants }))
  expect(await chatApi.isOnlyManager(7, toParticipant(participant(11, 1, own)))).toBe(expected)
})

test('a change touches only what the server names, and reads a deletion in both its forms', () => {
  // Text brings isDeleted with it; no other field may appear, since a default here would overwrite
  // a held record.
  expect(toMessageChange({ ID: '5', chatID: '2', text: 'new' })).toEqual({
    ID: 5,
    chatID: 2,
    text: 'new',
    isDeleted: false,
  })
  expect(toMessageChange({ ID: 5, chatID: 2, trash: '1' })).toMatchObject({ isDeleted: true })
  expect(toMessageChange({ ID: 5, chatID: 2, text: 'deleted_message' })).toMatchObject({ isDeleted: true })
})

test('an answer is kept for its time, a question under way is shared, and a failure is asked again', async () => {
  vi.useFakeTimers()
  // The mock records a call before running it, so the length is 1 during the first call, and that
  // one alone fails.
  const load = vi.fn((key: string) =>
    load.mock.calls.length === 1 ? Promise.reject(new Error()) : Promise.resolve(key),
  )
  const ask = keepFor(1000, load)
  await expect(ask('a')).rejects.toThrow()
  // Both questions come before the load has settled and share it, which makes two loads with the
  // failed one.
  expect(await Promise.all([ask('a'), ask('a')])).toEqual(['a', 'a'])
  expect(load).toHaveBeenCalledTimes(2)
  // The time runs from when the answer arrived, so 1001 milliseconds later it has passed. The fake
  // clock also drives Date.now, which keepFor reads.
  vi.advanceTimersByTime(1001)
  await ask('a')
  expect(load).toHaveBeenCalledTimes(3)
})
