/*
 * Follows a paste whose upload is still open, to see what happens to the text and to the form's
 * readiness before and after the answer. The helper stops at the moment the request has gone out,
 * and each test decides what changes before it calls finish.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { uploads } from '../../uploads/uploads'
import { usePaste } from './usePaste'

/** Pastes a text with a picture, whose upload is answered only by `finish`. */
async function startPaste({ showsImages = true } = {}) {
  let answer: ((body: object) => void) | undefined
  // The request stays pending until the stored resolve function is called.
  fakeServer(() => new Promise((resolve) => (answer = resolve)))
  const uploadApi = uploads.getApi('tasks/attachement', {}, 'T')
  // The paste asks for the upload API through this object, so a test can exchange it midway.
  const form = { uploadApi }
  const insertHtml = vi.fn()
  const { onPaste } = usePaste({
    uploadApi: () => form.uploadApi,
    isPlain: () => false,
    showsImages: () => showsImages,
    insertHtml,
  })
  const clipboardData = {
    types: ['text/html'],
    getData: () => '<p>Leak<img src="data:image/png;base64,AA"></p>',
  }
  const area = document.createElement('div')
  area.addEventListener('paste', onPaste)
  // A plain event is given the clipboard by hand, with just the parts that onPaste reads.
  area.dispatchEvent(Object.assign(new Event('paste'), { clipboardData }))
  const respond = await vi.waitUntil(() => answer, { interval: 1 })

  async function finish() {
    respond({ files: [{ ID: 1, title: 'a.png', role: 'image' }] })
    await vi.waitUntil(() => uploadApi.uploaded.length, { interval: 1 })
    // The file is listed before the paste has run to its end. Flushing lets the remaining steps,
    // up to the insertion, finish.
    await flushPromises()
  }
  return { form, insertHtml, finish }
}

test('a save has to wait until the paste stands in the text', async () => {
  const { form, insertHtml, finish } = await startPaste()
  expect(form.uploadApi.uploadIsReady()).toBe(false)
  await finish()
  expect(insertHtml).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('<img'))
  expect(form.uploadApi.uploadIsReady()).toBe(true)
})

test('where pictures stay out of the text, its words still go in', async () => {
  const { insertHtml, finish } = await startPaste({ showsImages: false })
  await finish()
  expect(insertHtml).toHaveBeenCalledExactlyOnceWith('<p>Leak</p>')
})

test('a late paste stays out of a form that has started afresh', async () => {
  const { form, insertHtml, finish } = await startPaste()
  // Exchanged while the upload is pending, so the paste finds another API than the one it began
  // with.
  form.uploadApi = uploads.getApi('tasks/attachement')
  await finish()
  expect(insertHtml).not.toHaveBeenCalled()
})
