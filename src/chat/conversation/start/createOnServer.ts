import { userCore } from '@/core/session/userCore'
import { chatApi } from '../../core/chatApi'
import { reportAndThrow } from '../../core/chatErrorHandler'
import { toGroupName } from '../../core/groupName'
import type { ChatRecipients } from '../../core/recipients'
import { tmpChats, type TmpChatRecord } from '../../core/tmpChats'

/** Among so many of the member's latest chats is one that was made without an answer. */
const RECENT_CHATS = 50

export const recipientsOf = (chat: TmpChatRecord): ChatRecipients =>
  chat.chatType === 'group' ? chat.participants[0] : { userIDs: [chat.chatPartnerID], groupIDs: [] }

function isForSame(one: ChatRecipients, other: ChatRecipients): boolean {
  const keysOf = ({ userIDs, groupIDs }: ChatRecipients) =>
    [...userIDs.filter((ID) => ID !== userCore.get().ID).sort(), 'groups', ...groupIDs.toSorted()].join()
  return keysOf(one) === keysOf(other)
}

/**
 * The group that an earlier try has made. Every other one has its first message, and an empty one of the same name for
 * the same people is as good as new.
 */
async function findEarlier(chat: TmpChatRecord): Promise<number | undefined> {
  const chats = await chatApi.getChatsV2(0, RECENT_CHATS)
  const empty = chats.filter(
    ({ chatType, createrID, name, zubID, messages }) =>
      chatType === 'group' &&
      createrID === userCore.get().ID &&
      name === toGroupName(chat.name) &&
      zubID === chat.zubID &&
      !messages.length,
  )
  for (const { ID } of empty) {
    if (isForSame(await chatApi.getChatRecipientsV2(ID), recipientsOf(chat))) return ID
  }
  return undefined
}

/** Gets a started chat onto the server, once, however often it has to be tried. Gives its ID there. */
export async function createOnServer(chat: TmpChatRecord): Promise<number> {
  const { zubID, name, chatType, ticket } = chat
  const { userIDs: memberUserIDs, groupIDs: memberGroupIDs } = recipientsOf(chat)
  const wasTried = await tmpChats.noteTry(chat.ID)
  // Two members have one chat, however often it is asked for.
  const earlier = wasTried && chatType === 'group' ? await findEarlier(chat) : undefined
  return (
    earlier ??
    chatApi
      .createChat({ zubID, name, chatType, memberUserIDs, memberGroupIDs, ticket })
      .catch(
        reportAndThrow('ChatConversationViewController.createNewChat', 'Failed to create chat and message'),
      )
  )
}
