import { deviceDraft } from '@/common/uploads/deviceDraft'
import type { ChatMessageRecord } from './messageRecord'
import { tmpChats } from './tmpChats'

const keyOf = (chatID: number | string) => `draftMessage-${chatID}`

/** What is being written in a chat. It goes along to the one that takes its place. */
export const messageDraft = (chatID: number | string) =>
  deviceDraft<{ answered?: ChatMessageRecord }>(keyOf(tmpChats.currentID(chatID) || chatID))

/** To be called before the phone knows the chat by its new name. */
export const moveMessageDraft = (from: number | string, to: number | string): Promise<void> =>
  messageDraft(from).moveTo(keyOf(to))

/** What is being written in place of a message that has been sent. */
export const editDraft = (chatID: number) =>
  deviceDraft<{ message?: ChatMessageRecord }>(`editedMessage-${chatID}`)
