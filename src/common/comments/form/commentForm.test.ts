/*
 * Checks what the comment form keeps on the device and when it gives it back, and that an
 * unanswered comment is not sent a second time unseen. Stopping a form's scope stands for leaving
 * the screen, a `pagehide` event for the end of the app. Each form gets a new `api` with an empty
 * thread, so a later form cannot learn from that object what an earlier one held. `fakeServer`
 * answers the requests, while `readPool` and `reload` in `api.options` are set by the tests that
 * need the thread to be read again.
 */
import { flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, type EffectScope } from 'vue'
import { fakeServer } from '@/core/http/fakeServer'
import { userCore } from '@/core/session/userCore'
import { rootBus } from '@/lib/rootBus'
import { dialogs as phoneDialogs } from '@/platform/dialogs'
import { dialogs } from '@/ui/dialogs/dialogs'
import type { MenuAction } from '@/ui/dialogs/menuAction'
import { toast } from '@/ui/toast/toast'
import { toComment, type WireComment } from '../commentRecord'
import { commentsApi } from '../commentsApi'
import { useCommentForm } from './useCommentForm'

// Lets uploads end up at the `fakeServer` as well, where `path` tells them from the comment.
vi.mock('@/core/http/fetchWithProgress', () => ({
  fetchWithProgress: (url: string, init: RequestInit) => fetch(url, init),
}))

const task = { taskID: 3, dayID: 0, zubID: 1, type: 'REPAIR' }
const photo = { ID: 1, title: 'leak.png', role: 'image' }
const poolOf = (...comments: WireComment[]) => ({ ID: 50, threads: [{ ID: 60, type: 'STANDARD', comments }] })

const scopes: EffectScope[] = []

/**
 * The `api` is handed out with the form, so that a test can put its own `reload` or `readPool` in
 * place after the opening.
 */
async function openForm({ asGuestChat = false } = {}) {
  const api = commentsApi.getApi('tasks2/comments', task, poolOf())
  api.messenger.facebookBotMode = asGuestChat
  const scope = effectScope()
  scopes.push(scope)
  const form = scope.run(() => useCommentForm(api))
  await flushPromises()
  if (!form) throw new Error('The scope has ended')
  return { api, form }
}

function closeForms() {
  for (const scope of scopes.splice(0)) scope.stop()
}

// Both steps keep the tests apart: nothing stays in the storage, and the item is a new one each
// time.
beforeEach(() => {
  localStorage.clear()
  task.taskID++
  userCore.update({ ID: 7 })
})
afterEach(() => {
  closeForms()
  dialogs.dismissAll('cancel', { force: true })
})

test('the end of the session keeps the comment, for its author and its readers alone', async () => {
  const { form } = await openForm()
  form.comment.fields.text = '<p>Tap leaks</p>'
  // Sent out while the form is still open, as its words have to be kept before the member changes.
  rootBus.emit('logoutProcess')
  closeForms()

  userCore.update({ ID: 8 })
  // Neither this look by member 8 nor the next one in the guest's chat may use the words up, since
  // the last line still expects them.
  expect((await openForm()).form.comment.fields.text).toBe('')
  userCore.update({ ID: 7 })
  expect((await openForm({ asGuestChat: true })).form.comment.fields.text).toBe('')
  expect((await openForm()).form.comment.fields.text).toBe('<p>Tap leaks</p>')
})

test('a failed photo is asked about before it is left behind', async () => {
  const seen = fakeServer(({ path }) => (path.endsWith('getTicket') ? { ticket: 'T' } : { success: false }))
  const { form } = await openForm()
  form.comment.uploadApi.attach(new File(['x'], 'leak.png'))
  await vi.waitUntil(() => form.comment.uploadApi.failed.length, { interval: 1 })
  expect(window.dispatchEvent(new Event('beforeunload', { cancelable: true }))).toBe(false)

  form.comment.fields.text = '<p>Tap leaks</p>'
  void form.send()
  await vi.waitUntil(() => dialogs.top, { interval: 1 })
  // The question comes before the request. Had the comment gone first, it would stand in the
  // thread without its photo whatever the member answers.
  expect(seen.some(({ path }) => path.endsWith('comments/create'))).toBe(false)
})

