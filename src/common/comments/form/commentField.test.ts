/*
 * Checks that no word and no photo of a comment gets lost or is sent twice when a form closes, the
 * app ends, the server refuses or an answer fails to come. Each form runs in an effect scope of
 * its own, and stopping that scope stands for leaving the screen. What one form leaves behind
 * reaches the next one on the same item through `leftForms`, which is emptied before each test.
 * Sending and reading are faked apart: `fakeServer` decides what becomes of a request,
 * `api.options.readPool` what the phone can then read of the thread. A test can so let a comment
 * arrive without the phone knowing of it.
 */
import { flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, type EffectScope } from 'vue'
import { fakeServer } from '@/core/http/fakeServer'
import { userCore } from '@/core/session/userCore'
import { localStorageCache } from '@/core/store/localStorageCache'
import { dialogs as phoneDialogs } from '@/platform/dialogs'
import { dialogs } from '@/ui/dialogs/dialogs'
import type { MenuAction } from '@/ui/dialogs/menuAction'
import { leftForms } from '../../form/kept/leftForms'
import { toComment, type WireComment } from '../commentRecord'
import { commentsApi } from '../commentsApi'
import { useCommentField } from './useCommentField'

// Photos go through plain `fetch` here, so that the same `fakeServer` handler answers for them and
// for the comment. Vitest lifts this call above the imports, which is why the form gets the
// replacement.
vi.mock('@/core/http/fetchWithProgress', () => ({
  fetchWithProgress: (url: string, init: RequestInit) => fetch(url, init),
}))

/**
 * Changed in place: `taskID` goes up before each test, so the first test that uses it works on
 * task 4 and none finds what another has left.
 */
const task = { taskID: 3, dayID: 0, zubID: 1, type: 'REPAIR' }
const photo = { ID: 1, title: 'leak.png', role: 'image' }
const poolOf = (...comments: WireComment[]) => ({ ID: 50, threads: [{ ID: 60, type: 'STANDARD', comments }] })

/**
 * In the order of opening, so that `scopes.pop()?.stop()` closes the latest form and leaves the
 * earlier ones open.
 */
const scopes: EffectScope[] = []

/**
 * The default `api` is made anew at each call, with the `taskID` of that moment. A test that wants
 * two forms to share one thread has to pass the `api` itself.
 */
async function openForm({
  asGuestChat = false,
  api = commentsApi.getApi('tasks2/comments', task, poolOf()),
} = {}) {
  // Set before the form is made, and at each call, so a shared `api` also goes back to the
  // colleagues' side when `asGuestChat` is left out.
  api.messenger.facebookBotMode = asGuestChat
  const scope = effectScope()
  scopes.push(scope)
  const form = scope.run(() => useCommentField(api))
  await flushPromises()
  if (!form) throw new Error('The scope has ended')
  return { api, form }
}

/**
 * `splice(0)` empties the list while handing over its scopes, so the call after each test does not
 * stop again what a test has closed.
 */
function closeForms() {
  for (const scope of scopes.splice(0)) scope.stop()
}

/** What the phone has written down is all that is left. */
function endApp() {
  closeForms()
  leftForms.value = JSON.parse(JSON.stringify(leftForms.value)) as typeof leftForms.value
}

/** While nothing can be read. */
async function hearOfLostAnswer({ send }: Awaited<ReturnType<typeof openForm>>['form']) {
  // Only these two are faked, so that promises and the other timers go on by themselves. The clock
  // has to move while `send` is still pending: awaited alone, it could wait for a timeout that
  // nobody sets off. Real timers must be back before the test goes on to `vi.waitUntil`.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  await Promise.all([send(), vi.advanceTimersByTimeAsync(3000)])
  vi.useRealTimers()
  dialogs.dismissAll('cancel', { force: true })
}

// Member 7 is the author of the comments with `createrID: '7'` below; those with '8' come from
// somebody else.
beforeEach(() => {
  leftForms.value = []
  task.taskID++
  userCore.update({ ID: 7 })
})
afterEach(() => {
  closeForms()
  dialogs.dismissAll('cancel', { force: true })
})

