/*
 * Checks how a preview address becomes a film address, which schemes are turned away before a
 * dialog opens, and that the modal needs an address.
 */
import { expect, it } from 'vitest'
import { apiBase } from '@/core/http/apiBase'
import { dialogs } from '@/ui/dialogs/dialogs'
import { openVideo } from './openVideo'
import { videoPlayerModal } from './videoPlayerModal'
import { videoSources } from './videoSources'

it.each([
  ['uploads/v/x.jpg?h=1', '~/uploads/v/x.mp4?h=1'],
  ['/uploads/v/x.mp4', '~/uploads/v/x.mp4'],
  ['HTTPS://films.test/x.jpeg', 'HTTPS://films.test/x.mp4'],
])('finds the film of %s', (address, film) => {
  // The server's base is swapped for "~/", so the expected texts hold for whatever base is set.
  expect(videoSources(address).sources[0]?.src.replace(apiBase.get(), '~/')).toBe(film)
})

it.each(['javascript:alert(1)', 'data:video/mp4,x', 'file:///sdcard/x.mp4'])(
  'does not play %s',
  async (address) => {
    await openVideo(address)
    expect(dialogs.stack).toEqual([])
  },
)

it('opens only with an address', () => {
  expect(videoPlayerModal.open('')).toBe(false)
  videoPlayerModal.open('uploads/v/x.jpg')
  expect(dialogs.stack).toHaveLength(1)
})
