/*
 * Runs the real message queue against a fake server and follows what arrives, what keeps waiting
 * and what is stored. Each test sets up the server first, then writes messages without awaiting
 * them, and moves fake time on to let tries and repeats happen. The chat number and the list of
 * arrived messages are shared by the helpers and set anew before each test. The queue itself lives
 * on from test to test, so a test must not leave entries behind that a later one would count.
 */
import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { transport } from '@/core/http/transport'
import { setUpWaitForConnection } from '@/core/session/connection'
import { interceptLoggedOut } from '@/core/session/detours/interceptLoggedOut'
import { userCore } from '@/core/session/userCore'
import { localStorageCache } from '@/core/store/localStorageCache'
import { chatEvents } from '../../core/chatEvents'
import { toMessage } from '../../core/messageRecord'
import { tmpChats } from '../../core/tmpChats'
import { chatList } from '../../list/chatList'
import { messageQueue } from './messageQueue'

/**
 * Only ever counts up, so that no test meets the waiting messages of an earlier one under its own
 * chat number.
 */
let lastChat = 0
let chatID = 0
/** What the server holds of the chat, the oldest first. */
let arrived: { ID: number; text: string }[] = []

/** Says what becomes of each sent message: it arrives unless told otherwise. */
function setUp(...fates: ('refused' | 'no answer' | 'no network')[]) {
  // Each POST uses up one fate, while reads use none. With 'no network' the message is lost before
  // it is kept; with 'no answer' it is kept and only the reply fails. The phone sees the same
  // error both times and has to find out which it was.
  return fakeServer(({ method, body }) => {
    const wire = (message: object) => ({ chatID, userID: 1, ...message })
    // The server answers with the newest first, the reverse of how they are kept here.
    if (method !== 'POST') return { chatMessages: arrived.map(wire).reverse() }
    const fate = fates.shift()
    if (fate === 'no network') throw new TypeError('Failed to fetch')
    if (fate === 'refused') return { success: false }
    // In chat 3 the first message gets 300 and the second 301, so IDs rise in the order of
    // arrival.
    const message = { ID: chatID * 100 + arrived.length, text: (body as { text: string }).text }
    arrived.push(message)
    if (fate === 'no answer') throw new TypeError('Failed to fetch')
    return { newMessage: wire(message) }
  })
}

/**
 * The chat number is read at the time of the call, so a test can change it between two messages.
 * Files come last in order to replace the empty attachment fields.
 */
const write = (text: string, tmpID?: string, files = {}) =>
  void messageQueue.add({
    chatID,
    tmpID,
    userID: 1,
    participantID: 11,
    text,
    attachmentID: null,
    attachements: [],
    contextMenuState: { replyMode: false, selectedMessage: null },
    newestKnownID: 0,
    ...files,
  })
const waiting = () => messageQueue.pending.filter((entry) => entry.chatID === chatID)
const texts = () => arrived.map(({ text }) => text)
/** Lets the first tries through. */
const settled = async () => {
  // Too short for the repeats, for which the tests move on by 20 seconds.
  await vi.advanceTimersByTimeAsync(200)
  await flushPromises()
}
const stored = async () => String(await localStorageCache('1').getItem('messageQueue'))

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockReturnValue()
  userCore.update({ ID: 1 })
  chatID = ++lastChat
  arrived = []
})

test('messages go out one after the other, and what cannot go holds up those behind it', async () => {
  // More failures than the first tries use up; the rest go when the next server is set up.
  setUp(...Array<'no network'>(9).fill('no network'))
  for (const text of ['one', 'two', 'three']) write(text)
  await settled()
  expect([texts(), waiting().map(({ hasFailed }) => hasFailed)]).toEqual([[], [true, true, true]])
  // The last message is in storage as well, not just the one being tried.
  expect(await stored()).toContain('three')

  setUp()
  await vi.advanceTimersByTimeAsync(20_000)
  expect([texts(), waiting()]).toEqual([['one', 'two', 'three'], []])
  expect(await stored()).toBe('[]')
})

// The same words are written twice, and only the first answer is lost. Three arrivals would mean
// that the first was sent again; a single one would mean that its arrival was also taken for that
// of the second.
test.each(['ok', '<p>ok</p>'])('"%s" is not sent again when only its answer was lost', async (text) => {
  setUp('no answer')
  write(text)
  write(text)
  await settled()
  await vi.advanceTimersByTimeAsync(20_000)
  expect([texts(), waiting()]).toEqual([[text, text], []])
})

test('what was written without a network is not taken for the same words from another phone', async () => {
  const network = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
  setUpWaitForConnection()
  setUp('no network')
  write('yes')
  await settled()
  // The same words by the same member, but not from this queue, whose only try never reached the
  // server. Both must be there in the end.
  arrived.push({ ID: chatID * 100, text: 'yes' })
  network.mockRestore()
  // Restoring the mock changes what the browser reports but fires no event, so the return of the
  // network has to be announced by hand.
  window.dispatchEvent(new Event('online'))
  await settled()
  await vi.advanceTimersByTimeAsync(20_000)
  expect([texts(), waiting()]).toEqual([['yes', 'yes'], []])
})

