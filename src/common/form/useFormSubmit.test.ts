/*
 * Runs `useFormSubmit` inside a Vue effect scope with stubbed options and compares the order in
 * which its callbacks fire. The helper collects that order in one `steps` array per form, while
 * `isGuarded` asks the window whether leaving would lose input. Cases that depend on waiting use
 * fake timers, so the clock moves only where a test advances it. Others hold back a promise's
 * resolver to stop `submit` at a chosen point.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { missing, there } from '@/core/errors/outcome'
import { RefusedError } from '@/core/http/answers'
import { ajax } from '@/core/http/ajax'
import { fakeServer } from '@/core/http/fakeServer'
import { HttpFailure } from '@/core/http/request'
import { rootBus } from '@/lib/rootBus'
import { dialogs } from '@/platform/dialogs'
import { useLossPreventer } from '@/shell/form/lossPreventer'
import { confirmModal } from '@/ui/dialogs/confirmModal'
import { dialogs as appDialogs } from '@/ui/dialogs/dialogs'
import { openForms, useOpenForm, type OpenForm } from '@/ui/fields/openForms'
import { uploads } from '../uploads/uploads'
import { useFormSubmit, type FormSubmitOptions } from './useFormSubmit'

/**
 * `dispatchEvent` gives false once a listener has called `preventDefault`, which works only on a
 * cancelable event. Without `cancelable: true` this would report every form as unguarded.
 */
const isGuarded = () => !window.dispatchEvent(new Event('beforeunload', { cancelable: true }))

/** A form whose steps are noted in the order in which they happen. */
function openForm({
  uploads: uploadApi,
  storedFiles = () => undefined,
  whenFilled,
  contents,
  ...options
}: Partial<FormSubmitOptions<string>> & Pick<OpenForm, 'whenFilled' | 'contents'> = {}) {
  const steps: string[] = []
  const scope = effectScope()
  // Ends the scope even when an expectation fails, so that no form of one test lives on into the
  // next. Stopping it again after `close` does nothing.
  onTestFinished(() => scope.stop())
  const form = scope.run(() => {
    useLossPreventer()
    useOpenForm({ whenFilled, contents })
    return useFormSubmit({
      send: () => Promise.resolve('saved'),
      onFailure: () => steps.push('told'),
      onSaved: (saved) => steps.push(saved),
      // Reads the guard at the moment of leaving: 'left' in an expected list therefore also proves
      // that the guard was lifted before `leave` ran. `void` keeps the array length that `push`
      // gives from becoming the answer of `leave`.
      leave: () => void steps.push(isGuarded() ? 'held' : 'left'),
      ...options,
      uploads: uploadApi,
      storedFiles,
    })
  })
  // `run` gives nothing if the scope is no longer active. The check also narrows the type for the
  // spread below.
  if (!form) throw new Error('The scope has ended')
  return { ...form, steps, close: () => scope.stop() }
}

test('a failed save lets nothing go, and the next try does', async () => {
  const send = vi.fn().mockRejectedValueOnce(new RefusedError({})).mockResolvedValue('saved')
  const { submit, steps } = openForm({ send })
  await submit()
  expect([steps, isGuarded()]).toEqual([['told'], true])
  await submit()
  expect(steps).toEqual(['told', 'saved', 'left'])
})

// The last column is the number of `console.error` calls. In the second row the refusal is only
// the `cause` of a plain `Error`, so the cause has to be looked at too.
test.each([
  ['a fault of the app leaves a trace', new TypeError('x is undefined'), 1],
  ['a refused upload leaves none', new Error('request failed', { cause: new RefusedError({}) }), 0],
])('%s, whatever the form says of it', async (_, failure, count) => {
  const log = vi.spyOn(console, 'error').mockReturnValue()
  const { submit, steps } = openForm({ send: () => Promise.reject(failure) })
  await submit()
  expect([steps, log.mock.calls.length]).toEqual([['told'], count])
})

test.each([
  ['closes', 'Frost', ['saved', 'left']],
  ['stays open with what its member has typed on', 'Frost and ice', []],
])('a form that turns out late to have arrived %s', async (_, now, expected) => {
  // Has to come before the form is opened, so that the timers it starts are fake ones.
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const noAnswer = new HttpFailure({ method: 'POST', url: 'idea' })
  const said = { text: 'Frost' }
  const { submit, steps } = openForm({
    contents: () => said,
    send: () => Promise.reject(noAnswer),
    findOut: vi.fn().mockRejectedValueOnce(noAnswer).mockResolvedValue(there('saved')),
  })
  // `submit` needs the clock to move while it runs, so both go together. As nothing moves it past
  // 2000 ms here, `submit` must have settled by then, although the lookup has not yet given its
  // answer.
  await Promise.all([submit(), vi.advanceTimersByTimeAsync(2000)])
  // Changes the very object that `contents` gives. A form that had kept only a reference to what
  // it sent would find no difference, and would close on "Frost and ice" as well.
  said.text = now
  await vi.advanceTimersByTimeAsync(5000)
  expect([steps, appDialogs.stack]).toEqual([expected, []])
})

