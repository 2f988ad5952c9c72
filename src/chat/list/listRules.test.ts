/*
 * Checks which chats a filter lets through, how they are split and ordered, and how a message
 * becomes one line of text. The chats are built from wire fields, as the server sends them. Each
 * case names only the fields that differ from a plain group in network 1.
 */
import { expect, it } from 'vitest'
import { generateChatObject, type WireChat } from '../core/chatRecord'
import { isListed, toSections } from './listRules'
import { previewText } from '../core/previewText'

const chat = (ID: number, wire: Partial<WireChat> = {}) =>
  generateChatObject({ ID, chatType: 'group', zubID: '1', createTime: '10', ...wire })

const everything = { search: '', network: 'All Networks' }

// Neither case nor a leading blank matters to the search: " lima" finds Ana Lima.
it.each<[string, Partial<WireChat>, Partial<typeof everything>, boolean]>([
  [
    'a one-to-one chat by its partner',
    { chatType: '1To1', otherUser: { ID: 2, name: 'Ana Lima' } },
    { search: ' lima' },
    true,
  ],
  ['a group by its name', { name: 'Roof bar' }, { search: 'lima' }, false],
  ['an unnamed group by what stands for its name', {}, { search: 'group' }, true],
  ['a chat by its network', {}, { network: '1' }, true],
  ['a chat of another network', {}, { network: '2' }, false],
  ['a chat that the member has left', { currentParticipant: { participantStatus: 'left' } }, {}, true],
])('finds %s', (_, wire, filter, isFound) => {
  expect(isListed(chat(1, wire), { ...everything, ...filter })).toBe(isFound)
})

it('shows pinned chats in the order of their pinning, and the others by their last message', () => {
  const message = (createTime: number) => ({ messages: [{ ID: 1, chatID: 1, createTime }] })
  const pinned = (pinChatTime: string) => ({ currentParticipant: { pinChatTime } })
  const sections = toSections([
    chat(1, message(20)),
    chat(2, pinned('900')),
    chat(3, message(30)),
    chat(4, pinned('300')),
    // The server's way of saying "not any more".
    chat(5, { ...pinned('1'), createTime: 25 }),
  ])
  // 300 comes before 900, and 1 does not count as pinned. Chat 5 has no message, so its own time
  // 25 places it between 30 and 20.
  expect(sections.pinned.map(({ ID }) => ID)).toEqual([4, 2])
  expect(sections.recent.map(({ ID }) => ID)).toEqual([3, 5, 1])
})

it('puts a message on one line, with its emoticons', () => {
  // The line break and the paragraph's end each become a space, the emoticon its alt text, and the
  // other picture leaves nothing.
  const html =
    '<p>Room 4<br>is ready</p><p><img src="/images/tw-emoticons/20/1f44d.png" alt="👍"><img src="a.jpg"></p>'
  expect(previewText(html)).toBe('Room 4 is ready 👍')
})
