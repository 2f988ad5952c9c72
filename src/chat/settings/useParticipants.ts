/*
 * Loads a group's participants page by page and switches them between manager and member. Pages,
 * live updates and role changes all flow into one list, from which the active participants are
 * sorted for display. The first page is asked for at once.
 */
import { computed, proxyRefs, type Ref } from 'vue'
import { useItemAction } from '@/common/item/useItemAction'
import { whenOutdated } from '@/core/http/whenOutdated'
import { t } from '@/i18n/lang'
import { confirmModal } from '@/ui/dialogs/confirmModal'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { chatApi } from '../core/chatApi'
import { chatEvents } from '../core/chatEvents'
import type { ChatRecord } from '../core/chatRecord'
import { isActive, isChatManager, sortChatParticipants, type ChatParticipant } from '../core/participants'
import { usePagedSearch } from '../core/usePagedSearch'

const PAGE_SIZE = 20
/**
 * The values of `chatRightID` that a role change writes into the list; the request itself names
 * the roles in words.
 */
const MANAGER = 1
const MEMBER = 2

/** Everybody in a group, searched by the server, and the change of their roles. */
export function useParticipants(chatID: number, chat: Readonly<Ref<ChatRecord | undefined>>) {
  // The IDs loaded since the last start from offset 0. They tell where the list ends and which
  // live updates concern it.
  const held = new Set<number>()
  const list = usePagedSearch<ChatParticipant>(
    async ({ offset, search: searchTerm }) => {
      // Offset 0 starts the list anew. Without clearing, a refreshed first page would hold nobody
      // new and the list would seem to end there.
      if (offset === 0) held.clear()
      const page = await chatApi.getChatParticipants(chatID, { offset, limit: PAGE_SIZE, searchTerm })
      // The list ends with a page that brings nobody new, not with a short one: 45 people take
      // pages of 20, 20 and 5, then an empty one. This must be worked out before the loop below
      // adds the page's IDs.
      const hasMore = page.some(({ participantID }) => !held.has(participantID))
      for (const { participantID } of page) held.add(participantID)
      return { items: page, hasMore }
    },
    ({ participantID }) => participantID,
  )
  void list.loadMore()

  chatEvents.on(
    'participantsAndRecipientsUpdate',
    ({ participants }) => {
      // Participants already loaded change at once. Others are left to the refresh, as they may
      // not match the search or may belong to a later page.
      list.merge(
        participants.filter(({ participantID }) => held.has(participantID)),
        'after',
      )
      void list.refresh()
    },
    chatID,
  )

  async function explainLastManager(): Promise<void> {
    const text = t(
      'You are the only Chat Manager of this group. Please assign another Chat Manager to be able to make yourself a Chat Member.',
      'chat',
    )
    const buttons = [{ id: 'cancel', text: t('Cancel', 'chat') }]
    await unlessDismissed(confirmModal.open({ headline: t('Make Member', 'chat'), text, buttons }))
  }

  // `participant` carries the role from before the change, so `send` and `after` both derive the
  // opposite one from it.
  const { run: changeRole } = useItemAction({
    async ask(participant: ChatParticipant) {
      // The only manager gets the notice instead, and the answer false keeps the change from being
      // sent.
      const isLastManager = await chatApi.isOnlyManager(chatID, participant)
      if (isLastManager) await explainLastManager()
      return !isLastManager
    },
    send: (participant) =>
      chatApi.changeParticipantRole(
        chatID,
        participant.participantID,
        isChatManager(participant) ? 'member' : 'manager',
      ),
    after: (participant) =>
      list.merge([{ ...participant, chatRightID: isChatManager(participant) ? MEMBER : MANAGER }], 'after'),
  })
  whenOutdated(list.refresh)

  // Fewer people may show than were loaded, since inactive ones are filtered out only here.
  return proxyRefs({
    search: list.search,
    load: list.load,
    isLoading: list.isLoading,
    hasFailed: list.hasFailed,
    hasMore: list.hasMore,
    loadMore: list.loadMore,
    participants: computed(() =>
      sortChatParticipants(
        list.items.value.filter(isActive),
        chat.value?.currentParticipant.participantID ?? 0,
      ),
    ),
    changeRole,
  })
}