// Both forms share one item and one `api`, so the mode alone has to keep them apart. The last
// look, again without the guest, shows that the words were held back and not lost.
test('what waits for colleagues does not turn up in the field that writes to the guest', async () => {
  const handover = { subjectID: 3, itemType: 'handover', zubID: 1 }
  const api = commentsApi.getApi('handover/comments', handover, poolOf())
  const { form } = await openForm({ api })
  form.comment.fields.text = '<p>He never pays</p>'
  endApp()
  expect((await openForm({ api, asGuestChat: true })).form.comment.fields.text).toBe('')
  expect((await openForm({ api })).form.comment.fields.text).toBe('<p>He never pays</p>')
})

const news = { subjectID: 3, itemType: 'news', zubID: 1 }
// The task is pinned to 3 because the old key spells it out: `comment_tasks2_3-0` is made of item
// type, task and day. The words lie there once as bare HTML and once as a JSON string, and both
// have to come out alike.
test.each([
  ['tasks2/comments', { ...task, taskID: 3 }, 'comment_tasks2_3-0', '<p>Tap leaks</p>'],
  ['news/comments', news, 'comment_news_3', JSON.stringify('<p>Tap leaks</p>')],
])(
  'what an earlier version of the app has kept for %s comes into the field, once',
  async (base, subject, key, text) => {
    const store = localStorageCache('7')
    await store.setItem(key, text, { protect: true })
    const api = commentsApi.getApi(base, subject, poolOf())
    // The guest's form looks first. It must neither show the words nor use them up, or the forms
    // further down would find nothing.
    const { form } = await openForm({ api, asGuestChat: true })
    expect(form.comment.fields.text).toBe('')

    // Whoever has gone before it was read finds it the next time.
    const leaving = openForm({ api })
    // `openForm` has run up to its first `await` by now, so the form exists but has not finished
    // reading. Closing it here must not cost the words that it was about to take over.
    closeForms()
    await leaving
    const { form: next } = await openForm({ api })
    expect([next.comment.fields.text, next.comment.hasUnsent]).toEqual(['<p>Tap leaks</p>', true])
    // Taken over once means gone from the old place, otherwise the words would come back after
    // they had been sent.
    expect(await store.getItem(key)).toBeNull()
  },
)

test('a reply shows what it answers as it is by now', async () => {
  const asked = { ID: 2, createrID: '8', createTime: 1, text: '<p>Is 204 free?</p>' }
  const { api, form } = await openForm({ api: commentsApi.getApi('tasks2/comments', task, poolOf(asked)) })
  await form.replyComment(toComment(asked))
  // The new text comes under the same ID after the reply was begun. A copy made by `replyComment`
  // would still ask whether 204 is free.
  api.setCommentPool(poolOf({ ...asked, text: '<p>Is 204 taken?</p>' }))
  expect(form.target?.comment.text).toBe('<p>Is 204 taken?</p>')
})

test('a failed photo is asked about before it is left behind', async () => {
  const seen = fakeServer(({ path }) => (path.endsWith('getTicket') ? { ticket: 'T' } : { success: false }))
  const { form } = await openForm()
  form.comment.uploadApi.attach(new File(['x'], 'leak.png'))
  await vi.waitUntil(() => form.comment.uploadApi.failed.length, { interval: 1 })
  // `dispatchEvent` returns false when a listener has called `preventDefault`, which is how a page
  // asks the browser to hold the member back.
  expect(window.dispatchEvent(new Event('beforeunload', { cancelable: true }))).toBe(false)

  form.comment.fields.text = '<p>Tap leaks</p>'
  // Not awaited, since `send` stays pending until the question is answered. Nobody answers it
  // here; the dialog is dismissed after the test.
  void form.send()
  await vi.waitUntil(() => dialogs.top, { interval: 1 })
  expect(seen.some(({ path }) => path.endsWith('comments/create'))).toBe(false)
})

test('what goes without a question comes back as the edit that it was, with the photo that could not be sent', async () => {
  fakeServer(({ path }) => (path.endsWith('getTicket') ? { ticket: 'T' } : { success: false }))
  const { form } = await openForm()
  // The phone may still show the thread as it was before that comment.
  await form.editComment(toComment({ ID: 2, createrID: '7', createTime: 1, text: '<p>Leak</p>' }))
  form.comment.fields.text = '<p>Tap leaks</p>'
  form.comment.uploadApi.attach(new File(['x'], 'leak.png'))
  await vi.waitUntil(() => form.comment.uploadApi.failed.length, { interval: 1 })
  closeForms()

  const { form: next } = await openForm()
  const { fields, uploadApi } = next.comment
  // The target has to return with the words: without ID 2 the next `send` would add a second
  // comment instead of changing the first.
  expect([fields.text, fields.target?.comment.ID, uploadApi.failed.map(({ title }) => title)]).toEqual([
    '<p>Tap leaks</p>',
    2,
    ['leak.png'],
  ])
  // Discarding has to reach what is kept as well, or closing the form would leave the words and
  // the photo for the next one.
  next.comment.discard()
  closeForms()
  expect((await openForm()).form.comment.hasContent).toBe(false)
})

