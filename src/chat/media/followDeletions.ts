import { chatEvents } from '../core/chatEvents'

/** Reads anew what was shared in a chat when some of it may have been deleted. */
export function followDeletions(chatID: number, reload: () => Promise<void>): void {
  chatEvents.on('deleteMessage', () => void reload(), chatID)
  chatEvents.onConnected(() => void reload())
}
