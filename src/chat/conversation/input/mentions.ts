import type { EditorOptions } from '@/common/editor/editorsApi'
import { asyncRecipientsSearch } from '@/common/pickers/recipients/asyncRecipientsSearch'
import { chatApi } from '../../core/chatApi'
import { reportError } from '../../core/chatErrorHandler'
import type { ChatRecipients } from '../../core/recipients'

const MOST_PARTICIPANTS = 1000

/** Only those who are in the chat can be mentioned in it. */
export function allowMentionsOf(editorApi: EditorOptions, { userIDs, groupIDs }: ChatRecipients): void {
  const exclusionCriteria = ['noChat']
  editorApi.setSearchApi(asyncRecipientsSearch.get({ memberIDs: userIDs, groupIDs, exclusionCriteria }))
}

/** The message can be written meanwhile, and also when nobody can be found. */
export async function loadMentions(editorApi: EditorOptions, chatID: number): Promise<void> {
  try {
    const [{ groupIDs }, participants] = await Promise.all([
      chatApi.getChatRecipientsV2(chatID, true),
      chatApi.getChatParticipants(chatID, { limit: MOST_PARTICIPANTS, loadUsers: false }),
    ])
    allowMentionsOf(editorApi, { userIDs: participants.map(({ ID }) => ID), groupIDs })
  } catch (failure) {
    reportError('ChatInputPanelController', 'Failed to load mention candidates')(failure)
  }
}