test('a photo that lies on the phone is taken up again when the app has been ended meanwhile, any other is told', async () => {
  const alert = vi.spyOn(phoneDialogs, 'alert').mockResolvedValue()
  // No request is ever answered, so both photos are still on their way when the app ends.
  fakeServer(() => new Promise(() => undefined))
  const { form } = await openForm()
  form.comment.uploadApi.attach('file:///photos/leak.jpg')
  form.comment.uploadApi.attach(new File(['x'], 'plan.png'))
  endApp()

  const { form: next } = await openForm()
  // The path is enough to start the upload again. Of `plan.png` only the title is left, so the
  // member is told which photo to pick once more.
  expect(next.comment.uploadApi.unfinished().map(({ file }) => file)).toEqual(['file:///photos/leak.jpg'])
  expect(alert.mock.lastCall?.[0].message).toContain('plan.png')
})

// `attachements` is what the thread shows of the comment later on, and `missing` the title that
// has to be reported, empty where the photo has arrived.
test.each([
  ['', 'while its thread is on show', [photo]],
  ['leak.png', 'while its thread is on show', []],
  ['', 'after the member has left', [photo]],
  ['leak.png', 'after the member has left', []],
])('"%s" is told to be missing from a comment that arrives %s', async (missing, moment, attachements) => {
  const alert = vi.spyOn(phoneDialogs, 'alert').mockResolvedValue()
  let answer: (() => void) | undefined
  // The answer to the comment itself is held back until `answer` is called, which leaves time to
  // close the form in between. Ticket and upload are answered at once.
  fakeServer(({ path }) => {
    if (path.endsWith('getTicket')) return { ticket: 'T' }
    if (path.endsWith('attachement/add')) return { success: true, files: [photo] }
    return new Promise((resolve) => (answer = () => resolve({ success: true })))
  })
  const { api, form } = await openForm()
  const comment = { ID: 2, createrID: '7', createTime: 1, attachements }
  // The thread also holds a comment by member 8 without a photo, which must not be taken for the
  // one just sent.
  api.options.readPool = () => Promise.resolve(poolOf({ ID: 1, createrID: '8', createTime: 1 }, comment))
  form.comment.uploadApi.attach(new File(['x'], 'leak.png'))
  await vi.waitUntil(() => form.comment.uploadApi.uploaded.length, { interval: 1 })
  const sending = form.send()
  // `vi.waitUntil` returns the first truthy value, here the function that lets the answer through.
  const arrive = await vi.waitUntil(() => answer)
  if (moment.startsWith('after')) closeForms()
  arrive()
  await sending
  await flushPromises()
  expect(alert.mock.lastCall?.[0].message ?? '').toContain(missing)
  // Every string contains the empty one, so in the rows with nothing missing it is this count that
  // proves the silence.
  expect(alert).toHaveBeenCalledTimes(missing ? 1 : 0)
})

test('a photo that an edit was to replace does not stand in for the one that is missing', async () => {
  const alert = vi.spyOn(phoneDialogs, 'alert').mockResolvedValue()
  const files = [{ ID: 2, title: 'dry.png', role: 'image' }]
  fakeServer(({ path }) => (path.endsWith('getTicket') ? { ticket: 'T' } : { success: true, files }))
  const { api, form } = await openForm()
  const comment = { ID: 2, createrID: '7', createTime: 1, text: 'Leak', attachements: [photo] }
  // The thread keeps showing the comment as it was before the edit. It has one photo and one is
  // due, so a mere count would find nothing wrong. Compared one by one, `dry.png` is not there and
  // `leak.png` still is, and each gets a message.
  api.options.readPool = () => Promise.resolve(poolOf(comment))
  await form.editComment(toComment(comment))
  await form.comment.uploadApi.addExternalLink('')
  await Promise.all(
    form.comment.uploadApi.uploaded.slice(0, 1).map((file) => form.comment.uploadApi.remove(file)),
  )
  await form.send()
  await flushPromises()
  expect(alert.mock.calls.map(([{ message }]) => message.replace(/.*: /, ''))).toEqual([
    'dry.png',
    'leak.png',
  ])
})

