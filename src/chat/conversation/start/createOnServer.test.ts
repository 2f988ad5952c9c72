/*
 * Plays through a group creation whose answer is lost, then a second try. The fake server keeps
 * its chats in an array, which the group joins before the answer fails, so the retry has something
 * to find.
 */
import { expect, test, vi } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { userCore } from '@/core/session/userCore'
import { tmpChats } from '../../core/tmpChats'
import { createOnServer } from './createOnServer'

const ME = 7

test.each([
  ['no answer', () => Promise.reject(new TypeError('Failed to fetch'))],
  ["a gateway's answer", () => Response.json({}, { status: 504 })],
])(
  'a group that was made with %s is found, not made again, and no other one is taken for it',
  async (_, lose) => {
    userCore.update({ ID: ME })
    vi.spyOn(console, 'error').mockReturnValue()
    const own = { chatType: 'group', createrID: ME, zubID: 1, name: 'Spa' }
    const chats = [
      { ...own, ID: 1, userIDs: [8], messages: [{ ID: 5, chatID: 1 }] },
      { ...own, ID: 2, userIDs: [8, 9] },
    ]
    // Recipients include the member, whom the comparison has to leave out: 7 and 8 for the new
    // group equal the 8 asked for. Chat 1 drops out for its message, chat 2 for the additional
    // user 9.
    fakeServer(({ method, path, body }) => {
      const asked = chats.find(({ ID }) => path.includes(`v2/chat/${ID}/recipients`))
      if (asked) return { recipients: [ME, ...asked.userIDs].map((objID) => ({ objType: 'user', objID })) }
      if (method === 'GET') return { chats }
      chats.push({ ...own, ID: 3, userIDs: (body as { memberUserIDs: number[] }).memberUserIDs })
      return lose()
    })

    const recipients = { userIDs: [8], groupIDs: [] }
    const group = await tmpChats.startGroup({ name: 'Spa', image: '', ticket: null, zubID: 1, recipients })
    await expect(createOnServer(group)).rejects.toThrow()
    // Still three chats: the retry returned ID 3 and posted nothing.
    expect([await createOnServer(group), chats.length]).toEqual([3, 3])
  },
)
