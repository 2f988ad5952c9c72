import { flushPromises } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { dialogs } from '@/ui/dialogs/dialogs'
import { errorHandler } from './errorHandler'
import { LostAnswer } from './lostAnswer'

const unexpected = 'Sorry, an unexpected error occured. Please try again or inform the support team.'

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

test('what a lost line ends at once is told once, until all of it has turned out to have arrived', async () => {
  const before = dialogs.stack.length
  const lost = [0, 1].map(() => new LostAnswer({ status: -1 }))
  for (const failure of lost) errorHandler.errorMessage(failure)
  const seen = [dialogs.stack.length - before]
  for (const failure of lost) {
    failure.onFound?.(true)
    await flushPromises()
    seen.push(dialogs.stack.length - before)
  }
  expect(seen).toEqual([1, 1, 0])
})