test.each([429, 503])(
  'a gateway that refuses with %i for half a minute gets three tries from each waiting chat',
  async (status) => {
    const stopListening = transport.intercept(interceptLoggedOut)
    const otherID = ++lastChat
    // Reads get through, at another pace in each chat: none may count as a reason to try the other chat at once.
    const requests = fakeServer(async ({ method, path }) => {
      if (method === 'POST') return new Response('busy', { status })
      await new Promise((resolve) => setTimeout(resolve, path.includes(`/${otherID}/`) ? 300 : 500))
      return { chatMessages: [] }
    })
    write('one')
    chatID = otherID
    write('two')
    await vi.advanceTimersByTimeAsync(30_000)
    // Three tries for each of the two chats make six; the other four of the ten requests are
    // reads.
    expect(requests.filter(({ method }) => method === 'POST')).toHaveLength(6)
    expect(requests).toHaveLength(10)

    setUp()
    await vi.advanceTimersByTimeAsync(20_000)
    // The two chats do not wait for each other, so the order of arrival is left open. The whole
    // queue is checked, as the helper would see only the second chat.
    expect([texts().sort(), messageQueue.pending]).toEqual([['one', 'two'], []])
    stopListening()
  },
)

test.each([String, Number])(
  'what an earlier version of the app has left is sent: IDs by %o',
  async (toID) => {
    const left = {
      ID: 'a',
      chatID: toID(chatID),
      userID: toID(1),
      participantID: toID(11),
      text: 'Left behind',
      attachmentID: null,
      isUploadingAttachments: false,
      contextMenuState: { replyMode: true, editMode: false, selectedMessage: toID(3) },
      createTime: 1_790_000_000,
      pending: true,
    }
    // Has to be in storage before the queue starts, in the older shape that lacks several of
    // today's fields.
    await localStorageCache('1').setItem('messageQueue', JSON.stringify([left]))
    // Gives a queue with nothing in memory, as after a restart of the app. The session is imported
    // anew along with it, because the new queue does not see the member set in the old copy.
    vi.resetModules()
    const app = {
      ...(await import('@/core/session/userCore')),
      ...(await import('./messageQueue')),
      ...(await import('./pendingMessage')),
    }
    app.userCore.update({ ID: 1 })
    // The first try fails on purpose: the entry stays in the queue long enough to look at how it
    // is shown.
    setUp('no network')
    app.messageQueue.start()
    await settled()
    // The chat number must come out as a number even if it was stored as a string, as '5' does not
    // match 5 here.
    expect(app.messageQueue.pending.map(app.toShownMessage)).toMatchObject([{ chatID, text: 'Left behind' }])

    const requests = setUp()
    await vi.advanceTimersByTimeAsync(20_000)
    expect([texts(), await stored()]).toEqual([['Left behind'], '[]'])
    // The message selected in reply mode becomes the ID that is replied to, again as a number.
    expect(requests.at(-1)?.body).toMatchObject({ replyToID: 3 })
  },
)

test('an echo over the socket settles a message whose answer is still to come', async () => {
  const requests = setUp('no answer')
  write('hello')
  await vi.waitFor(() => expect(requests).toHaveLength(1))
  // Has the words and the member of the waiting entry, which is all there is to match, as the
  // phone never got an ID for it. No time is moved on afterwards, so it is the event that settles
  // the entry and not another try.
  chatEvents.notify('message', toMessage({ ID: chatID * 100, chatID, userID: 1, text: 'hello' }))
  await flushPromises()
  expect(waiting()).toEqual([])
})

test('what is written in a new chat goes there, also when the phone has just heard of the chat', async () => {
  const recipients = { userIDs: [8], groupIDs: [] }
  const { ID: tmpID } = await tmpChats.startGroup({
    name: 'Spa',
    image: '',
    ticket: null,
    zubID: 1,
    recipients,
  })
  const requests = fakeServer(({ path, method, body }) => {
    if (method === 'GET') return { chatMessages: [] }
    if (path.endsWith('v2/chat')) return { newChat: { ID: 900 } }
    arrived.push({ ID: 901 + arrived.length, text: (body as { text: string }).text })
    return { newMessage: { chatID: 900, userID: 1, ...arrived.at(-1) } }
  })
  // There is no chat yet; the temporary ID alone says where the message belongs.
  chatID = 0
  write('one', tmpID)
  await vi.waitFor(() => expect(tmpChats.currentID(tmpID)).toBe(900))
  // Still written with chat number 0 and the temporary ID, although that now stands for chat 900.
  // It must go there without a second chat being made.
  write('two', tmpID)
  await settled()
  expect([texts(), messageQueue.pending]).toEqual([['one', 'two'], []])
  expect(requests.filter(({ path }) => path.endsWith('v2/chat'))).toHaveLength(1)
})

