/*
 * Derives the screen's header from a chat record that is fetched through a getter, so that a chat
 * which turns up later can replace the bare header shown without one.
 */
import { Users } from 'lucide'
import { absenceInfo } from '@/core/reference/absenceInfo'
import { t } from '@/i18n/lang'
import type { HeaderState } from '@/shell/header/pageHeader'
import { useScreen } from '@/shell/screen/useScreen'
import { chatImageOf, chatNameOf, type ChatRecord } from '../core/chatRecord'

/** The header of a conversation, also while the phone does not know that chat yet. */
export function useChatHeader(getChat: () => ChatRecord | undefined, buttons?: () => HeaderState['buttons']) {
  // Without a chat, title and image are empty strings, but the way back stays. The count appears
  // from three participants on; two get no subtitle.
  useScreen(() => {
    const chat = getChat()
    if (!chat) return { title: '', back: 'force', chatImage: '' }
    const { participantsCount, otherUser } = chat
    return {
      title: chatNameOf(chat),
      subTitle:
        participantsCount > 2 ? t('%count Participants', 'chat', { '%count': participantsCount }) : undefined,
      back: 'force',
      chatImage: chatImageOf(chat) ?? '',
      chatIcon: chat.chatType === 'group' ? Users : undefined,
      chatAbsentTooltip: otherUser && absenceInfo.getTooltip(otherUser.ID),
      buttons: buttons?.(),
    }
  })
}
