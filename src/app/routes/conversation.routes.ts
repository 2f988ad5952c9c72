/*
 * Leads to a conversation and to the reactions to one message, with parameters that accept any
 * text.
 */
import { screen } from './screen'

export default [
  screen('/chat/:chatID', () => import('@/chat/conversation/ConversationScreen.vue')),
  screen(
    '/chat/:chatID/message/:messageID/reactions',
    () => import('@/chat/conversation/reactions/MessageReactionsScreen.vue'),
  ),
]
