import { hotelOf } from '../hotel/hotel'
import { chatSocketOf } from '../socket/chatSocket'
import type { Demo } from '../state'
import { markAsRead, sendMessage, showTyping } from './actions'
import type { DemoChat } from './model'
import { roomOf } from './signals'
import { activeIn } from './store'

const ANSWERS = [
  'Thank you, I will take care of it.',
  'Good to know 👍',
  'I am on the second floor right now, I will look in on my way back.',
  'Give me ten minutes, please.',
  'All right. Anything else that I should bring along?',
]

const READING_MS = 900
const TYPING_MS = 2400
const TYPING_SIGNAL_MS = 250

/** Where the demo has one person only, a colleague whose phone is off reads the message, types and answers. */
export function answerFor(demo: Demo, chat: DemoChat, authorID: number): void {
  if (!demo.options.colleaguesAnswer) return
  const { rooms } = chatSocketOf(demo).sockets.adapter
  const colleague = activeIn(chat).find(({ userID }) => userID !== authorID && !rooms.has(roomOf(userID)))
  if (!colleague || !hotelOf(demo).members.has(colleague.userID)) return

  const { userID } = colleague
  const asked = chat.messages.length
  setTimeout(() => {
    markAsRead(demo, chat, userID)
    const typing = setInterval(() => showTyping(demo, chat, userID, true), TYPING_SIGNAL_MS).unref()
    setTimeout(() => {
      clearInterval(typing)
      // Several messages in a row get one answer, to the last.
      if (chat.messages.length > asked || colleague.status !== 'active') return
      sendMessage(demo, chat, userID, `<p>${ANSWERS[asked % ANSWERS.length] ?? ''}</p>`)
    }, TYPING_MS).unref()
  }, READING_MS).unref()
}