test.each(['new group', 'private chat after a deleted one'])(
  'a %s is in the list of chats although its first message is refused',
  async (kind) => {
    const made = { ID: 970 + chatID, name: 'Pool', currentParticipant: { participantStatus: 'active' } }
    const deleted = { otherUser: { ID: 8 }, currentParticipant: { participantStatus: 'chatDeleted' } }
    fakeServer(({ path, method }) => {
      // Has to come before the broader path below, which would answer for the new chat with the
      // deleted one.
      if (path.startsWith(`v2/chat/${made.ID}?`)) return { chat: made }
      if (path.startsWith('v2/chat/')) return { chat: deleted }
      if (method === 'GET') return { chats: [], chatMessages: [] }
      return path === 'v2/chat' ? { newChat: made } : { success: false }
    })
    const list = chatList()
    await list.refresh()
    const group = {
      name: 'Pool',
      image: '',
      ticket: null,
      zubID: 1,
      recipients: { userIDs: [8], groupIDs: [] },
    }
    const started = kind === 'new group' ? await tmpChats.startGroup(group) : undefined
    // The private case keeps its old number, whose chat the server reports as deleted, and so has
    // to be moved to the new one.
    if (started) chatID = 0
    write('one', started?.ID)
    await settled()
    expect(messageQueue.pending).toMatchObject([{ chatID: made.ID, isRefused: true }])
    expect(list.chats.map(({ ID }) => ID)).toEqual([made.ID])
    // The refused entry would otherwise stay in the shared queue and break later tests that expect
    // it to be empty.
    messageQueue.removeAll(made.ID)
  },
)

test('a refused message waits for the member, and lets the next ones pass', async () => {
  setUp('refused')
  write('one')
  write('two')
  await settled()
  // Time enough for repeats, yet the refused message is not tried again by itself.
  await vi.advanceTimersByTimeAsync(20_000)
  expect([texts(), waiting().map(({ text }) => text)]).toEqual([['two'], ['one']])

  const [refused] = waiting()
  if (refused) messageQueue.retry(refused)
  await flushPromises()
  // The retried message arrives last: it does not get its old place back.
  expect([texts(), waiting()]).toEqual([['two', 'one'], []])
})

test.each([
  ['door.jpg', [{ ID: 3, title: 'door.jpg', role: 'image' }]],
  // An earlier version of the app has kept only the ticket.
  ['Photo', []],
])(
  'words are sent without "%s" if that has gone with its ticket and the last run',
  async (lost, attachements) => {
    const alert = vi.spyOn(window, 'alert').mockReturnValue()
    fakeServer(({ method, body }) => {
      if (method !== 'POST') return { chatMessages: [] }
      const { text, ticket } = body as { text: string; ticket: string | null }
      // Any ticket is turned down, so the words can arrive only in a request without one.
      if (ticket) return Response.json({ success: false, error: 'invalidTicket' }, { status: 403 })
      arrived.push({ ID: chatID * 100, text })
      return { newMessage: { chatID, userID: 1, ...arrived.at(-1) } }
    })
    write('The door', undefined, { attachmentID: 'T', attachements })
    await settled()
    const [refused] = waiting()
    if (refused) messageQueue.retry(refused)
    await settled()
    expect([texts(), waiting()]).toEqual([['The door'], []])
    // The member is told what was left out: the title of the file, or 'Photo' where no file is
    // listed.
    expect(alert.mock.calls.join()).toContain(lost)
  },
)

test('what a private chat refuses, since the member has deleted it, goes to a new one', async () => {
  const old = chatID
  const sentTo: string[] = []
  fakeServer(({ method, path, body }) => {
    // The question mark ends the number, so that chat 9 is not mistaken for chat 95.
    if (path.startsWith(`v2/chat/${old}?`)) {
      const currentParticipant = { participantStatus: 'chatDeleted' }
      return { chat: { ID: old, chatType: '1To1', otherUser: { ID: 8, name: 'Ben' }, currentParticipant } }
    }
    if (method === 'GET') return { chatMessages: [] }
    if (path === 'v2/chat') return { newChat: { ID: 950 } }
    if (path.startsWith(`chat/${old}/`)) return Response.json({ success: false }, { status: 403 })
    const { text } = body as { text: string }
    sentTo.push(`${path} ${text}`)
    return { newMessage: { ID: 950 + sentTo.length, chatID: 950, userID: 1, text } }
  })
  write('one')
  write('two')
  await vi.waitFor(() => expect(sentTo).toHaveLength(2))
  // Only accepted messages are listed. Both have moved to the new chat, in the order in which they
  // were written.
  expect(sentTo).toEqual(['chat/950/messages one', 'chat/950/messages two'])
  expect(messageQueue.pending).toEqual([])
})
