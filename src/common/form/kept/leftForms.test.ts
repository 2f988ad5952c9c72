/*
 * Checks that a waiting callback gets the picture offered after it, while one already in the
 * shared list stays there.
 */
import { nextTick } from 'vue'
import { expect, it, vi } from 'vitest'
import { leftForms, offerPicture, takeLatePicture } from './leftForms'

it('gives a form only the picture that comes for it, and no earlier one that is still offered', async () => {
  const earlier = {
    kind: 'picture' as const,
    ID: 'a',
    run: 'b',
    title: 'Photo',
    words: '',
    picture: 'crack.jpg',
  }
  leftForms.value = [earlier]
  const use = vi.fn()
  takeLatePicture(use)
  offerPicture('drip.jpg')
  // The callback runs as a promise reaction, so not before this tick.
  await nextTick()
  expect(use.mock.calls).toEqual([['drip.jpg']])
  expect(leftForms.value).toEqual([earlier])
})
