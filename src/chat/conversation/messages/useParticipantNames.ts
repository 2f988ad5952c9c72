import { ref, watchEffect } from 'vue'
import { messagesApi } from '../../core/messagesApi'
import type { Conversation } from '../useConversation'

/** The names of some participants, also of those whom the chat's own list lacks: it has only the first few, and nobody who has left. */
export function useParticipantNames(
  { chatID, participants }: Pick<Conversation, 'chatID' | 'participants'>,
  IDs: () => readonly number[],
) {
  const fetched = ref(new Map<number, string>())
  const listedName = (ID: number) =>
    participants.value.find(({ participantID }) => participantID === ID)?.name

  async function fetchName(ID: number): Promise<void> {
    const participant = await messagesApi.getChatParticipant(chatID, ID).catch(() => null)
    if (participant) fetched.value.set(ID, participant.name)
  }

  watchEffect(() => {
    for (const ID of IDs()) if (listedName(ID) === undefined) void fetchName(ID)
  })

  return (ID: number): string | undefined => listedName(ID) ?? fetched.value.get(ID)
}
