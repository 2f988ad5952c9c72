import type { Api } from '../api'
import { Fields } from '../fields'
import { chatSocketOf } from '../socket/chatSocket'
import { showTyping } from './actions'
import { chatRoutes as addChatRoutes } from './chatRoutes'
import { messageRoutes } from './messageRoutes'
import { participantRoutes } from './participantRoutes'
import { seedChats } from './seed'
import { roomOf, usersIn } from './signals'
import { activeIn, chatsOf } from './store'

export function chatAreaRoutes(api: Api): void {
  const { demo } = api
  seedChats(demo)

  // A phone gets no chat events before it has asked for them, and has to ask again after each new connection.
  api.put('v2/chat/subscribe-to-chat-events', async ({ request, userID }) => {
    const connections = await chatSocketOf(demo).fetchSockets()
    for (const socket of connections) {
      if (socket.data.sessionID === request.get('X-Si')) socket.join(roomOf(userID))
    }
    return { success: true }
  })

  chatSocketOf(demo).on('connection', (socket) => {
    // Nobody waits for an answer that a refusal could be, so a signal for a chat that is not theirs goes unheard.
    socket.on('typing', (data) => {
      const signal = new Fields(data)
      const { userID } = socket.data
      const chat = chatsOf(demo).get(signal.number('chatID', 0))
      if (chat && usersIn(activeIn(chat)).includes(userID))
        showTyping(demo, chat, userID, signal.flag('typing'))
    })
  })

  participantRoutes(api)
  addChatRoutes(api)
  messageRoutes(api)
}