test('what was saved stays in sight until the thread has been read with it', async () => {
  fakeServer(() => ({ success: true }))
  const { api, form } = await openForm()
  form.comment.fields.text = '<p>Leak</p>'
  await form.send()
  // The words move from `sentWords` to `arrivedWords` with the answer, since the thread on show
  // does not have them yet. They stand there as plain text, without the paragraph.
  expect([form.sentWords, form.arrivedWords]).toEqual([undefined, 'Leak'])
  // Comment 900 now shows the same words, so they need not stand beside the thread any longer.
  // Once that is settled, a later thread without the comment must not bring them back.
  api.setCommentPool(poolOf({ ID: 900, createrID: '7', createTime: 1, text: 'Leak' }))
  await flushPromises()
  expect(form.arrivedWords).toBeUndefined()
  // The member has deleted it.
  api.setCommentPool(poolOf())
  expect(form.arrivedWords).toBeUndefined()
})

test('whoever empties the field hears no more of a refusal, and does not go on deleting in what has waited', async () => {
  fakeServer(() => ({ success: false, error: 'Not now.' }))
  const { form } = await openForm()
  form.comment.fields.text = '<p>Leak</p>'
  await form.send()
  expect(form.comment.failure).toBe('Not now.')
  const other = await openForm()
  other.form.comment.fields.text = '<p>After lunch</p>'
  // Only the second form closes. Its words now wait, while the first form stays open with the
  // refused ones.
  scopes.pop()?.stop()
  await flushPromises()
  // Somebody who holds down the delete key would go on into the waiting words if they came in at
  // once. They come with `refill` instead.
  form.comment.fields.text = ''
  await flushPromises()
  expect([form.comment.fields.text, form.comment.failure]).toEqual(['', ''])
  form.refill()
  expect(form.comment.fields.text).toBe('<p>After lunch</p>')
})

test('after a lost answer nothing is sent again before the thread could be read', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const seen = fakeServer(() => Promise.reject(new TypeError('Failed to fetch')))
  const { api, form } = await openForm()
  api.options.readPool = () => Promise.reject(new TypeError('Failed to fetch'))
  form.comment.fields.text = '<p>Leak</p>'
  await hearOfLostAnswer(form)
  // The second try must not send: the first may have arrived, and the thread that would tell
  // cannot be read. Hence one request after two tries.
  await hearOfLostAnswer(form)
  expect([seen.length, form.comment.hasUnsent]).toEqual([1, true])

  api.options.readPool = () =>
    Promise.resolve(poolOf({ ID: 900, createrID: '7', createTime: 1, text: 'Leak' }))
  // The thread now shows the comment, so this `send` only settles it, and the count stays at one.
  await form.send()
  expect([seen.length, form.comment.hasUnsent]).toEqual([1, false])
})

test('the next words come after a comment that turns out to have arrived, though not under the thumb that was about to send it', async () => {
  fakeServer(() => Promise.reject(new TypeError('Failed to fetch')))
  const { api, form } = await openForm()
  api.options.readPool = () => Promise.reject(new TypeError('Failed to fetch'))
  form.comment.fields.text = '<p>Leak</p>'
  await hearOfLostAnswer(form)
  const other = await openForm()
  other.form.comment.fields.text = '<p>After lunch</p>'
  scopes.pop()?.stop()

  api.options.readPool = () =>
    Promise.resolve(poolOf({ ID: 900, createrID: '7', createTime: 1, text: 'Leak' }))
  // Being online again is enough to have the thread looked up, without a tap on "Send".
  window.dispatchEvent(new Event('online'))
  // Looks every millisecond so as not to miss the empty field. Only after that may the next words
  // appear, and since they take their time, the second wait gets more than the usual second.
  await vi.waitUntil(() => !form.comment.fields.text, { interval: 1 })
  await vi.waitUntil(() => form.comment.fields.text === '<p>After lunch</p>', { timeout: 3000 })
})

