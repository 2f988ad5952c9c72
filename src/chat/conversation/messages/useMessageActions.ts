/*
 * Builds the menu of a message and carries out what is picked there. Opening the menu puts
 * together the actions for a sent or a waiting message, shows them in a sheet, and runs the chosen
 * one once the sheet has given its result. Deletions and reactions are sent to the server and then
 * announced through chatEvents, which is how the list of messages learns of them. Replying,
 * editing and translating instead change state that belongs to the conversation passed in.
 */
import { Copy, Languages, Pencil, Reply, RotateCw, Trash2 } from 'lucide'
import { htmlToLines } from '@/common/editor/content'
import { useItemAction } from '@/common/item/useItemAction'
import { thereIf, unclear, type Outcome } from '@/core/errors/outcome'
import { useAction } from '@/core/errors/useAction'
import { user } from '@/core/session/user'
import { userCore } from '@/core/session/userCore'
import { t } from '@/i18n/lang'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'
import type { MenuAction } from '@/ui/dialogs/menuAction'
import { copyText } from '@/ui/toast/copyText'
import { reportAndThrow, reportError } from '../../core/chatErrorHandler'
import { chatEvents } from '../../core/chatEvents'
import type { ChatMessageRecord } from '../../core/messageRecord'
import { messagesApi } from '../../core/messagesApi'
import { messageQueue } from '../queue/messageQueue'
import type { PendingMessage } from '../queue/pendingMessage'
import type { Conversation } from '../useConversation'
import MessageSheet from './MessageSheet.vue'
import type { MessageRow } from './rows'

/** What is deleted has mostly just been written. */
const RECENT_MESSAGES = 50

/**
 * Asks for nothing but the text, so that it takes a message from the server as well as one still
 * in the queue.
 */
const copy = ({ text }: Pick<ChatMessageRecord, 'text'>) => copyText(htmlToLines(text).trim())

/** The reaction on show stays as it was, which tells enough. */
const ignore = () => undefined

