import { shallowRef } from 'vue'

/** The IDs of the chats with unread messages. The bottom navigation asks for them, once the chat's code is there. */
export const unreadChats = shallowRef<ReadonlySet<number>>()
