import { proxyRefs, watch } from 'vue'
import { useThreadField } from '@/common/editor/useThreadField'
import { t } from '@/i18n/lang'
import { path } from '@/lib/path'
import { toast } from '@/ui/toast/toast'
import { tmpChats } from '../../core/tmpChats'
import type { Conversation } from '../useConversation'
import { useMessage, type MessageTarget } from './useMessage'

/** The field under a conversation. What was being written there waits while another message is edited. */
export function useMessageField(conversation: () => Conversation) {
  const { tmpID, chatID } = conversation()
  const ownID = tmpID ?? chatID
  // The chat may get another ID while the member is writing.
  const address = () => path`/chat/${tmpChats.currentID(ownID) || ownID}`
  const field = useThreadField(address, (place) => useMessage(conversation, place))
  const { form: message, focusRequests } = field

  async function send(): Promise<void> {
    const sent = message.value
    if (sent.isSaving || !sent.isReadyOrAsks(send)) return
    if (sent.edited) return sent.submit()
    field.takeNext()
    const { fields } = sent
    const { text } = fields
    await sent.post()
    // The member may have left meanwhile, and with them what they had written. Whoever is back has it in the field again.
    if (fields.text === text) Object.assign(fields, { text: '', target: undefined })
    sent.discard()
  }

  /** Gives up an edit. False if the member wants to go on with it. */
  async function endEdit(): Promise<boolean> {
    const { isSaving, edited, leave, giveUp } = message.value
    if (!edited) return true
    if (!isSaving) return giveUp()
    // It goes on.
    leave()
    field.takeNext()
    return true
  }

  async function begin(target: MessageTarget): Promise<void> {
    const { edited } = message.value
    if (target.isEdit && edited?.ID === target.message.ID) return
    if (!(await endEdit())) return
    if (target.isEdit) {
      field.turnTo()
      message.value.startWith(target, target.message.text)
    } else message.value.fields.target = target
    focusRequests.value++
  }
  watch(
    () => conversation().chosen.value,
    (target) => target && void begin(target),
  )

  watch(
    () => conversation().messages.value.get(message.value.fields.target?.message.ID ?? 0)?.isDeleted,
    (isDeleted) => {
      if (!isDeleted) return
      if (message.value.edited) toast.show(t('This message was deleted.', 'chat'))
      // What was written for it can still be sent as a new one.
      if (message.value.hasUnsent || !message.value.edited) message.value.fields.target = undefined
      else message.value.discard()
    },
  )

  return proxyRefs({
    message,
    focusRequests,
    refill: field.refill,
    send,
    async cancel(): Promise<void> {
      if (message.value.edited) await endEdit()
      else message.value.fields.target = undefined
    },
  })
}
