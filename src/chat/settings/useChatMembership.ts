/*
 * Pins, leaves or deletes a chat for the member. Each action sends its request, can find out from
 * the chat's details whether the member's part is still as it was, and then brings the local state
 * into line. Leaving and deleting ask for confirmation first and lead back to the chat list. The
 * returned functions do nothing while there is no chat.
 */
import type { Ref } from 'vue'
import { ifNoLonger } from '@/common/sending/ifGone'
import { useItemAction } from '@/common/item/useItemAction'
import { router } from '@/core/navigation/router'
import { t } from '@/i18n/lang'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import { confirmModal } from '@/ui/dialogs/confirmModal'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { messageQueue } from '../conversation/queue/messageQueue'
import { chatApi } from '../core/chatApi'
import { chatEvents } from '../core/chatEvents'
import type { ChatRecord } from '../core/chatRecord'
import type { ChatParticipant } from '../core/participants'

/**
 * Resolves with whether to go on. With others in the chat, its only manager gets a notice and
 * false. With a count of 1 the server is not asked about managers, so the last participant can
 * leave.
 */
async function confirmLeaving({ ID, participantsCount, currentParticipant }: ChatRecord): Promise<boolean> {
  const headline = t('Leave chat', 'chat')
  if (participantsCount > 1 && (await chatApi.isOnlyManager(ID, currentParticipant))) {
    const text = t(
      'You are the only Chat Manager of this group. Please assign another Chat Manager to be able to leave the chat.',
      'chat',
    )
    const buttons = [{ id: 'cancel', text: t('Cancel', 'chat') }]
    // The notice offers nothing to choose, so its result is dropped.
    await unlessDismissed(confirmModal.open({ headline, text, buttons }))
    return false
  }
  const text = t(
    'When leaving a group chat, you will no longer receive new messages from this chat. You will still have access to previous messages. Do you want to leave the chat?',
    'chat',
  )
  return askToConfirm({ headline, text, confirm: headline, danger: true })
}

/** What the member does to their own part in a chat. */
export function useChatMembership(
  chat: Readonly<Ref<ChatRecord | undefined>>,
  update: (change: Partial<ChatRecord>) => void,
) {
  function changeOwnPart({ currentParticipant }: ChatRecord, change: Partial<ChatParticipant>): void {
    // `update` gets `currentParticipant` as a whole, so the spread has to carry along the fields
    // that do not change.
    update({ currentParticipant: { ...currentParticipant, ...change } })
  }

  /** Whether the member's part in the chat is still as it was. */
  const isUnchanged = ({ ID, currentParticipant: { participantStatus } }: ChatRecord) =>
    chatApi.getChatDetailsV2(ID).then((now) => now.currentParticipant.participantStatus === participantStatus)

  const pinning = useItemAction({
    // A `pinChatTime` of 0 means not pinned, so the request asks for the opposite of the present
    // state.
    send: ({ ID, currentParticipant }: ChatRecord) => chatApi.pinChat(ID, !currentParticipant.pinChatTime),
    // Compares only whether the chat is pinned, not the times, since the time set below comes from
    // the local clock and may differ from the server's.
    findOut: ({ ID, currentParticipant: { pinChatTime } }) =>
      ifNoLonger(
        chatApi
          .getChatDetailsV2(ID)
          .then((now) => Boolean(now.currentParticipant.pinChatTime) === Boolean(pinChatTime)),
      ),
    after(current) {
      // `current` is the chat as it was before the request, so a pinned one gets 0 and an unpinned
      // one the present time in whole seconds: 1710936000500 ms becomes 1710936000. `toSections`
      // orders the pinned chats by this number.
      const pinChatTime = current.currentParticipant.pinChatTime ? 0 : Math.floor(Date.now() / 1000)
      changeOwnPart(current, { pinChatTime })
      chatEvents.notify('pinChat', { chatID: current.ID, pinChatTime })
    },
  })

  const leaving = useItemAction({
    ask: confirmLeaving,
    send: ({ ID }: ChatRecord) => chatApi.leaveChat(ID),
    findOut: (current) => ifNoLonger(isUnchanged(current)),
    // Only the status changes; the chat stays in place, as its earlier messages remain readable.
    after: (current) => changeOwnPart(current, { participantStatus: 'left' }),
    leave: () => router.push('/chat'),
  })

  const deleting = useItemAction({
    ask(_: ChatRecord) {
      const headline = t('Delete chat', 'chat')
      const text = t('The chat will only be deleted for yourself. Do you want to delete the chat?', 'chat')
      return askToConfirm({ headline, text, confirm: headline, danger: true })
    },
    send: ({ ID }) => chatApi.deleteChat(ID),
    findOut: (current) => ifNoLonger(isUnchanged(current)),
    after({ ID }) {
      // Messages still queued for the chat go first, then the listeners hear of the deletion; the
      // unread chats drop the ID on that event.
      messageQueue.removeAll(ID)
      chatEvents.notify('deletedChat', { chatID: ID })
    },
    leave: () => router.push('/chat'),
  })

  return {
    togglePin: () => chat.value && pinning.run(chat.value),
    leave: () => chat.value && leaving.run(chat.value),
    remove: () => chat.value && deleting.run(chat.value),
  }
}
