import { expect, it, vi } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { user } from '@/core/session/user'
import { chatEvents } from '../core/chatEvents'
import { toMessage } from '../core/messageRecord'
import { chatList } from './chatList'

const ME = 7
const message = (ID: number, chatID: number, userID: number) =>
  toMessage({ ID, chatID, userID, text: `Message ${ID}`, createTime: ID })

it('follows what happens in chats that it holds, and reads the others', async () => {
  user.update({ ID: ME })
  const wire = (ID: number) => ({ ID, chatType: 'group', currentParticipant: { ID: 70, userID: ME } })
  const seen = fakeServer(({ path }) =>
    /v2\/chat\?/.test(path) ? { chats: [wire(1)] } : { chat: { ...wire(2), unreadMessagesCount: '1' } },
  )
  const list = chatList()
  const facts = () => list.chats.map((chat) => [chat.ID, chat.unreadMessagesCount, chat.messages[0]?.text])
  await vi.waitFor(() => expect(facts()).toEqual([[1, 0, undefined]]))

  chatEvents.notify('message', message(5, 1, 8))
  chatEvents.notify('message', message(5, 1, 8))
  expect(facts()).toEqual([[1, 1, 'Message 5']])
  chatEvents.notify('message', message(6, 1, ME))
  expect(facts()).toEqual([[1, 1, 'Message 6']])
  const reads = seen.length
  chatEvents.notify('message', message(4, 1, 8))
  expect([facts(), seen.length]).toEqual([[[1, 1, 'Message 6']], reads + 1])
  chatEvents.notify('unreadMessagesCount', { chatID: 1, count: 0 })
  expect(facts()).toEqual([[1, 0, 'Message 6']])

  chatEvents.notify('message', message(9, 2, 8))
  await vi.waitFor(() => expect(list.chats).toHaveLength(2))
  expect(seen.at(-1)?.path).toContain('v2/chat/2?')

  // An answer that knows nothing of the newest messages takes none of them back.
  await list.read(1)
  expect(facts()).toEqual([
    [2, 1, 'Message 9'],
    [1, 0, 'Message 6'],
  ])
})