/** What the member can do with the messages of a conversation. */
export function useMessageActions(conversation: Conversation) {
  const { chatID, chat, isGroup, ownParticipantID, rights, chosen, translations } = conversation

  // Tells from the newest 50 messages whether a deletion has gone through. A message that is not
  // among them may just be older, so its absence proves nothing and the outcome stays unclear.
  async function findDeleted(messageID: number): Promise<Outcome> {
    const page = { limit: RECENT_MESSAGES, offset: 0, loadFeed: false }
    const { messages } = await messagesApi.getMessages(chatID, page)
    const message = messages.find(({ ID }) => ID === messageID)
    return message ? thereIf(message.isDeleted) : unclear
  }

  const deletion = useItemAction(
    {
      ask: (_: ChatMessageRecord) =>
        askToConfirm({
          headline: t('Delete message', 'chat'),
          text: t(
            'This message will be deleted for everyone. Do you still want to delete the message?',
            'chat',
          ),
          cancel: t('Cancel', 'chat'),
          confirm: t('Delete', 'chat'),
          danger: true,
        }),
      send: ({ ID }) => messagesApi.deleteMessage(chatID, ID),
      findOut: ({ ID }) => findDeleted(ID),
      isRepeatable: true,
      // The list in useMessages changes only on this event, so without it the message would stay
      // as it was on this phone until the server tells of the deletion or the pages are read
      // again.
      after({ ID }) {
        chatEvents.notify('deleteMessage', {
          ID,
          chatID,
          isDeleted: true,
          trashByParticipantID: ownParticipantID.value,
        })
      },
    },
    reportError('ChatConversationViewController.openDeletedMessageModal', 'Failed to delete message'),
  )

  // Picking the reaction the member already has takes it back; picking another one replaces it.
  // With 'a' set, 'a' sends a delete and 'b' an update. The event waits for the answer, since it
  // carries the reactions the server returns, so a failed request announces nothing.
  const reaction = useAction(async ({ ID, reactions }: ChatMessageRecord, typeID: string) => {
    const request =
      reactions.reactionTypeID === typeID
        ? messagesApi
            .deleteMessageReaction(chatID, ID)
            .catch(reportAndThrow('chatApi.deleteMessageReaction', 'Failed to delete message reaction'))
        : messagesApi
            .updateMessageReaction(chatID, ID, typeID)
            .catch(reportAndThrow('chatApi.updateMessageReaction', 'Failed to update message reaction'))
    chatEvents.notify('reactMessage', { chatID, messageID: ID, reactions: await request })
  }, ignore)

  const translation = useAction(
    async ({ ID, text }: ChatMessageRecord) => {
      const { zubID: zubId } = chat.value
      // Kept by text and not by ID: messages with the same words share one translation, and an
      // edited message starts without one.
      translations.set(text, await messagesApi.autoTranslate({ chatID, messageID: ID, zubId, text }))
    },
    reportError('chatApi.autoTranslate', 'Failed to translate message'),
  )

  // The presence of a translation decides which way the action goes. Removing it is enough to
  // bring the original back, as the message itself is not changed.
  function translationAction(message: ChatMessageRecord): MenuAction {
    return translations.has(message.text)
      ? { label: t('Original', 'chat'), icon: Languages, run: () => translations.delete(message.text) }
      : { label: t('Translate', 'chat'), icon: Languages, run: () => translation.run(message) }
  }

  // Someone else's message can be deleted only in a group and with the right to do so, and can
  // never be edited. The filter drops nothing but false, so each condition has to be a real
  // boolean: an undefined one would end up in the menu.
  function actionsFor(message: ChatMessageRecord): MenuAction[] {
    const isOwn = message.userID === userCore.get().ID
    const mayWrite = conversation.mayWrite.value
    // Reply and edit share one field, so choosing one replaces the other.
    const choose = (isEdit: boolean) => (chosen.value = { message, isEdit })
    return [
      mayWrite && { label: t('Reply', 'chat'), icon: Reply, run: () => choose(false) },
      { label: t('Copy', 'chat'), icon: Copy, run: () => copy(message) },
      isOwn && mayWrite && { label: t('Edit', 'chat'), icon: Pencil, run: () => choose(true) },
      (isOwn || (isGroup && rights.value.deleteForeignMessage)) && {
        label: t('Delete', 'chat'),
        icon: Trash2,
        danger: true,
        run: () => deletion.run(message),
      },
      user.hasProduct('automatedTranslation', chat.value.zubID) && translationAction(message),
    ].filter((action) => action !== false)
  }

  // While an entry is still on its way it can only be copied; trying again and deleting are
  // offered once it has failed.
  function pendingActions(entry: PendingMessage): MenuAction[] {
    return [
      entry.hasFailed && {
        label: t('Try again', 'mobileApp'),
        icon: RotateCw,
        run: () => messageQueue.retry(entry),
      },
      { label: t('Copy', 'chat'), icon: Copy, run: () => copy(entry) },
      entry.hasFailed && {
        label: t('Delete', 'chat'),
        icon: Trash2,
        danger: true,
        run: () => messageQueue.remove(entry.ID),
      },
    ].filter((action) => action !== false)
  }

  return {
    /** The reactions to choose from, and below them the actions. */
    async openMessageMenu({ message, pending }: MessageRow): Promise<void> {
      // A waiting message, or any in a conversation that is not active, opens the sheet with an
      // empty list of reactions.
      const mayReact = !pending && conversation.isActive.value
      const sheet: DialogHandle<MenuAction> = dialogs.open(MessageSheet, {
        actions: pending ? pendingActions(pending) : actionsFor(message),
        reactionTypes: mayReact ? conversation.reactionTypes.value : [],
        ownTypeId: message.reactions.reactionTypeID,
        // Reactions run straight from the sheet and are not its result, which is a menu action or
        // nothing.
        react: (typeID: string) => reaction.run(message, typeID),
      })
      // Closing the sheet without a choice leaves no action to run. A chosen one starts only after
      // the sheet is done, so the question before a deletion comes after it.
      const action = await unlessDismissed(sheet)
      await action?.run()
    },
  }
}

export type MessageActions = ReturnType<typeof useMessageActions>
