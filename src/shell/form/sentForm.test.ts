/*
 * Follows a form that is being sent while the member leaves its screen: what they are asked, and
 * what a later failure leads to. Each form runs the loss preventer and `useSentForm` in one scope,
 * and `openForm` hands back its send function. Questions are recognised by their words, since
 * several can follow one another.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, type EffectScope } from 'vue'
import { appHistory } from '@/core/navigation/appHistory'
import { router } from '@/core/navigation/router'
import { dialogs } from '@/ui/dialogs/dialogs'
import { useLossPreventer, type LossPreventerOptions } from './lossPreventer'
import { useSentForm } from './sentForm'

router.addRoute({ path: '/:any(.*)', component: {} })
appHistory.start(() => undefined)

const forms: EffectScope[] = []

function openForm(options?: LossPreventerOptions) {
  const scope = effectScope()
  const sendForm = scope.run(() => {
    useLossPreventer(options)
    return useSentForm({ excerpt: () => 'Tap drips' })
  })
  if (!sendForm) throw new Error('The scope has ended')
  forms.push(scope)
  return sendForm
}

/** Answers the question with these words, once it is there. */
async function answer(words: string, id: string | undefined) {
  const asks = { config: { text: expect.stringContaining(words) as unknown } }
  await vi.waitFor(() => expect(dialogs.top?.props).toMatchObject(asks))
  // Without an ID the member steps back, which puts the question away undecided.
  if (id) dialogs.top?.close({ id })
  else await appHistory.goBack()
}

beforeEach(async () => {
  await router.push('/list')
  await router.push('/form')
})
afterEach(() => {
  for (const scope of forms.splice(0)) scope.stop()
  dialogs.dismissAll('cancel', { force: true })
})

test('what is written beside a form on its way is asked about by itself', async () => {
  const onDiscard = vi.fn()
  openForm({ hintText: 'A comment', saveDraft: () => undefined, onDiscard })
  const sendForm = openForm({ hintText: 'A minibar', onDiscard })
  void sendForm(() => new Promise(() => undefined))
  await router.push('/other')
  await answer('A comment', 'draft')
  await answer('still being saved', 'leave')
  await vi.waitFor(() => expect(router.currentRoute.value.path).toBe('/other'))
  // Both forms share this mock, so it shows that neither 'draft' nor 'leave' discards anything.
  expect(onDiscard).not.toHaveBeenCalled()
})

test('a failure that finds the member gone is decided by a button, not by a step back', async () => {
  const sendForm = openForm()
  let fail: (reason: Error) => void = () => undefined
  const send = vi
    .fn()
    .mockReturnValueOnce(new Promise((_, reject) => (fail = reject)))
    .mockResolvedValueOnce('saved')
  const sending = sendForm(send)
  await router.push('/other')
  await answer('still being saved', 'leave')
  await vi.waitFor(() => expect(router.currentRoute.value.path).toBe('/other'))
  forms[0]?.stop()
  fail(new Error('Refused'))

  // The step back decides nothing, so `askWhatNext` goes round its loop and asks the same again.
  // 'cancel' then means "Try again" and causes the second call of `send`.
  await answer('“Tap drips”', undefined)
  await answer('“Tap drips”', 'cancel')
  expect(await sending).toBe('saved')
  expect(send).toHaveBeenCalledTimes(2)
})
