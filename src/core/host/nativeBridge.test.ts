/*
 * Plays the native host against `nativeBridge`: what the bridge posts is collected as text in
 * `posted`, and replies are dispatched as message events on the document. `request` reads a posted
 * message by its position and `answer` sends it back with a response, so the reply carries the
 * `requestId` that the bridge generated. Positions start at 0 in each test because the list is
 * emptied first.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { nativeBridge } from './nativeBridge'

/**
 * Hoisted above the imports because the bridge fixes `isNativeHostAvailable` when its module
 * loads; a host added later would go unnoticed.
 */
const posted = vi.hoisted(() => {
  const texts: string[] = []
  window.nativeHost = { postMessage: (text) => texts.push(text) }
  return texts
})

const request = (index: number) => JSON.parse(posted[index] ?? '') as { requestId: string; action: string }

function hostSends(message: object, sender: MessageEventInit = {}): void {
  document.dispatchEvent(new MessageEvent('message', { ...sender, data: JSON.stringify(message) }))
}

const answer = (index: number, response: unknown) => hostSends({ ...request(index), success: true, response })

// Emptied in place, since the fake host keeps pushing to this same array.
beforeEach(() => void posted.splice(0))

describe('nativeBridge inside a host', () => {
  it('pairs answers with their requests in any order, and reads the token at send time', async () => {
    const upload = nativeBridge.uploadImage({ url: 'add', file: 'file:///a.jpg', parameters: {} })
    // Set between the two calls: the upload was posted without a token, and the camera request
    // carries the stored text with its JSON quotes.
    localStorage.setItem('accessToken', '"secret"')
    const picture = nativeBridge.takePicture()
    answer(1, 'file:///photo.jpg')
    answer(0, { successfulUploads: [{ response: { body: '{"files":[{"ID":7}]}' } }] })

    expect(request(0)).toMatchObject({ action: 'UPLOAD_IMAGE', accessToken: null })
    expect(request(1)).toMatchObject({ action: 'OPEN_CAMERA', accessToken: '"secret"' })
    expect(await upload).toEqual({ ID: 7 })
    expect(await picture).toBe('file:///photo.jpg')
  })

  it('opens one scanner for two quick taps', async () => {
    const scan = nativeBridge.scanQR()
    // While the first scan is open, the second gets the empty result at once and posts nothing.
    expect(await nativeBridge.scanQR()).toEqual({ format: '', text: '' })
    answer(0, { type: 'QR_CODE', data: 'Room 204' })
    expect(await scan).toEqual({ format: 'QR_CODE', text: 'Room 204' })
    expect(posted).toHaveLength(1)
  })

  it.each([
    ['Illegal access', 'Illegal access'],
    [undefined, 'Operation Failed'],
  ])('rejects a failure with the reason %s', async (error, message) => {
    const scan = nativeBridge.scanQR()
    hostSends({ ...request(0), success: false, error })
    await expect(scan).rejects.toThrow(message)
  })

  // An empty `files` list resolves to a record with `error`, so callers must look at the result as
  // well as catch. With no upload the body becomes an empty string, which `JSON.parse` rejects
  // just as it does `<html>`.
  it.each([
    ['a stored file', '{"files":[{"ID":7}]}', { ID: 7 }],
    ['no file', '{"files":[]}', { error: 'Upload failed. Internal Server Error', status: 500 }],
    ['a body that is not JSON', '<html>', 'rejected'],
    ['no upload at all', null, 'rejected'],
  ])('settles an upload that brings %s', async (_name, body, outcome) => {
    const upload = nativeBridge.uploadImage({ url: 'add', file: 'file:///a.jpg', parameters: {} })
    answer(0, { successfulUploads: body === null ? [] : [{ response: { body } }] })
    expect(await upload.catch(() => 'rejected')).toEqual(outcome)
  })

  it('passes on the tags that the host reads unasked, but not those of another site', () => {
    const listener = vi.fn()
    nativeBridge.onTagRead(listener)
    // No request is pending under `unknown`, so the message counts as unasked, and then only
    // `SCAN_NFC` is passed on. Of the three sent, only tag 3 has both the right action and an
    // acceptable origin.
    const tag = (id: number) => ({ requestId: 'unknown', action: 'SCAN_NFC', response: { id: [id] } })
    hostSends(tag(1), { origin: 'https://evil.test' })
    hostSends({ ...tag(2), action: 'SCAN_QR' })
    hostSends(tag(3))

    expect(listener.mock.calls).toMatchObject([[{ id: [3] }]])
  })
})