test('a comment that has arrived is not changed because of the same words on another item', async () => {
  const seen = fakeServer(() => Promise.reject(new TypeError('Failed to fetch')))
  // The first item keeps an unanswered "Done" while the second one is dealt with.
  const subjects = [task, { ...task, taskID: 1000 }]
  const pools = subjects.map((subject) => commentsApi.getApi('tasks2/comments', subject, poolOf()))
  for (const api of pools) {
    const { form } = await openForm({ api })
    form.comment.fields.text = 'Done'
    await form.send()
    dialogs.dismissAll('cancel', { force: true })
    if (api === pools[0]) continue
    api.options.readPool = () =>
      Promise.resolve(poolOf({ ID: 900, createrID: '7', createTime: 1, text: 'Done' }))
    await form.send()
    // Two requests are one for each item. The second `send` on the other item finds comment 900
    // there and sends nothing, whatever still waits on the first.
    expect([seen.length, form.comment.hasUnsent]).toEqual([2, false])
  }
})

/**
 * One comment in a row of them. Without any of the flags it is sent, answered and then read in the
 * thread.
 */
interface Step {
  text: string
  /** The line loses it with the first try. */
  loses?: 'request' | 'answer'
  /** The member has seen it in the thread, and empties the field. */
  isEmptied?: boolean
  /** The answer to "Send" is all that the phone hears. */
  isUnread?: boolean
}
/**
 * By the same member, so that one row can send the words of an older comment, which must not pass
 * for the new one.
 */
const before: WireComment = { ID: 1, createrID: '7', createTime: 1, text: 'OK' }

test.each<[string, Step[], string[]]>([
  ['the answer was lost', [{ text: 'Leak', loses: 'answer' }], ['Leak']],
  ['the request was lost', [{ text: 'Leak', loses: 'request' }], ['Leak']],
  ['the request was lost, and an older one says the same', [{ text: 'OK', loses: 'request' }], ['OK']],
  [
    'the phone has not read the one before',
    [
      { text: 'Valve is shut', isUnread: true },
      { text: 'Guest gets room 207', loses: 'request' },
    ],
    ['Valve is shut', 'Guest gets room 207'],
  ],
  [
    'the phone has not read the one before, which says the same',
    [
      { text: 'Done', isUnread: true },
      { text: 'Done', loses: 'request' },
    ],
    ['Done', 'Done'],
  ],
  [
    'its author has emptied the field after a lost answer, and written another one',
    [{ text: 'The washer is worn', loses: 'answer', isEmptied: true }, { text: 'Please order seal 12' }],
    ['The washer is worn', 'Please order seal 12'],
  ],
])('each comment is there once, and nobody is asked, when %s', async (_, steps, expected) => {
  // What the server really holds, as against the pool that the form was last given.
  const comments = [before]
  let loses: Step['loses']
  fakeServer(({ body }) => {
    const { text, commentID } = body as { text: string; commentID?: number }
    // Used up by the first request, so the next try gets through.
    const fate = loses
    loses = undefined
    // A lost request leaves the thread untouched, whereas a lost answer is reported only after the
    // comment has been stored. To the phone both look the same.
    if (fate === 'request') return Promise.reject(new TypeError('Failed to fetch'))
    // A request with a `commentID` changes that comment in place. Wrongly sent, it would overwrite
    // an earlier text, and `expected` would lack that text at the end.
    if (commentID) Object.assign(comments.find(({ ID }) => ID === commentID) ?? {}, { text })
    else comments.push({ ID: comments.length + 1, createrID: '7', createTime: 1, text })
    return fate ? Promise.reject(new TypeError('Failed to fetch')) : { success: true }
  })
  const { api, form } = await openForm({ api: commentsApi.getApi('tasks2/comments', task, poolOf(before)) })
  api.options.readPool = () => Promise.resolve(poolOf(...comments))
  for (const step of steps) {
    form.comment.fields.text = step.text
    loses = step.loses
    await form.send()
    dialogs.dismissAll('cancel', { force: true })
    // An emptied field is not sent again, though its comment was stored. In the row with "Done"
    // twice, the first is stored as ID 2 and never shown to the form, and the request for the
    // second gets lost. This second try has to store ID 3; taking ID 2 for it would leave one
    // "Done" instead of two.
    if (step.isEmptied) form.comment.fields.text = ''
    else if (step.loses) await form.send()
    await flushPromises()
    expect(dialogs.top).toBeUndefined()
    if (!step.isUnread) api.setCommentPool(poolOf(...comments))
  }
  expect(comments.slice(1).map(({ text }) => text)).toEqual(expected)
})

