import { beforeEach, expect, test, vi } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { userCore } from '@/core/session/userCore'
import { tmpChats } from '../../core/tmpChats'
import { createOnServer } from './createOnServer'

const ME = 7
const startGroup = (name: string) =>
  tmpChats.startGroup({ name, image: '', ticket: null, zubID: 1, recipients: { userIDs: [8], groupIDs: [] } })

/** A server that makes each group, and loses the first answer. */
function loseFirstAnswer() {
  const chats: { ID: number; name: string }[] = [{ ID: 1, name: 'Spa' }]
  fakeServer(({ method, body }) => {
    const wire = { chatType: 'group', createrID: ME, zubID: 1 }
    const written = { messages: [{ ID: 5, chatID: 1 }] }
    if (method === 'GET')
      return { chats: chats.map((chat) => ({ ...wire, ...(chat.ID === 1 && written), ...chat })) }
    const chat = { ID: chats.length + 1, name: (body as { name: string }).name }
    chats.push(chat)
    if (chat.ID === 2) throw new TypeError('Failed to fetch')
    return { newChat: { ID: chat.ID } }
  })
  return chats
}

beforeEach(() => {
  userCore.update({ ID: ME })
  vi.spyOn(console, 'error').mockReturnValue()
})

test('a group whose answer was lost is found, not made a second time', async () => {
  const chats = loseFirstAnswer()
  const group = await startGroup('Spa')
  await expect(createOnServer(group)).rejects.toThrow()
  expect(await createOnServer(group)).toBe(2)
  expect(chats).toHaveLength(2)
})

test('one that is being made is not made beside it', async () => {
  const chats = loseFirstAnswer()
  chats.push({ ID: 2, name: 'Roof' })
  const group = await startGroup('Spa')
  expect(await Promise.all([createOnServer(group), createOnServer(group)])).toEqual([3, 3])
})
