/*
 * Pins down how a function made by createOnce behaves when the answer to a write is lost. Mocks
 * take the server's place: openForm gives a form with a write and a list of newest entries,
 * loseFirst puts that form in doubt, and question reads and answers the dialog that the next send
 * opens. The entry counter and the dialogs are shared by the tests, so expected IDs are compared
 * with the counter, and open dialogs are dismissed after each test.
 */
import { flushPromises } from '@vue/test-utils'
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { LostAnswer } from '@/core/errors/lostAnswer'
import { WordedFailure } from '@/core/errors/WordedFailure'
import { RefusedError } from '@/core/http/answers'
import { HttpFailure, type HttpAnswer } from '@/core/http/request'
import { rootBus } from '@/lib/rootBus'
import { DialogDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs } from '@/ui/dialogs/dialogs'
import type { MenuAction } from '@/ui/dialogs/menuAction'
import type { SentEntry } from './askWhetherSent'
import { createOnce, nothingNew } from './sendOnce'

/**
 * Without an argument the failure carries no answer at all, which is how a lost one is simulated.
 * With one, the given fields override status 0 and null data.
 */
const failure = (answer?: Partial<HttpAnswer>) =>
  new HttpFailure(
    { method: 'POST', url: 'news/create' },
    answer && { status: 0, data: null, headers: new Headers(), ...answer },
  )
const lose = () => Promise.reject(failure())

const entry = (ID: number): SentEntry<number> => ({ ID, title: `Frost ${ID}`, saved: ID })

let lastID = 0
function openForm() {
  const form = { title: 'Frost' }
  const listed = entry(++lastID)
  const newest = vi.fn(() => Promise.resolve([listed]))
  // What it returns tells the two kinds of write apart: a change gives back the ID of the entry
  // passed in, a new entry the next number of the counter.
  const write = vi.fn((arrived?: SentEntry<number>) => Promise.resolve(arrived?.saved ?? ++lastID))
  // The contents are the very object that the test holds, so setting form.title later changes what
  // the next send finds.
  const send = createOnce({
    input: { contents: () => form },
    keyOf: (ID: number) => String(ID),
    newest: () => newest,
    send: write,
  })
  return { form, listed, newest, save: write, send }
}

async function loseFirst(form: ReturnType<typeof openForm>) {
  form.save.mockImplementationOnce(lose)
  await expect(form.send()).rejects.toBeInstanceOf(LostAnswer)
  // Clears the calls but keeps the implementation, so that tests count only the writes after the
  // lost one.
  form.save.mockClear()
}

test.each([
  ['a refusal', new RefusedError({ success: false }), 1],
  ['a lost answer', failure(), 1],
  ['a question that was dismissed', new DialogDismissed('cancel'), 0],
])('what lies under a form is read anew after %s: %s', async (_name, reason, times) => {
  const readAnew = vi.fn()
  onTestFinished(rootBus.on('readAnew', readAnew))
  const form = openForm()
  form.save.mockRejectedValueOnce(reason)
  await expect(form.send()).rejects.toThrow()
  expect(readAnew).toHaveBeenCalledTimes(times)
})

test('what lies under a form is read anew once the server tells late that it was saved', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const readAnew = vi.fn()
  onTestFinished(rootBus.on('readAnew', readAnew))
  const findOut = vi.fn(() => Promise.resolve('saved')).mockRejectedValueOnce(failure())
  const scope = effectScope()
  onTestFinished(() => scope.stop())
  // Made inside the scope but called outside it, so finding out can go on after the send has
  // rejected, until the scope stops.
  const sending = scope.run(() => createOnce<string>({ send: lose, findOut }))?.()
  // 2000 equals PATIENCE_MS in recover.ts. The rejection is awaited alongside the timers, since it
  // comes only while they advance.
  await Promise.all([expect(sending).rejects.toBeInstanceOf(LostAnswer), vi.advanceTimersByTimeAsync(2000)])
  expect(readAnew).toHaveBeenCalledTimes(1)
  await vi.advanceTimersByTimeAsync(5000)
  // Once for the lost answer, and once more when a later question brings "saved", the first having
  // failed.
  expect(readAnew).toHaveBeenCalledTimes(2)
})

const AS_NEW = 'No, send it as new'

/** The answers that the member can tap. */
async function question() {
  await flushPromises()
  const { actions = [] } = { ...dialogs.top?.props } as { actions?: MenuAction[] }
  return {
    answers: actions.map(({ label }) => label),
    // Closes the dialog with the action itself, found by its label.
    tap: (answer: string) => dialogs.top?.close(actions.find(({ label }) => label === answer)),
  }
}

afterEach(() => dialogs.dismissAll('cancel', { force: true }))

test('after a lost answer the member says whether it was saved, and nothing is sent before that', async () => {
  for (const isThere of [true, false]) {
    const form = openForm()
    await loseFirst(form)
    const sending = form.send()
    const { answers, tap } = await question()
    expect(answers).toEqual([form.listed.title, AS_NEW, 'Cancel'])
    expect(form.save).not.toHaveBeenCalled()
    tap(isThere ? form.listed.title : AS_NEW)
    // lastID is read after the send has finished, so it is already the new entry's. Run alone, the
    // first round lists 1 and gives 1, and its further send makes 2; the second lists 3 and makes
    // 4.
    expect(await sending).toBe(isThere ? form.listed.ID : lastID)
    expect(form.save).toHaveBeenCalledTimes(isThere ? 0 : 1)
    // What comes after that is another entry.
    await form.send()
    // No arrived entry is passed any more: the doubt ended with the send before.
    expect(form.save.mock.lastCall).toEqual([])
  }
})

