/*
 * Checks `lookForFiles` against three kinds of failed read, each followed by a read that works and
 * an alert that must name the photo.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { RefusedError } from '@/core/http/answers'
import { HttpFailure } from '@/core/http/request'
import type { AttachmentRecord } from '../attachments/attachmentRecord'
import { lookForFiles } from './lookForFiles'

const request = { method: 'GET', url: 'news.json/7' } as const

test.each([
  ['a dropped connection', new HttpFailure(request)],
  ['a fault of the server', new HttpFailure(request, { status: 500, data: {}, headers: new Headers() })],
  ['an empty answer', new RefusedError('')],
])('after %s the app looks again, and the member hears which photo is missing', async (_name, failure) => {
  const tell = vi.spyOn(window, 'alert').mockImplementation(() => undefined)
  const photo = { ID: 4, title: 'leak.jpg' } as AttachmentRecord
  // Only the first read fails; later ones give an empty list, so photo 4 was sent but is not
  // stored.
  const read = vi.fn(() => Promise.resolve([])).mockRejectedValueOnce(failure)
  lookForFiles('Leak', [photo], [], read)
  // Lets the first read fail before the `online` event is sent.
  await flushPromises()
  dispatchEvent(new Event('online'))
  await vi.waitUntil(() => tell.mock.calls.length)
  expect(tell).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('leak.jpg'))
  tell.mockRestore()
})
