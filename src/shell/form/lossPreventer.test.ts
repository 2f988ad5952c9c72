/*
 * Opens forms guarded by the loss preventer, tries to leave them through the real router, history
 * and dialog stack, and checks where the member ends up and what was saved or discarded. A way out
 * returns while its question is still open, so a test first leaves, then answers by a button's ID,
 * then looks at the address. Open forms and dialogs are shared by the whole module, so each test
 * has to end with its scopes stopped and its dialogs gone.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { createApp, effectScope, type EffectScope } from 'vue'
import { RefusedError } from '@/core/http/answers'
import { appHistory } from '@/core/navigation/appHistory'
import { router } from '@/core/navigation/router'
import { isHeldIn, openForms, type OpenForm } from '@/ui/fields/openForms'
import { openActivity } from '../items/openActivity'
import { dialogKey, dialogs } from '@/ui/dialogs/dialogs'
import { useLossPreventer, type LossPreventerOptions } from './lossPreventer'
import { useSentForm } from './sentForm'

/**
 * A timer fires after the pending promise callbacks, so the chain that an answer sets off has run
 * by then.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve, 5))
const address = () => router.currentRoute.value.fullPath
const forms: EffectScope[] = []

// Matches any address, so that nothing but the guards can hold a navigation back.
router.addRoute({ path: '/:any(.*)', component: {} })
appHistory.start(() => undefined)

/**
 * Stands in for a component: stopping the scope ends the form and removes its route guard, as an
 * unmount would.
 */
function openForm(options?: LossPreventerOptions): EffectScope {
  const scope = effectScope()
  scope.run(() => useLossPreventer(options))
  forms.push(scope)
  return scope
}

async function answer(id: string) {
  dialogs.top?.close({ id })
  await settled()
}

/**
 * `dispatchEvent` gives false once a listener has prevented a cancelable event, hence the
 * negation.
 */
const asksOnUnload = () => !window.dispatchEvent(new Event('beforeunload', { cancelable: true }))

// `/list` goes first so that a step back from the form has somewhere to lead.
beforeEach(async () => {
  await router.push('/list')
  await router.push('/form')
})
afterEach(() => {
  // `splice(0)` empties the list while handing out its scopes, so no test stops those of an
  // earlier one.
  for (const scope of forms.splice(0)) scope.stop()
  dialogs.dismissAll('cancel', { force: true })
  vi.useRealTimers()
})

test.each([
  ['a link', () => router.push('/other?a=1'), '/other?a=1'],
  ['a step back', () => appHistory.goBack(), '/list'],
])('%s is held until the member discards', async (_way, leave, target) => {
  const onDiscard = vi.fn()
  openForm({ onDiscard })
  await leave()
  await answer('cancel')
  expect(address()).toBe('/form')

  await leave()
  // With the question still open, this attempt is held too but neither asks again nor changes the
  // goal: 'delete' leads to the first target, not to `/elsewhere`.
  await router.push('/elsewhere')
  expect(dialogs.stack).toHaveLength(1)
  await answer('delete')
  expect(address()).toBe(target)
  expect(onDiscard).toHaveBeenCalledOnce()
})

test('after a lost answer, the question says that it may be there', async () => {
  openForm({ hintText: 'Do you want to discard it?' })
  // A noted try makes `askAbout` put the text of a lost answer in place of the form's own hint.
  for (const form of openForms) form.noteTry({})
  await appHistory.goBack()
  expect(JSON.stringify(dialogs.top?.props)).toContain('may have been saved')
})

test('an item that was tapped opens once the member has agreed', async () => {
  openForm()
  await openActivity({ itemType: 'news', ID: 7 })
  await answer('delete')
  expect(address()).toBe('/news/detail/7')
  expect(dialogs.stack).toHaveLength(0)
})

// `isDirty` is read anew at each event, so the same form stops asking without being opened again.
test('nothing is asked while the form is clean', () => {
  let isDirty = true
  openForm({ isDirty: () => isDirty })
  expect(asksOnUnload()).toBe(true)
  isDirty = false
  expect(asksOnUnload()).toBe(false)
})

// A draft counts as kept unless it rejects or gives false. Resolving with undefined, as in the
// first case, lets the member go.
test.each([
  ['succeeds', () => Promise.resolve(), '/other'],
  ['fails', () => Promise.reject(new RefusedError({ success: false })), '/form'],
  ['reports its own failure', () => Promise.resolve(false), '/form'],
])('"Save draft" that %s', async (_case, saveDraft, expected) => {
  const onDiscard = vi.fn()
  openForm({ saveDraft, onDiscard })
  await router.push('/other')
  await answer('draft')
  expect(address()).toBe(expected)
  expect(onDiscard).not.toHaveBeenCalled()
})

