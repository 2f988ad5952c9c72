/*
 * Routes of the chat area: the lists, the creation of chats, the settings and the pages about one
 * chat. Most show the bottom navigation, but a conversation and the reactions to a message do
 * without it. Patterns on the parameters keep words from being taken for a chat.
 */
import type { RouteRecordRaw } from 'vue-router'
import { screen } from './screen'

/**
 * Named like the option, so that routes can pass it in shorthand.
 */
const bottomNavigation = true
/**
 * One filter screen serves three addresses, and the `next` prop gives each its own path to go with
 * it.
 */
const networkFilter = () => import('@/chat/networks/NetworkFilterScreen.vue')
const pickMembers = () => import('@/chat/creation/RecipientSelectionScreen.vue')

/** A page about one chat. The server knows it by a number, so no other address opens one. */
const ofChat = (page: string, component: Parameters<typeof screen>[1]) =>
  screen(`/chat/:chatID(\\d+)/${page}`, component, { bottomNavigation })

/**
 * The pattern of a conversation takes digits, or 36 characters out of digits, `a` to `f` and
 * hyphens, the length of a UUID. `/chat/123` fits, while `/chat/contacts` does not. The pages
 * built by `ofChat` take digits only, so a chat that has just the phone's own name does not fit
 * them.
 */
export default [
  screen('/chat', () => import('@/chat/list/ChatListScreen.vue'), { bottomNavigation }),
  screen('/chat/network-filter', networkFilter, { bottomNavigation, props: { next: '/chat' } }),
  screen('/chat/contacts', () => import('@/chat/contacts/ContactsScreen.vue'), { bottomNavigation }),
  screen('/chat/contacts/network-filter', networkFilter, {
    bottomNavigation,
    props: { next: '/chat/contacts' },
  }),
  screen('/chat/creation/network-filter', networkFilter, {
    bottomNavigation,
    props: { next: '/chat/creation/recipient-selection', forGroup: true },
  }),
  screen('/chat/creation/recipient-selection', pickMembers, { bottomNavigation, keepOnQuery: true }),
  screen('/chat/creation/add-info', () => import('@/chat/creation/GroupInfoScreen.vue'), {
    bottomNavigation,
  }),
  screen('/chat/settings', () => import('@/chat/settings/MainSettingsScreen.vue'), { bottomNavigation }),
  screen('/chat/settings/notifications', () => import('@/home/settings/push/ChatPushSettingsScreen.vue'), {
    bottomNavigation,
  }),
  // A chat that was only just started has a name of this phone's own.
  screen('/chat/:chatID(\\d+|[\\da-f-]{36})', () => import('@/chat/conversation/ConversationScreen.vue')),
  screen(
    '/chat/:chatID(\\d+)/message/:messageID(\\d+)/reactions',
    () => import('@/chat/conversation/reactions/MessageReactionsScreen.vue'),
  ),
  ofChat('settings', () => import('@/chat/settings/ChatSettingsScreen.vue')),
  ofChat('edit', () => import('@/chat/settings/GroupEditScreen.vue')),
  ofChat('participants', () => import('@/chat/settings/ParticipantsScreen.vue')),
  ofChat('recipient-selection', () => import('@/chat/settings/EditParticipantsScreen.vue')),
  ofChat('media', () => import('@/chat/media/MediaScreen.vue')),
] satisfies RouteRecordRaw[]