test('what has changed since is saved as a change of the entry, until that has got through', async () => {
  const form = openForm()
  await loseFirst(form)
  form.form.title = 'Black ice'
  form.save.mockImplementationOnce(lose)
  const sending = form.send()
  const { tap } = await question()
  tap(form.listed.title)
  await expect(sending).rejects.toBeInstanceOf(LostAnswer)
  // The server may have the change by now, so taking it back is another one.
  form.form.title = 'Frost'
  // The title equals the one first sent, yet it is written again, and without another question:
  // the member has already named the entry.
  expect(await form.send()).toBe(form.listed.ID)
  expect(form.save.mock.calls).toEqual([[form.listed], [form.listed]])
})

test('if the server refuses to change the entry, the member is asked again', async () => {
  const form = openForm()
  await loseFirst(form)
  form.form.title = 'Black ice'
  // A 404 is a real answer, so it comes through as it is, and the choice of that entry no longer
  // holds.
  form.save.mockRejectedValueOnce(failure({ status: 404 }))
  const refused = form.send()
  const first = await question()
  first.tap(form.listed.title)
  await expect(refused).rejects.toBeInstanceOf(HttpFailure)

  const sending = form.send()
  const second = await question()
  second.tap(AS_NEW)
  expect(await sending).toBe(lastID)
  expect(form.save.mock.lastCall).toEqual([])
})

test('putting the question away sends nothing, and it comes again', async () => {
  const form = openForm()
  await loseFirst(form)
  for (let time = 0; time < 2; time++) {
    const sending = form.send()
    await question()
    dialogs.top?.dismiss()
    await expect(sending).rejects.toBeInstanceOf(DialogDismissed)
  }
  expect(form.save).not.toHaveBeenCalled()
})

test('entries that the phone knows to be saved are not offered', async () => {
  const form = openForm()
  const known = await form.send()
  await loseFirst(form)
  // The only listed entry is the one that the first send returned, so nothing is left to ask about
  // and the form is sent as new.
  form.newest.mockResolvedValueOnce([entry(known)])
  await form.send()
  expect(dialogs.top).toBeUndefined()
  await loseFirst(form)
  form.newest.mockResolvedValueOnce([entry(known), form.listed])
  // This send stays open until the dialog is dismissed after the test, and the catch keeps its
  // rejection from going unhandled.
  void form.send().catch(() => undefined)
  expect((await question()).answers).toEqual([form.listed.title, AS_NEW, 'Cancel'])
})

test('without a list the member is asked whether to send it again', async () => {
  const form = openForm()
  await loseFirst(form)
  // The list is refused, so there are no entries to offer, but a dialog must still come before any
  // write.
  form.newest.mockRejectedValueOnce(failure({ status: 403 }))
  const sending = form.send()
  await flushPromises()
  expect(form.save).not.toHaveBeenCalled()
  dialogs.top?.dismiss()
  await expect(sending).rejects.toBeInstanceOf(DialogDismissed)
})

const page = '<html>Bad Gateway</html>'

// What counts is whether the data is an answer of the expected form: a 500 with an object is
// passed on unchanged, a 500 with an empty string is not.
test.each([
  [504, {}, true],
  [200, page, true], // cut off, or not the server's
  [502, page, true],
  [500, '', true],
  [500, { hash: 'a1b2' }, false],
])('a failure with status %i and %j is a lost answer: %s', async (status, data, isLost) => {
  const { newest, save, send } = openForm()
  const reason = failure({ status, data })
  save.mockRejectedValueOnce(reason)
  await expect(send()).rejects.toSatisfy((caught) =>
    isLost ? caught instanceof LostAnswer : caught === reason,
  )
  // After a plain failure nothing is in doubt, so the next send goes out without looking at the
  // newest entries.
  if (!isLost) await send()
  expect(newest).not.toHaveBeenCalled()
})

test('an edit takes over what others have done before each try, and tells that its entry is gone', async () => {
  const gone = new WordedFailure('Gone')
  const steps: string[] = []
  const catchUp = vi.fn(() => Promise.resolve(steps.push('read')))
  const save = vi.fn(() => Promise.resolve(steps.push('save')))
  const send = createOnce({ newest: nothingNew, catchUp, send: save })
  save.mockImplementationOnce(lose)
  await expect(send()).rejects.toBeInstanceOf(LostAnswer)
  await send()
  // The lost save leaves no step, as lose replaces the implementation that would have noted it.
  expect(steps).toEqual(['read', 'read', 'save'])

  const refusal = failure({ status: 404 })
  save.mockRejectedValue(refusal)
  await expect(send()).rejects.toBe(refusal)
  // One send uses up both results: the first for the read before the save, the second for a read
  // after the 404, whose failure then replaces the refusal.
  catchUp.mockResolvedValueOnce(0).mockRejectedValueOnce(gone)
  await expect(send()).rejects.toBe(gone)
})
