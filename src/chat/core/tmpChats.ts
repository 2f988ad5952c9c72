import { shallowReactive } from 'vue'
import { storedList } from '@/common/unsent/storedList'
import { uuid } from '@/lib/uuid'
import { toNumber } from '@/lib/wire'
import type { ChatType } from './chatRecord'
import type { ChatUser } from './participants'
import type { ChatRecipients } from './recipients'

interface TmpChatBasics {
  /** A UUID: the server does not know of the chat before its first message. */
  ID: string
  tmpID: string
  chatType: ChatType
  name: string
  chatImage: { fileName: string }
  /** The upload ticket of the chosen group photo. */
  ticket: string | null
  zubID?: number
  networkIDs: number[]
  /** The server has been asked to make it. Without an answer, it may have. */
  wasTried?: boolean
}

/** A chat that the member has started and not written in yet. */
export type TmpChatRecord = TmpChatBasics &
  (
    | { chatType: '1To1'; participants: [Pick<ChatUser, 'ID' | 'name' | 'image'>]; chatPartnerID: number }
    | { chatType: 'group'; participants: [ChatRecipients] }
  )

const list = storedList<TmpChatRecord>('tmpChats')

async function add<Chat extends TmpChatRecord>(chat: Chat): Promise<Chat> {
  await list.update((chats) => [...chats, chat])
  return chat
}

/** The chats in which others go on, by the former ID. */
const successors = shallowReactive(new Map<string, number>())

export const tmpChats = {
  find: async (ID: string): Promise<TmpChatRecord | undefined> =>
    (await list.read()).find((chat) => chat.ID === ID),

  /** The chat that was started with this member earlier, or a new one. */
  async openWith({ ID: chatPartnerID, name, image }: ChatUser): Promise<TmpChatRecord> {
    const earlier = (await list.read()).find(
      (chat) => chat.chatType === '1To1' && chat.chatPartnerID === chatPartnerID,
    )
    if (earlier) return earlier
    const ID = uuid.generate()
    return add({
      ID,
      tmpID: ID,
      chatType: '1To1',
      name: '1To1',
      chatImage: { fileName: image },
      ticket: null,
      networkIDs: [],
      participants: [{ ID: chatPartnerID, name, image }],
      chatPartnerID,
    })
  },

  startGroup(group: {
    name: string
    image: string
    ticket: string | null
    zubID: number
    recipients: ChatRecipients
  }): Promise<TmpChatRecord> {
    const ID = uuid.generate()
    return add({
      ID,
      tmpID: ID,
      chatType: 'group',
      name: group.name,
      chatImage: { fileName: group.image },
      ticket: group.ticket,
      zubID: group.zubID,
      networkIDs: [group.zubID],
      participants: [group.recipients],
    })
  },

  /** Call it before the server is asked to make the chat. Answers whether it was asked before. */
  async noteTry(ID: string): Promise<boolean> {
    let wasTried = false
    await list.update((chats) =>
      chats.map((chat) => {
        if (chat.ID !== ID) return chat
        wasTried = chat.wasTried ?? false
        return { ...chat, wasTried: true }
      }),
    )
    return wasTried
  },

  /** For a chat that has got onto the server, or that goes on in another one. */
  async replaceBy(ID: string | number, chatID: number): Promise<void> {
    successors.delete(String(chatID))
    successors.set(String(ID), chatID)
    await list.update((chats) => chats.filter((chat) => chat.ID !== ID))
  },

  /** The ID that the chat has by now on the server; 0 while it is not there. Reactive. */
  currentID(ID: string | number): number {
    const next = successors.get(String(ID))
    return next ? tmpChats.currentID(next) : toNumber(ID)
  },
}