test('a form that turns out to have arrived while its member answers a question closes after that', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const noAnswer = new HttpFailure({ method: 'POST', url: 'idea' })
  const { submit, steps } = openForm({
    contents: () => ({ text: 'Frost' }),
    send: () => Promise.reject(noAnswer),
    findOut: vi.fn().mockRejectedValueOnce(noAnswer).mockResolvedValue(there('saved')),
  })
  await Promise.all([submit(), vi.advanceTimersByTimeAsync(2000)])
  // Opened after `submit` has given up but before the late answer, so that the answer arrives
  // while a dialog is on show. The steps must stay empty until it is dismissed.
  const question = confirmModal.open({ headline: 'Leave?', text: '', buttons: [] })
  await vi.advanceTimersByTimeAsync(5000)
  expect(steps).toEqual([])
  question.dismiss()
  await vi.advanceTimersByTimeAsync(10)
  expect(steps).toEqual(['saved', 'left'])
})

test('a form that can be looked up does not wait for ever for its answer', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  fakeServer(() => new Promise(() => undefined))
  const send = () => ajax<string>('tasks2/doAction').post()
  const { submit, steps } = openForm({ send, findOut: () => Promise.resolve(there('saved')) })
  // Not awaited, since the server never answers and the clock moves only with the next line.
  void submit()
  await vi.advanceTimersByTimeAsync(31_000)
  expect(steps).toEqual(['saved', 'left'])
})

test('further taps do not begin the check anew', async () => {
  // Keeps the resolver of each check that is begun, so its length counts the checks and the first
  // one stays open as long as the test wants.
  const answers: ((isValid: boolean) => void)[] = []
  const { submit, isSaving, steps } = openForm({
    isValid: () => new Promise((resolve) => answers.push(resolve)),
  })
  const saving = submit()
  // Can be awaited although the first check is still open: a second tap returns at once instead of
  // joining the first.
  await submit()
  expect([answers.length, isSaving.value]).toEqual([1, true])
  answers[0]?.(true)
  await saving
  expect(steps).toContain('saved')
})

test('a "Send" that is called off while it waits for good leaves the next one free', async () => {
  // The first wait never settles, so only `callOff` can end it. Later calls give undefined, which
  // means that there is nothing to wait for.
  const whenFilled = vi
    .fn()
    .mockReturnValueOnce(new Promise(() => undefined))
    .mockReturnValue(undefined)
  const { submit, isSaving, steps } = openForm({ whenFilled })
  const waiting = submit()
  for (const form of openForms) form.callOff()
  await waiting
  expect([steps, isSaving.value]).toEqual([[], false])
  await submit()
  expect(steps).toEqual(['saved', 'left'])
})

test('a "Send" waits for no longer than a slow line takes, and the member is told', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const { submit, isSaving, steps } = openForm({
    whenFilled: () => new Promise(() => undefined),
  })
  const waiting = submit()
  // After this the clock stands still, so the `await` below would hang if `submit` waited any
  // longer than 30 seconds.
  await vi.advanceTimersByTimeAsync(30_000)
  await waiting
  expect([steps, isSaving.value]).toEqual([[], false])
  expect(appDialogs.top?.props).toMatchObject({
    config: { text: expect.stringContaining('not been saved') as string },
  })
})

test('what is saved is not sent again when only the way out fails, unless the form stays open', async () => {
  const send = vi.fn().mockResolvedValue('saved')
  // The first way out fails, the second resolves to false, which means that the form stays open.
  const leave = vi.fn().mockRejectedValueOnce(new RefusedError({})).mockResolvedValue(false)
  const { submit } = openForm({ send, leave })
  await submit()
  expect(isGuarded()).toBe(false)
  await submit()
  // The second `submit` only tries to leave again: `send` stays at 1 while `leave` reaches 2.
  // Since the form then stays open, it is guarded anew and the third `submit` sends for the second
  // time.
  expect([send, leave].map(({ mock }) => mock.calls.length)).toEqual([1, 2])
  expect(isGuarded()).toBe(true)
  await submit()
  expect(send).toHaveBeenCalledTimes(2)
})

test('a member who leaves during the save is not led back, but others are told of it', async () => {
  const waiting: ((saved: string) => void)[] = []
  const { submit, steps, close } = openForm({ send: () => new Promise((resolve) => waiting.push(resolve)) })
  // `on` gives the function that unsubscribes, which runs when the test ends.
  onTestFinished(rootBus.on('readAnew', () => steps.push('read anew')))
  const saving = submit()
  // `submit` reaches `send` only after some asynchronous steps, so the resolver is not there right
  // away. Closing earlier would test leaving before the save, not during it.
  const answer = await vi.waitUntil(() => waiting[0])
  close()
  answer('saved')
  await saving
  // No 'left' follows, as the form was closed before the answer came.
  expect(steps).toEqual(['read anew', 'saved'])
})

