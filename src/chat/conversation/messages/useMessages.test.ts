/*
 * Checks which pages useMessages reads again after a lost connection, and what it then holds. A
 * fake server serves pages of ten by offset; the chat is filled, the server's messages change
 * unannounced, and the offsets requested after the return are compared. Each case has its own chat
 * number, which keeps remembered pages and message IDs apart.
 */
import { effectScope } from 'vue'
import { expect, onTestFinished, test, vi } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { websocket } from '@/core/socket/websocket'
import { rootBus } from '@/lib/rootBus'
import { chatEvents } from '../../core/chatEvents'
import { toMessage, type WireMessage } from '../../core/messageRecord'
import { useMessages } from './useMessages'

/** The phone holds the messages 75 to 16. Those up to 80 are missed. */
async function openChat(chatID: number) {
  const first = chatID * 1000
  const wire = (ID: number): WireMessage => ({ ID: first + ID, chatID, text: `${ID}`, attachements: [] })
  const stored = Array.from({ length: 80 }, (_, index) => wire(80 - index))
  const server = { messages: stored.slice(5) }
  const offsetOf = (path: string) => Number(/offset=(\d+)/.exec(path)?.[1])
  const requests = fakeServer(({ path }) => ({
    chatMessages: server.messages.slice(offsetOf(path), offsetOf(path) + 10),
  }))
  const scope = effectScope()
  onTestFinished(() => scope.stop())
  const chat = scope.run(() => useMessages(chatID, () => false))
  if (!chat) throw new Error('No chat')
  const settled = () => vi.waitUntil(() => chat.isLoaded.value && !chat.isLoading.value)
  await settled()
  // The first page, 75 to 66, is read by useMessages itself; five more reach down to 16.
  for (let page = 2; page <= 6; page++) await chat.loadOlder()
  return {
    chat,
    stored,
    text: (ID: number) => chat.messages.value.get(first + ID)?.text,
    tell: (ID: number) => chatEvents.notify('message', toMessage(wire(ID))),
    comeBack: async () => {
      server.messages = stored
      // Forgets the requests that filled the chat, so that only those after the return are
      // counted.
      requests.length = 0
      vi.spyOn(websocket, 'getConnectionStatus').mockReturnValue(true)
      rootBus.emit('readAnew')
      await settled()
      return requests.map(({ path }) => offsetOf(path))
    },
  }
}

// At the end, reading stops after five pages: 50 messages, 80 to 31, are enough, and 16 is no
// longer held. Further up it goes on until it reaches the oldest message held: the seventh page
// ends at 11, which is past 16.
test.each([
  ['at the end', false, [0, 10, 20, 30, 40], undefined],
  ['further up, who keeps their place', true, [0, 10, 20, 30, 40, 50, 60], 'deleted_message'],
])('after a gap, reads anew what is on show to a member %s', async (_, isScrolledUp, offsets, oldest) => {
  const { chat, stored, text, tell, comeBack } = await openChat(isScrolledUp ? 2 : 1)
  expect(text(16)).toBe('16')
  chat.isScrolledUp.value = isScrolledUp
  // Changes the server's own objects without an event, so only reading anew can show it. Message
  // 62 is at index 18.
  for (const ID of [62, 16]) Object.assign(stored[80 - ID] ?? {}, { text: 'deleted_message', trash: 1 })
  // Message 80 arrives ahead of the gap, so having the newest message must not pass for having 76
  // to 79.
  tell(80)

  expect(await comeBack()).toEqual(offsets)
  expect([80, 78, 62, 16].map(text)).toEqual(['80', '78', 'deleted_message', oldest])
})
