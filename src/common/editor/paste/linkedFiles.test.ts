/*
 * Checks which addresses in pasted markup are fetched, whether the session goes along, and whether
 * the copy replaces the original.
 */
import { expect, test, vi } from 'vitest'
import { ajax } from '@/core/http/ajax'
import { fakeServer } from '@/core/http/fakeServer'
import { uploads } from '../../uploads/uploads'
import { handlePasteHtmlImages } from './linkedFiles'

const picture = () => new Response('GIF', { headers: { 'Content-Type': 'image/gif' } })
const data = () => Response.json({ name: 'Anna' })

// The third value is the expected session header: null means a request without it, undefined that
// there was no request at all.
test.each([
  ['<img src="/uploads/f/1/a.gif?h=1&amp;i=2">', picture, 'si', true],
  ['<img src="/uploads/f/1/a.json">', data, 'si', false],
  ['<img src="https://far.test/a.gif">', picture, null, true],
  ['<img src="/user/logout">', data, null, false],
  ['<img src="/uploads/..%2fuser/logout">', data, null, false],
  ['<a href="/user/settings.json?userID=1&amp;i=1&amp;h=2">x</a>', data, undefined, false],
])('pasting %s', async (html, content, session, isTaken) => {
  ajax.setSI('si')
  const seen = fakeServer(content)
  const uploadApi = uploads.getApi('tasks/attachement', {}, 'T')
  const record = { ID: 1, title: 'new', file_name: 'uploads/f/9/new.gif', role: 'image' }
  // The upload is replaced, so the first request the server sees is the fetch of the pasted
  // address.
  vi.spyOn(uploadApi, 'doUpload').mockResolvedValue(record)

  const pasted = await handlePasteHtmlImages(html, uploadApi)
  expect(seen[0]?.headers.get('X-Si')).toBe(session)
  expect(pasted.includes('uploads/f/9/new.gif')).toBe(isTaken)
})
