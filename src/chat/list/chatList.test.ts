/*
 * Runs the chat list against a fake server that answers pages of ten and single chats from one
 * array. setUp leaves the chats 45 to 36 held. The tests then change the array, send signals
 * through chatEvents, or both, and check whether the server's answer or what is held wins.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { user } from '@/core/session/user'
import { chatEvents } from '../core/chatEvents'
import type { WireChat } from '../core/chatRecord'
import { toMessage } from '../core/messageRecord'
import { chatList } from './chatList'

const ME = 7
/**
 * A higher ID also means a later time, so the numbers tell which message is newer.
 */
const message = (ID: number, chatID: number, userID: number) =>
  toMessage({ ID, chatID, userID, text: `Message ${ID}`, createTime: ID })

/** The private chats 45 to 1, each with the member of that number. The phone has read the first ten. */
async function setUp() {
  const server = { chats: [] as WireChat[], hold: Promise.resolve() }
  const requests = fakeServer(async ({ path }) => {
    const offset = Number(/offset=(\d+)/.exec(path)?.[1])
    // The closing "?" keeps chat 4 from matching the path of chat 45.
    const answer = path.startsWith('v2/chat?')
      ? { chats: server.chats.slice(offset, offset + 10) }
      : { chat: server.chats.find(({ ID }) => path.startsWith(`v2/chat/${String(ID)}?`)) }
    // Written out before the wait, so an answer that is held back shows the chats as they were
    // when it was asked for.
    const sent = JSON.stringify(answer)
    await server.hold
    return JSON.parse(sent) as unknown
  })
  const list = chatList()
  // An empty answer drops whatever the list still holds, so the next refresh reads just one page.
  await list.refresh()
  server.chats = Array.from({ length: 45 }, (_, index) => ({
    ID: 45 - index,
    createTime: 45 - index,
    otherUser: { ID: 45 - index, name: `Member ${45 - index}` },
    currentParticipant: { ID: 70, participantStatus: 'active' },
  }))
  await list.refresh()
  const shown = (chatID: number) => list.chats.find(({ ID }) => ID === chatID)
  return {
    server,
    requests,
    list,
    serverHas: (ID: number, fields: Partial<WireChat>) =>
      Object.assign(server.chats.find((chat) => chat.ID === ID) ?? {}, fields),
    /** The unread count and the last message. */
    row: (ID: number) => [shown(ID)?.unreadMessagesCount, shown(ID)?.messages[0]?.text],
  }
}

beforeEach(() => user.update({ ID: ME }))

test('follows what happens in chats that it holds, and reads the others', async () => {
  const { serverHas, requests, list, row } = await setUp()
  chatEvents.notify('message', message(105, 45, 8))
  chatEvents.notify('message', message(105, 45, 8))
  expect(row(45)).toEqual([1, 'Message 105'])
  chatEvents.notify('message', message(106, 45, ME))
  expect(row(45)).toEqual([1, 'Message 106'])
  const reads = requests.length
  // 104 is older than 106, so the row stays as it is and the server is asked about the chat.
  chatEvents.notify('message', message(104, 45, 8))
  expect([row(45), requests.length]).toEqual([[1, 'Message 106'], reads + 1])

  serverHas(2, { unreadMessagesCount: '1' })
  chatEvents.notify('message', message(109, 2, 8))
  // Chat 2 was not held: its count comes from the server, its text from the signal.
  await vi.waitFor(() => expect(row(2)).toEqual([1, 'Message 109']))

  // An answer that knows nothing of the newest messages takes none of them back.
  await list.refresh()
  expect(row(45)).toEqual([1, 'Message 106'])
})

test('reads on where the last page ended, whatever was read or deleted in between', async () => {
  const { server, list } = await setUp()
  for (const chatID of [3, 4]) chatEvents.notify('newChatId', { chatID })
  await vi.waitFor(() => expect(list.chats).toHaveLength(12))
  server.chats = server.chats.filter(({ ID }) => ID !== 44)
  chatEvents.notify('deletedChat', { chatID: 44 })
  // Twelve held chats take two pages of ten. 44, 3 and 4 are not in them and are dropped; 3 and 4
  // return with the last page.
  await list.refresh()
  while (list.hasMore) await list.loadMore()
  expect(list.chats.map(({ ID }) => ID).sort((a, b) => b - a)).toEqual(server.chats.map(({ ID }) => ID))
})

test('a deleted chat stays away, also from an answer on its way, until its colleague writes again', async () => {
  const { server, serverHas, list, row } = await setUp()
  let release = () => {}
  server.hold = new Promise((resolve) => (release = resolve))
  const refreshed = list.refresh()
  // The refresh first waits for the stored chats. The deletion must come after the request has
  // gone out, or the answer would not be the older one.
  await vi.waitFor(() => expect(list.isLoading).toBe(true))
  chatEvents.notify('deletedChat', { chatID: 45 })
  release()
  await refreshed
  // The late answer still has 45 as active, but it was asked for before the deletion, so the held
  // chat is kept.
  expect([list.findWith(45), list.findWith(44)?.ID]).toEqual([undefined, 44])

  // Some servers still list it.
  serverHas(45, { currentParticipant: { participantStatus: 'chatDeleted' } })
  await list.refresh()
  expect(list.findWith(45)).toBeUndefined()

  // Nothing has told of it, as by a phone that was off.
  serverHas(45, { currentParticipant: { participantStatus: 'active' }, unreadMessagesCount: 1 })
  await list.refresh()
  expect([list.findWith(45)?.ID, row(45)[0]]).toEqual([45, 1])
})
