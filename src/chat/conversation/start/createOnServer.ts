import { isLackOfNetwork } from '@/core/http/refusals'
import { userCore } from '@/core/session/userCore'
import { chatApi } from '../../core/chatApi'
import { reportAndThrow } from '../../core/chatErrorHandler'
import type { TmpChatRecord } from '../../core/tmpChats'

/** By the ID that the phone has given the chat. */
const underWay = new Map<string, Promise<number>>()
/** The groups that the server may have made, although its answer was lost. */
const uncertain = new Set<string>()

export const recipientsOf = (chat: TmpChatRecord) =>
  chat.chatType === 'group' ? chat.participants[0] : { userIDs: [chat.chatPartnerID], groupIDs: [] }

/** A group of the member's in which nothing has been written: every other one has its first message. */
async function findLost({ name, zubID }: TmpChatRecord): Promise<number | undefined> {
  const { ID: userID } = userCore.get()
  return (await chatApi.getChatsV2()).find(
    (chat) =>
      chat.chatType === 'group' &&
      chat.createrID === userID &&
      chat.name === name &&
      chat.zubID === zubID &&
      !chat.messages.length,
  )?.ID
}

async function create(chat: TmpChatRecord): Promise<number> {
  const lost = uncertain.has(chat.ID) ? await findLost(chat) : undefined
  if (lost) return lost
  const { userIDs: memberUserIDs, groupIDs: memberGroupIDs } = recipientsOf(chat)
  const { ID, zubID, name, chatType, ticket } = chat
  return chatApi
    .createChat({ zubID, name, chatType, memberUserIDs, memberGroupIDs, ticket })
    .catch((failure: unknown) => {
      // Two members have one chat, however often it is asked for.
      if (chatType === 'group' && isLackOfNetwork(failure)) uncertain.add(ID)
      throw failure
    })
}

/** Gets a started chat onto the server, once, however often its first message is tried. Gives its ID there. */
export function createOnServer(chat: TmpChatRecord): Promise<number> {
  const request =
    underWay.get(chat.ID) ??
    create(chat)
      .catch(
        reportAndThrow('ChatConversationViewController.createNewChat', 'Failed to create chat and message'),
      )
      .finally(() => underWay.delete(chat.ID))
  underWay.set(chat.ID, request)
  return request
}
