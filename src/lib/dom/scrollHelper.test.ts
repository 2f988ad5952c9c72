/*
 * Drives the listener on a bare element whose sizes are defined by hand.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { scrollHelper } from './scrollHelper'

it('loads more near the bottom, one load at a time', async () => {
  const list = Object.defineProperties(document.createElement('div'), {
    scrollHeight: { value: 1000 },
    clientHeight: { value: 200 },
  })
  const scrollTo = (top: number) => Object.assign(list, { scrollTop: top }).dispatchEvent(new Event('scroll'))
  const loadMore = vi.fn(() => Promise.resolve())
  scrollHelper.addOnBottomReachedListener(loadMore, list)

  // The limit is 1.5 * 200 = 300 from the end: 1000 - 699 = 301 is too far, 1000 - 700 = 300
  // loads.
  scrollTo(699)
  expect(loadMore).toHaveBeenCalledTimes(0)
  scrollTo(700)
  scrollTo(750)
  expect(loadMore).toHaveBeenCalledTimes(1)
  // Lets the first load settle, which frees the next one.
  await flushPromises()
  scrollTo(760)
  expect(loadMore).toHaveBeenCalledTimes(2)
})
