import type { Ref } from 'vue'
import { useAction } from '@/core/errors/useAction'
import { rememberPlace } from '@/core/navigation/rememberPlace'
import { router } from '@/core/navigation/router'
import { t } from '@/i18n/lang'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import { confirmModal } from '@/ui/dialogs/confirmModal'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { chatApi } from '../core/chatApi'
import { chatEvents } from '../core/chatEvents'
import { isOnlyChatManager, type ChatRecord } from '../core/chatRecord'
import type { ChatParticipant } from '../core/participants'
import { chatList } from '../list/chatList'

/** What the member does to their own part in a chat. */
export function useChatMembership(
  chat: Readonly<Ref<ChatRecord | undefined>>,
  update: (change: Partial<ChatRecord>) => void,
) {
  function changeOwnPart({ currentParticipant }: ChatRecord, change: Partial<ChatParticipant>): void {
    update({ currentParticipant: { ...currentParticipant, ...change } })
  }

  const pinning = useAction(async (current: ChatRecord) => {
    const isPinned = !current.currentParticipant.pinChatTime
    await chatApi.pinChat(current.ID, isPinned)
    const pinChatTime = isPinned ? Math.floor(Date.now() / 1000) : 0
    changeOwnPart(current, { pinChatTime })
    chatEvents.notify('pinChat', { chatID: current.ID, pinChatTime })
  })

  const leaving = useAction(async (current: ChatRecord) => {
    const isStillHere = rememberPlace()
    await chatApi.leaveChat(current.ID)
    changeOwnPart(current, { participantStatus: 'left' })
    void chatList().read(current.ID)
    if (isStillHere()) await router.push('/chat')
  })

  const deleting = useAction(async ({ ID }: ChatRecord) => {
    const isStillHere = rememberPlace()
    await chatApi.deleteChat(ID)
    chatEvents.notify('deletedChat', { chatID: ID })
    if (isStillHere()) await router.push('/chat')
  })

  return {
    togglePin: () => chat.value && pinning.run(chat.value),

    async leave(): Promise<void> {
      if (!chat.value) return
      const headline = t('Leave chat', 'chat')
      if (isOnlyChatManager(chat.value) && chat.value.participantsCount > 1) {
        const text = t(
          'You are the only Chat Manager of this group. Please assign another Chat Manager to be able to leave the chat.',
          'chat',
        )
        const buttons = [{ id: 'cancel', text: t('Cancel', 'chat') }]
        await unlessDismissed(confirmModal.open({ headline, text, buttons }))
        return
      }
      const text = t(
        'When leaving a group chat, you will no longer receive new messages from this chat. You will still have access to previous messages. Do you want to leave the chat?',
        'chat',
      )
      if (await askToConfirm({ headline, text, confirm: headline, danger: true }))
        await leaving.run(chat.value)
    },

    async remove(): Promise<void> {
      const headline = t('Delete chat', 'chat')
      const text = t('The chat will only be deleted for yourself. Do you want to delete the chat?', 'chat')
      const isSure = await askToConfirm({ headline, text, confirm: headline, danger: true })
      if (isSure && chat.value) await deleting.run(chat.value)
    },
  }
}
