import { deviceDraft } from '@/common/uploads/deviceDraft'
import type { ChatMessageRecord } from './messageRecord'
import { tmpChats } from './tmpChats'

const keyOf = (chatID: number | string) => `draftMessage-${chatID}`

/** What is being written in a chat. That of a started one goes on in the chat that the server has made of it. */
export const messageDraft = (chatID: number | string) =>
  deviceDraft<{ answered?: ChatMessageRecord }>(keyOf(tmpChats.createdFrom(String(chatID)) ?? chatID))

/** To be called before the phone knows the chat by its new name. */
export const moveMessageDraft = (from: number | string, to: number | string): Promise<void> =>
  messageDraft(from).moveTo(keyOf(to))