// The first round waits for good in `Promise.all`, but its question is closed, so the next push
// asks afresh. The 'delete' given there replaces the latest answers and takes the way out by
// itself.
test('"Save draft" that never ends leaves the other ways out', async () => {
  openForm({ saveDraft: () => new Promise(() => undefined) })
  for (const id of ['draft', 'delete']) {
    await router.push('/other')
    expect(address()).toBe('/form')
    await answer(id)
  }
  expect(address()).toBe('/other')
})

test.each<[string, OpenForm['phase'], () => unknown]>([
  ['while its draft is being saved', 'drafting', () => answer('draft')],
  [
    'while "Send" waits',
    'waiting',
    () =>
      [...openForms].map((form) => form.prepare('waiting', () => new Promise(() => undefined)).catch(String)),
  ],
])('a form takes no input %s, until the member chooses to stay', async (_case, phase, hold) => {
  openForm({ saveDraft: () => new Promise(() => undefined) })
  await router.push('/other')
  await hold()
  expect([...openForms].map((form) => [form.phase, isHeldIn(undefined)])).toEqual([[phase, true]])
  // While drafting, this push opens a new question. While waiting, the one from the first push is
  // still open. Either way there is one for 'cancel' to close, and that calls the hold off.
  await router.push('/other')
  await answer('cancel')
  expect(isHeldIn(undefined)).toBe(false)
})

test('a draft that is saved while the member is asked again leads on', async () => {
  let finish: () => void = () => undefined
  openForm({ saveDraft: () => new Promise<void>((resolve) => (finish = resolve)) })
  await appHistory.goBack()
  await answer('draft')
  await appHistory.goBack()
  expect(dialogs.stack).toHaveLength(1)
  // The second question has no answer yet, so the first answers are still the latest and the
  // finished draft takes the step back. `leave` dismisses the open question on the way, which
  // empties the stack.
  finish()
  await settled()
  expect(address()).toBe('/list')
  expect(dialogs.stack).toHaveLength(0)
})

// One unload listener serves all forms and asks as long as any unsaved one is left.
test('a form that ends disarms only its own guard', () => {
  const [first, second] = [openForm(), openForm()]
  first.stop()
  expect(asksOnUnload()).toBe(true)
  second.stop()
  expect(asksOnUnload()).toBe(false)
})

describe('two forms that would both be lost', () => {
  /** Answers the question about this form. */
  async function answerAbout(headline: string, id: string) {
    // The next question opens some promise steps after the last answer. Waiting for its headline
    // keeps an answer from reaching the wrong form.
    await vi.waitFor(() => expect(dialogs.top?.props).toMatchObject({ config: { headline } }))
    await answer(id)
  }
  function openBoth(keep: () => unknown = () => undefined) {
    const told = vi.fn()
    const formOf = (headline: string, text: string) => {
      const form = { text }
      const onDiscard = () => {
        told(headline, 'discarded')
        form.text = ''
      }
      const saveDraft = () => {
        told(headline, 'kept')
        return keep()
      }
      // Keeping leaves the text in place, so the form is still dirty by its own account when the
      // way out is taken. Discarding empties it.
      openForm({ headline, isDirty: () => form.text !== '', onDiscard, saveDraft })
    }
    // Outside a dialog both have the same height, and the sort is stable, so the questions come in
    // the order of opening: Comment, then Minibar.
    formOf('Comment', 'Half a thought')
    formOf('Minibar', '2 x water')
    return told
  }

  test.each([
    ['a link', () => router.push('/other'), '/other'],
    ['a step back', () => appHistory.goBack(), '/list'],
  ])('each asks once, whatever is kept, and %s goes through', async (_way, leave, target) => {
    const told = openBoth()
    await leave()
    await answerAbout('Comment', 'draft')
    await answerAbout('Minibar', 'delete')
    expect([address(), dialogs.stack.length]).toEqual([target, 0])
    // Drafts are saved before the way out is taken and discards follow after it, so 'kept' comes
    // first.
    expect(told.mock.calls).toEqual([
      ['Comment', 'kept'],
      ['Minibar', 'discarded'],
    ])
  })

  test('whoever declines the second question finds both as they were', async () => {
    const told = openBoth()
    for (const round of ['delete', 'draft']) {
      await router.push('/other')
      await answerAbout('Comment', round)
      // Declining here ends the attempt before any draft or discard has run, so the choice made
      // for Comment has no effect in either round.
      await answerAbout('Minibar', 'cancel')
    }
    expect([address(), dialogs.stack.length, told.mock.calls]).toEqual(['/form', 0, []])
  })

  test('whoever stays after all can go on in the one that is still being kept', async () => {
    openBoth(() => new Promise(() => undefined))
    await router.push('/other')
    await answerAbout('Comment', 'delete')
    await answerAbout('Minibar', 'draft')
    expect(isHeldIn(undefined)).toBe(true)
    await router.push('/other')
    // The answer is about Comment, yet Minibar is released as well: each answer calls off the
    // forms of the previous attempt along with its own.
    await answerAbout('Comment', 'cancel')
    expect(isHeldIn(undefined)).toBe(false)
  })

  // The second round answers 'delete' for both, so `keep` is not called again and a promise left
  // pending from the first no longer matters.
  test.each([
    ['fails', () => false],
    ['never ends', () => new Promise(() => undefined)],
  ])('one whose keeping %s holds the member back, but not for good', async (_case, keep) => {
    openBoth(keep)
    for (const [choice, target] of [
      ['draft', '/form'],
      ['delete', '/other'],
    ] as const) {
      await router.push('/other')
      await answerAbout('Comment', 'delete')
      await answerAbout('Minibar', choice)
      expect(address()).toBe(target)
    }
  })
})