test('what goes without a question comes back, with the photo that could not be sent', async () => {
  fakeServer(({ path }) => (path.endsWith('getTicket') ? { ticket: 'T' } : { success: false }))
  const { form } = await openForm()
  form.comment.fields.text = '<p>Tap leaks</p>'
  form.comment.uploadApi.attach(new File(['x'], 'leak.png'))
  await vi.waitUntil(() => form.comment.uploadApi.failed.length, { interval: 1 })
  closeForms()

  const { form: next } = await openForm()
  expect([next.comment.fields.text, next.comment.uploadApi.failed.map(({ title }) => title)]).toEqual([
    '<p>Tap leaks</p>',
    ['leak.png'],
  ])
  // `reset` also has to clear what is kept, otherwise the next form would bring back the words and
  // the photo.
  next.reset()
  closeForms()
  expect((await openForm()).form.comment.hasContent).toBe(false)
})

test('a comment that fails after its form has gone is told and kept, one that arrives is not', async () => {
  // `success` is the server's answer, the text what a new form shows afterwards.
  for (const [success, expected] of [
    [false, '<p>Tap leaks</p>'],
    [true, ''],
  ] as const) {
    let answer: () => void = () => undefined
    const seen = fakeServer(() => new Promise((resolve) => (answer = () => resolve({ success }))))
    const { form } = await openForm()
    form.comment.fields.text = '<p>Tap leaks</p>'
    const sending = form.send()
    // The request must be out before the form closes; closed earlier, this would be an unsent
    // draft and not a comment on its way.
    await vi.waitUntil(() => seen.length)
    closeForms()
    answer()
    await sending
    // With the form gone there is no field left to show the failure, so a toast tells it. A
    // success stays silent.
    expect(toast.current?.text).toBe(success ? undefined : 'Your comment was not sent.')
    toast.hide()
    expect((await openForm()).form.comment.fields.text).toBe(expected)
    closeForms()
  }
})

test('a photo that lies on the phone is taken up again when the app has been ended meanwhile, any other is told', async () => {
  const alert = vi.spyOn(phoneDialogs, 'alert').mockResolvedValue()
  fakeServer(() => new Promise(() => undefined))
  const { form } = await openForm()
  form.comment.uploadApi.attach('file:///photos/leak.jpg')
  form.comment.uploadApi.attach(new File(['x'], 'plan.png'))
  // The form is not closed here: an app that is ended gets no chance to do so, and this event has
  // to be enough for writing down what is unsent.
  window.dispatchEvent(new Event('pagehide'))

  const { form: next } = await openForm()
  expect(next.comment.uploadApi.unfinished().map(({ file }) => file)).toEqual(['file:///photos/leak.jpg'])
  expect(alert.mock.lastCall?.[0].message).toContain('plan.png')
})

test.each([
  ['', 'while its thread is on show', [photo]],
  ['leak.png', 'while its thread is on show', []],
  ['', 'after the member has left', [photo]],
  ['leak.png', 'after the member has left', []],
])('"%s" is told to be missing from a comment that arrives %s', async (missing, moment, attachements) => {
  const alert = vi.spyOn(phoneDialogs, 'alert').mockResolvedValue()
  let answer: (() => void) | undefined
  // Every request waits for `answer`. That works because `setUploaded` below puts the photo in
  // without an upload, which leaves the comment as the first request.
  fakeServer(() => new Promise((resolve) => (answer = () => resolve({ success: true }))))
  const { api, form } = await openForm()
  const comment = { ID: 2, createrID: '7', createTime: 1, attachements }
  // The comment in question is number 2, by member 7. Number 1 is by somebody else and has no
  // photo either, so mixing them up would report a photo that has arrived.
  api.options.readPool = () => Promise.resolve(poolOf({ ID: 1, createrID: '8', createTime: 1 }, comment))
  form.comment.uploadApi.setUploaded([photo])
  const sending = form.send()
  const arrive = await vi.waitUntil(() => answer)
  if (moment.startsWith('after')) closeForms()
  arrive()
  await sending
  await flushPromises()
  expect(alert.mock.lastCall?.[0].message ?? '').toContain(missing)
  expect(alert).toHaveBeenCalledTimes(missing ? 1 : 0)
})

test('a photo that an edit was to replace does not stand in for the one that is missing', async () => {
  const alert = vi.spyOn(phoneDialogs, 'alert').mockResolvedValue()
  const files = [{ ID: 2, title: 'dry.png', role: 'image' }]
  fakeServer(({ path }) => (path.endsWith('getTicket') ? { ticket: 'T' } : { success: true, files }))
  const { api, form } = await openForm()
  const comment = { ID: 2, createrID: '7', createTime: 1, text: 'Leak', attachements: [photo] }
  api.options.readPool = () => Promise.resolve(poolOf(comment))
  await form.editComment(toComment(comment))
  await form.comment.uploadApi.addExternalLink('')
  // Takes out only the first photo, the one that came with the comment, and leaves the added
  // `dry.png`.
  await Promise.all(
    form.comment.uploadApi.uploaded.slice(0, 1).map((file) => form.comment.uploadApi.remove(file)),
  )
  await form.send()
  await flushPromises()
  // The pattern cuts each message down to the title after its last colon. The thread still has
  // `leak.png` and lacks `dry.png`, so both are told although the number of photos is right.
  expect(alert.mock.calls.map(([{ message }]) => message.replace(/.*: /, ''))).toEqual([
    'dry.png',
    'leak.png',
  ])
})

