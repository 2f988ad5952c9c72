/*
 * Checks what the error dialog says for each kind of failure, when equal failures share one
 * dialog, and how the dialog of a lost answer follows its outcome. The dialog stack is shared by
 * all tests here, so those that look at the whole stack empty it first.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { HttpFailure } from '@/core/http/request'
import { dialogs as nativeDialogs } from '@/platform/dialogs'
import { dialogs } from '@/ui/dialogs/dialogs'
import { errorHandler } from './errorHandler'
import { LostAnswer } from './lostAnswer'

const unexpected = 'Sorry, an unexpected error occured. Please try again or inform the support team.'

// A hash is added to the caller's own text too. Support is offered for 500, 503 and 504 only, and
// not beside an own text: hence no button in the second row. A status may come as text, and 502
// has no words of its own, so it gets the general ones.
test.each([
  [{ status: 404, data: { hash: 'a1b2' } }, undefined, 'Not Found Hash: a1b2', ['ok']],
  [{ status: 500, data: { hash: 'a1b2' } }, 'Not saved.', 'Not saved. Hash: a1b2', ['ok']],
  [{ status: '503' }, undefined, 'Service Unavailable', ['ok', 'feedbackB']],
  [{ status: -1, data: null }, undefined, 'No Internet Connection (offline mode)', ['ok']],
  [{ status: 502 }, undefined, unexpected, ['ok']],
  [undefined, undefined, unexpected, ['ok']],
  [
    new LostAnswer({ status: -1 }, 'action'),
    undefined,
    'No answer came, but this may have been done. Please check before you try again.',
    ['ok'],
  ],
])('%j with the text %s', (failure, ownText, text, buttons) => {
  errorHandler.errorMessage(failure, { text: ownText })
  expect(dialogs.top?.props).toMatchObject({ config: { text, buttons: buttons.map((id) => ({ id })) } })
})

test('what a lost line ends at once is told once, but for the actions on items, which are told by name', async () => {
  dialogs.dismissAll('cancel', { force: true })
  // The words of a dialog are forgotten only after its promise has settled. Without this wait, an
  // equal failure could still count as told.
  await flushPromises()
  const failures = [0, 1, 2, 3].map(() => new HttpFailure({ method: 'POST', url: 'tasks2/doAction' }))
  // Names are kept by failure object and read as soon as it is told, so they have to be noted
  // first. The two unnamed failures share a dialog, while the named ones get one each despite
  // equal words: four failures, three dialogs.
  for (const failure of failures.slice(2)) errorHandler.noteItem(failure, 'Tap drips')
  for (const failure of failures) errorHandler.errorMessage(failure)
  expect(dialogs.stack.map(({ props }) => props)).toMatchObject(
    ['Action Failure', 'Action Failure: Tap drips', 'Action Failure: Tap drips'].map((headline) => ({
      config: { headline },
    })),
  )
})

test.each([
  [true, undefined],
  [false, 'Something went wrong. Please try again.'],
])('a lost answer is told anew once it is known whether it was done: %s', async (isDone, text) => {
  dialogs.dismissAll('cancel', { force: true })
  // The phone's own dialogs could not be taken off the screen.
  vi.spyOn(nativeDialogs, 'isAvailable', 'get').mockReturnValue(true)
  const failure = new LostAnswer({ status: -1 }, 'action')
  errorHandler.errorMessage(failure)
  // Set after the dialog has opened, since the handler watches for the change: `true` dismisses
  // the dialog, `false` rewords it in place.
  failure.isDone.value = isDone
  await flushPromises()
  expect(dialogs.stack.map(({ props }) => props)).toMatchObject(text ? [{ config: { text } }] : [])

  // What was put away is not brought up again.
  dialogs.dismissAll('cancel', { force: true })
  await flushPromises()
  failure.isDone.value = false
  expect(dialogs.stack).toEqual([])
})