test('a form in a dialog asks when that is dismissed, but not when it closes with a result', async () => {
  function openInDialog() {
    const dialog = dialogs.open((_props: object) => null, {})
    const top = dialogs.top
    // Providing the key through an app's context lets the form find its dialog without a mounted
    // component.
    if (top) createApp({}).provide(dialogKey, top).runWithContext(openForm)
    return dialog
  }
  // Closing with a result drops the form's question first, so nothing holds the dialog.
  expect(openInDialog().close(undefined)).toBe(true)

  // The form under the dialog stays, so it is asked about only when the screen is left.
  openForm({ headline: 'Below' })
  expect(openInDialog().dismiss()).toBe(false)
  await answer('delete')
  expect(dialogs.stack).toHaveLength(0)

  openInDialog()
  await router.push('/other')
  await answer('delete')
  // The upper form is asked about first. Its dialog stays open after 'delete' until Below is
  // agreed to as well, so the stack holds that dialog and the second question.
  expect([dialogs.stack.length, dialogs.top?.props]).toEqual([
    2,
    { config: expect.objectContaining({ headline: 'Below' }) as unknown },
  ])
  await answer('delete')
  expect([address(), dialogs.stack.length]).toEqual(['/other', 0])
})

describe('a form that is on its way', () => {
  function sendFrom(form: EffectScope, send: () => Promise<string>): Promise<string> | undefined {
    return form.run(() => useSentForm({ excerpt: () => 'Tap drips' }))?.(send)
  }
  /** Answers the question with these words. */
  async function answerTo(words: string, id: string) {
    const asks = { config: { text: expect.stringContaining(words) as unknown } }
    await vi.waitFor(() => expect(dialogs.top?.props).toMatchObject(asks))
    await answer(id)
  }

  test('does not take what is written beside it along', async () => {
    const saveDraft = vi.fn()
    openForm({ hintText: 'A comment', saveDraft })
    void sendFrom(openForm(), () => new Promise(() => undefined))
    await router.push('/other')
    await answerTo('A comment', 'draft')
    await answerTo('still being saved', 'leave')
    // 'leave' neither saves nor discards, so the one call comes from the form beside it.
    expect([address(), saveDraft.mock.calls.length]).toEqual(['/other', 1])
  })

  test.each([
    ['a screen, which leads on by itself', undefined, '/form'],
    ['a thread, which the member then leaves', () => false, '/other'],
  ])('and arrives during the question is saved in %s', async (_place, hasNext, target) => {
    let arrive: (answer: string) => void = () => undefined
    const form = openForm()
    void sendFrom(form, () => new Promise((resolve) => (arrive = resolve)))
    const open = [...openForms].at(-1)
    // The arrival dismisses the question without an answer. What counts then is whether `hasNext`
    // is set, not what it returns: with `() => false` the member still goes on to `/other`,
    // without it they stay.
    open?.describe({ hasNext })
    await router.push('/other')
    arrive('saved')
    await settled()
    expect([open?.phase, address(), dialogs.stack.length]).toEqual(['saved', target, 0])
  })

  test('is asked about after a failure that finds the member gone, until they choose a button', async () => {
    let fail: (reason: Error) => void = () => undefined
    const send = vi
      .fn()
      .mockReturnValueOnce(new Promise((_, reject) => (fail = reject)))
      .mockResolvedValueOnce('saved')
    const form = openForm()
    const sending = sendFrom(form, send)
    await router.push('/other')
    await answerTo('still being saved', 'leave')
    // The screen's scope ends here, but the promise of the send lives on and can still fail.
    form.stop()
    fail(new RefusedError({ success: false }))

    await vi.waitFor(() => expect(dialogs.stack).toHaveLength(1))
    await appHistory.goBack()
    await answerTo('“Tap drips”', 'cancel')
    // 'cancel' is "Try again" in this question. The first promise then resolves with the result of
    // the second call.
    expect([await sending, send.mock.calls.length]).toEqual(['saved', 2])
  })
})