test('whoever has left is asked before what turns out late not to have arrived is sent again', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const noAnswer = new HttpFailure({ method: 'POST', url: 'minibar' })
  const send = vi.fn().mockRejectedValue(noAnswer)
  // The first lookup fails like the save itself, and later ones say for certain that nothing has
  // arrived. That answer comes only after `close`, so it must lead to a question and not to a
  // second `send`.
  const findOut = vi.fn().mockRejectedValueOnce(noAnswer).mockResolvedValue(missing)
  const { submit, close } = openForm({ sender: 'action', send, findOut })
  void submit()
  await vi.advanceTimersByTimeAsync(1000)
  close()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(send).toHaveBeenCalledOnce()
  const text = expect.stringContaining('Something went wrong') as string
  expect(appDialogs.top?.props).toMatchObject({ config: { text } })
})

// All three parts share one `send`. The single call counted at the end belongs to the last form,
// which proves that the first two sent nothing.
test('nothing is sent while the input is faulty, the member waits for a file, or a draft is being saved', async () => {
  const send = vi.fn().mockResolvedValue('saved')
  await openForm({ send, isValid: () => Promise.resolve(false) }).submit()

  const uploadApi = uploads.getApi('news/attachement')
  vi.spyOn(uploadApi, 'isComplete').mockReturnValue(false)
  const question = vi.spyOn(uploadApi, 'notReadyAlert').mockResolvedValue()
  await openForm({ send, uploads: uploadApi }).submit()
  expect(question).toHaveBeenCalledOnce()

  const drafts: (() => void)[] = []
  const whenDraftSaved = () => new Promise<void>((resolve) => drafts.push(resolve))
  const { submit } = openForm({ send, templates: { whenDraftSaved, finish: vi.fn() } })
  const saving = submit()
  // Once the resolver exists, `submit` is known to be waiting for the draft. Only then does it
  // mean something that `send` has not been called.
  const settleDraft = await vi.waitUntil(() => drafts[0])
  expect(send).not.toHaveBeenCalled()
  settleDraft()
  await saving
  expect(send).toHaveBeenCalledOnce()
})

test('a photo that somebody else has removed meanwhile is not missed', async () => {
  const alert = vi.spyOn(dialogs, 'alert').mockResolvedValue()
  const photo = (ID: number, title: string) => ({ ID, title, role: 'image' })
  const [theirs, mine] = [photo(1, 'theirs.png'), photo(2, 'mine.png')]
  // One answer serves every request, with both the ticket and the files. It lists only mine.png,
  // as if theirs.png had been removed elsewhere since `setUploaded`.
  fakeServer(() => ({ ticket: 'T', success: true, files: [mine] }))
  const uploadApi = uploads.getApi('tasks/attachement')
  uploadApi.setUploaded([theirs])
  await uploadApi.addExternalLink('')
  const storedFiles = vi.fn(() => Promise.resolve([mine]))
  await openForm({ uploads: uploadApi, storedFiles }).submit()
  await vi.waitFor(() => expect(storedFiles).toHaveBeenCalled())
  // That something does not happen can be checked only after it had its chance: this lets the
  // promise callbacks that follow `storedFiles` run first.
  await new Promise((resolve) => setTimeout(resolve))
  expect(alert).not.toHaveBeenCalled()
})

test.each([
  ['the photo that replaces another', ['after.png', 'before.png'], true],
  ['the removal of a photo', ['before.png'], false],
])('the member hears that %s has gone with its ticket', async (_what, told, isReplaced) => {
  const alert = vi.spyOn(dialogs, 'alert').mockResolvedValue()
  const photo = (ID: number, title: string) => ({ ID, title, role: 'image' })
  const before = photo(1, 'before.png')
  const files = [photo(2, 'after.png')]
  fakeServer(({ path }) => (path.endsWith('getTicket') ? { ticket: 'T' } : { success: true, files }))
  const uploadApi = uploads.getApi('news/attachement')
  uploadApi.setUploaded([before])
  if (isReplaced) await uploadApi.addExternalLink('')
  await Promise.all(uploadApi.uploaded.slice(0, 1).map((file) => uploadApi.remove(file)))
  // The item still has just before.png, as if no change had taken effect. So the added after.png
  // is missing and the removed before.png is still there, and each is told in an alert of its own.
  await openForm({ uploads: uploadApi, storedFiles: () => Promise.resolve([before]) }).submit()
  await vi.waitFor(() => expect(alert).toHaveBeenCalledTimes(told.length))
  // The greedy pattern drops all up to the last colon and space, which leaves the file name
  // whatever the wording before it.
  expect(alert.mock.calls.map(([{ message }]) => message.replace(/.*: /, ''))).toEqual(told)
})