test("a photo without words has not arrived because the member's other phone has sent one", async () => {
  fakeServer(({ path }) => {
    if (path.endsWith('comments/create')) return Promise.reject(new TypeError('Failed to fetch'))
    return { success: true, ticket: 'T', files: [photo] }
  })
  const { api, form } = await openForm()
  const other = { ID: 8, title: 'pump.png', role: 'image' }
  // Same author and no words either, so only the photo, ID 8 instead of 1, tells the two comments
  // apart.
  api.options.readPool = () =>
    Promise.resolve(poolOf({ ID: 2, createrID: '7', createTime: 1, text: '', attachements: [other] }))
  await form.comment.uploadApi.addExternalLink('')
  await form.send()
  // The photo is still in the form, so it can be sent once more.
  expect(form.comment.uploadApi.uploaded).toHaveLength(1)
  dialogs.dismissAll('cancel', { force: true })
})

// The second row is there because "no" is also found inside "not", which does not make the new
// words a later version of the old. The third has no words at all, so the question has to name the
// photo.
test.each([
  ['The washer is worn', 'Please order seal 12', []],
  ['no', 'She is not in her room', []],
  ['', 'Please order seal 12', [photo]],
])(
  'what is written over "%s", which got no answer, does not replace it unasked',
  async (text, next, photos) => {
    // The first comment gets lost on the line, the second is accepted.
    const answers = [() => Promise.reject(new TypeError('Failed to fetch')), () => ({ success: true })]
    const seen = fakeServer(({ path }) => {
      if (path.endsWith('comments/create')) return answers.shift()?.()
      return path.endsWith('getTicket') ? { ticket: 'T' } : { success: true, files: [photo] }
    })
    const { api, form } = await openForm()
    const arrived = { ID: 2, createrID: '7', createTime: 1, text, attachements: photos }
    api.options.readPool = () => Promise.reject(new TypeError('Failed to fetch'))
    const { uploadApi } = form.comment
    form.comment.fields.text = text
    if (photos.length) await uploadApi.addExternalLink('')
    await hearOfLostAnswer(form)
    api.options.readPool = () => Promise.resolve(poolOf(arrived))

    form.comment.fields.text = next
    // The photo belongs to the comment that has arrived. Taken out here, it leaves the new one
    // with nothing but its words.
    for (const file of uploadApi.uploaded) await uploadApi.remove(file)
    const sending = form.send()
    const question = await vi.waitUntil(() => dialogs.top, { interval: 1 })
    const { title, actions } = question.props as { title: string; actions: MenuAction[] }
    expect(title).toBe(`Does this replace your comment “${text || photo.title}”?`)
    expect(actions[0]?.label).toBe('Yes')
    // The second action is the one that does not replace, and `send` goes on after it.
    question.close(actions[1])
    await sending
    // Changing a comment would call `saveComment`. Two calls of `create` show that the new words
    // became a comment of their own.
    expect(
      seen.filter(({ path }) => /comments.(create|saveComment)$/.test(path)).map(({ path }) => path),
    ).toEqual(['tasks2/comments/create', 'tasks2/comments/create'])
  },
)

test('once an answer was lost, nobody hears of a former refusal, or that "Discard" takes the comment back', async () => {
  const refusal = { success: false, error: 'Not now.' }
  const answers = [() => refusal, () => Promise.reject(new TypeError('Failed to fetch'))]
  fakeServer(() => answers.shift()?.())
  const { form } = await openForm()
  form.comment.fields.text = '<p>Leak</p>'
  await form.send()
  expect(form.comment.failure).toBe('Not now.')
  await form.send()
  // The refusal belonged to the first try. After the second nobody knows whether the comment was
  // saved, so the old message would mislead, and `tried` remembers that an answer is due.
  expect([form.comment.failure, form.comment.openForm.tried !== undefined]).toEqual(['', true])
  dialogs.dismissAll('cancel', { force: true })
  void form.cancel()
  const question = await vi.waitUntil(() => dialogs.top, { interval: 1 })
  // Discarding clears the field but cannot undo what the server may have stored, and the question
  // has to say so.
  expect(JSON.stringify(question.props)).toContain('may have been saved')
})