test('after a lost answer nothing is sent again before the thread could be read', async () => {
  let isLost = true
  const seen = fakeServer(() =>
    isLost ? Promise.reject(new TypeError('Failed to fetch')) : { success: true },
  )
  const { api, form } = await openForm()
  form.comment.fields.text = '<p>Tap leaks</p>'
  await form.send()
  isLost = false
  // The line works again, but the thread has not been read since, so nothing goes out and the
  // count stays at one.
  await form.send()
  expect(seen).toHaveLength(1)

  // Now the thread can be read and does not hold the comment. This proves that the first try was
  // lost, and the second request may go.
  api.options.reload = () => api.setCommentPool(poolOf())
  await form.send()
  expect(seen).toHaveLength(2)
})

test('a comment that has arrived without an answer is told to lack its photo when it is found', async () => {
  const alert = vi.spyOn(phoneDialogs, 'alert').mockResolvedValue()
  fakeServer(() => Promise.reject(new TypeError('Failed to fetch')))
  const { api, form } = await openForm()
  form.comment.uploadApi.setUploaded([photo])
  await form.send()
  // Closes what the lost answer has brought up, so that the wait below finds the next question and
  // not this one.
  dialogs.top?.dismiss()
  // The comment found has words, the one sent had none but a photo. The two do not match by
  // themselves, so the member is asked.
  api.options.reload = () =>
    api.setCommentPool(poolOf({ ID: 1, createrID: '7', createTime: 1, text: 'Leak' }))
  const sending = form.send()
  const { props } = await vi.waitUntil(() => dialogs.top, { interval: 1 })
  const { actions = [] } = { ...props } as { actions?: MenuAction[] }
  // The found comments stand among the actions under their words. Choosing "Leak" says that this
  // is the one, and only then can it be told that its photo is missing.
  dialogs.top?.close(actions.find(({ label }) => label === 'Leak'))
  await sending
  expect(alert.mock.lastCall?.[0].message).toContain('leak.png')
})

test('a comment that was on its way when the app ended is not simply sent again', async () => {
  const seen = fakeServer(() => new Promise(() => undefined))
  const { form } = await openForm()
  form.comment.fields.text = '<p>Tap leaks</p>'
  void form.send()
  // The request is out and unanswered at this moment, and that has to be kept along with the
  // words. A form that knew only the words would send them again.
  window.dispatchEvent(new Event('pagehide'))

  const { api, form: next } = await openForm()
  const reload = vi.fn()
  api.options.reload = reload
  await next.send()
  // One `reload` and still one request: the form tried to look first. As this `reload` brings no
  // thread, the words stay where they are.
  expect([next.comment.fields.text, reload.mock.calls.length, seen.length]).toEqual([
    '<p>Tap leaks</p>',
    1,
    1,
  ])
})

// Words that begin with the sent ones lose just that part: of "Tap leaks and drips", " and drips"
// stays, in its paragraph and with its space. In the last row the text was changed at the front,
// so nothing can be cut off and it stays whole.
test.each([
  ['<p>Tap leaks</p>', ''],
  ['<p>Tap leaks and drips</p>', '<p> and drips</p>'],
  ['<p>Tap leaks</p><p>Bath is fine</p>', '<p>Bath is fine</p>'],
  ['<p>The tap leaks</p>', '<p>The tap leaks</p>'],
])('of "%s", "%s" is left after the first words have arrived', async (typed, left) => {
  let answer: () => void = () => undefined
  const seen = fakeServer(() => new Promise((resolve) => (answer = () => resolve({ success: true }))))
  const { form } = await openForm()
  form.comment.fields.text = '<p>Tap leaks</p>'
  const sending = form.send()
  // The request carries the old words by now. Typing before this point would change what is sent.
  await vi.waitUntil(() => seen.length)
  form.comment.fields.text = typed
  answer()
  await sending
  expect(form.comment.fields.text).toBe(left)
  // The kept draft has to be cut in the same way, or the words that have arrived would return with
  // the next form.
  closeForms()
  expect((await openForm()).form.comment.fields.text).toBe(left)
})
