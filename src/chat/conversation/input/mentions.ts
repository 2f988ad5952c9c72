/*
 * Limits the editor's search for people to mention to those who belong to the chat. The recipients
 * are read first, from the temporary chat or from the server, and a search built from them is then
 * set on the editor. If reading fails, the failure is reported and no search is set.
 */
import type { EditorOptions } from '@/common/editor/editorsApi'
import { asyncRecipientsSearch } from '@/common/pickers/recipients/asyncRecipientsSearch'
import { areaLocks } from '@/core/members/role/areaLocks'
import { chatApi } from '../../core/chatApi'
import { reportError } from '../../core/chatErrorHandler'
import type { ChatRecipients } from '../../core/recipients'
import { tmpChats } from '../../core/tmpChats'
import { recipientsOf } from '../start/createOnServer'
import type { Conversation } from '../useConversation'

type Chat = Pick<Conversation, 'chatID' | 'tmpID'>

async function readRecipients({ chatID, tmpID }: Chat): Promise<ChatRecipients> {
  // A chat found among the temporary ones knows its recipients itself and needs no request.
  // Without a `tmpID`, or when nothing is found under it, the server is asked by `chatID`.
  const started = tmpID ? await tmpChats.find(tmpID) : undefined
  if (started) return recipientsOf(started)
  const [{ groupIDs }, participants] = await Promise.all([
    chatApi.getChatRecipientsV2(chatID, true),
    chatApi.getAllParticipants(chatID),
  ])
  // The users come from the list of participants; of the other answer only the groups are used.
  return { userIDs: participants.map(({ ID }) => ID), groupIDs }
}

/** Only those who are in the chat can be mentioned in it. The message can be written meanwhile, and when nobody can be found. */
export async function loadMentions(editorApi: EditorOptions, chat: Chat): Promise<void> {
  try {
    const { userIDs: memberIDs, groupIDs } = await readRecipients(chat)
    const exclusionCriteria = [areaLocks.chat]
    editorApi.setSearchApi(asyncRecipientsSearch.get({ memberIDs, groupIDs, exclusionCriteria }))
  } catch (failure) {
    reportError('ChatInputPanelController', 'Failed to load mention candidates')(failure)
  }
}
