import { watch, type Ref } from 'vue'
import { afterPaint } from '@/lib/dom/afterPaint'
import { htmlToText } from '@/ui/markup/inert'
import { chatEvents } from '../../core/chatEvents'

const PAUSE_MS = 250

/** Lets the others see that the member is writing, once the chat is on the server. */
export function useTypingSignal(getID: () => number, text: Readonly<Ref<string>>): void {
  let quietUntil = 0

  watch(text, async (html) => {
    await afterPaint()
    const chatID = getID()
    if (!chatID) return
    if (!htmlToText(html)) {
      quietUntil = 0
      chatEvents.emitTyping(chatID, false)
    } else if (Date.now() > quietUntil) {
      quietUntil = Date.now() + PAUSE_MS
      chatEvents.emitTyping(chatID)
    }
  })
}
