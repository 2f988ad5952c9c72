/*
 * Checks that the unread chats recover from a failed request and are read again when the member is
 * added to a chat. In both tests the fake server changes its answer midway.
 */
import { expect, test, vi } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { chatEvents } from '../core/chatEvents'
import { unreadChats } from './unreadChats'

test('the unread chats are asked for again after a lost answer', async () => {
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockReturnValue()
  let isLost = true
  fakeServer(() => {
    if (isLost) throw new TypeError('Failed to fetch')
    return { chatIds: [4, 9] }
  })
  const { chatIDs, refresh } = unreadChats()
  refresh()
  await vi.advanceTimersByTimeAsync(1000)
  expect(chatIDs.size).toBe(0)
  isLost = false
  // Nothing calls `refresh` again, so the two IDs can only come from a retry within these ten
  // seconds.
  await vi.advanceTimersByTimeAsync(10_000)
  expect(chatIDs.size).toBe(2)
})

test('a chat to which the member is added back counts only if something in it is unread', async () => {
  let chatIds = [4]
  fakeServer(() => ({ chatIds }))
  const { chatIDs, refresh } = unreadChats()
  refresh()
  await vi.waitFor(() => expect([...chatIDs]).toEqual([4]))
  chatIds = [4, 9]
  // The event names chat 5, which the server does not list, so it must stay out; 9 shows that the
  // list was asked for again.
  chatEvents.notify('newChatId', { chatID: 5 })
  await vi.waitFor(() => expect([...chatIDs]).toEqual([4, 9]))
})
