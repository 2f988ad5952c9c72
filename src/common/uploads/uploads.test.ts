/*
 * Drives the upload API against a fake server that answers plain requests at once but holds every
 * file transfer until the test releases it. This lets a test look at the lists, the ticket and the
 * request bodies while a file is still on its way, and choose the order in which answers arrive.
 * Transfers are addressed by their position, and files that are sent again count too, so the
 * numbers in a test follow from every transfer before it. The second group deals with files that
 * are already stored and with the HTML that shows them in a text.
 */
import { flushPromises } from '@vue/test-utils'
import { afterEach, describe, expect, it, vi } from 'vitest'
import { ajax } from '@/core/http/ajax'
import { fakeServer, type SeenRequest } from '@/core/http/fakeServer'
import { dialogs } from '@/platform/dialogs'
import { mediaBeside, type AttachmentRecord } from '../attachments/attachmentRecord'
import { getHtmlForInsertion, getHtmlOfAttachement, withMovedFile, withoutFile } from './attachmentHtml'
import { uploads, type UploadApi } from './uploads'

// Progress needs XMLHttpRequest; here the transfers take the fake server's road too.
vi.mock('@/core/http/fetchWithProgress', () => ({
  fetchWithProgress: (url: string, init: RequestInit) => fetch(url, init),
}))

// Stands in for the question about unfinished files. With "ignore" as the answer, `notReadyAlert`
// goes on without the failed ones.
vi.mock('./askAboutUnfinished', () => ({ askAboutUnfinished: () => Promise.resolve('ignore') }))

// Puts back the spies, or the clock that one test stops would stand still in the next.
afterEach(() => vi.restoreAllMocks())

const file = (name: string) => new File(['bytes'], name, { type: 'image/png' })
const record = (ID: number, fields: Partial<AttachmentRecord> = {}): AttachmentRecord => ({
  ID,
  title: `${ID}.png`,
  role: 'image',
  ...fields,
})
const titles = (list: readonly { title: string }[]) => list.map(({ title }) => title)
const failWith = (status: number, body: object = {}) => Response.json(body, { status })

/** A server that holds each transfer until the test answers it. */
function setUp(respond: (request: SeenRequest) => unknown = () => undefined, ticket?: string) {
  const transfers: { name: string; form: FormData; answer(body?: unknown): Promise<unknown> }[] = []
  let tickets = 0
  const seen = fakeServer((request) => {
    const { path, body: form } = request
    if (!(form instanceof FormData)) {
      // What `respond` leaves undefined gets a default answer. The counter rises only when a
      // default ticket is given, so a ticket request that a test lets fail uses up no number: T1,
      // a failure, then T2.
      return respond(request) ?? (path.endsWith('/getTicket') ? { ticket: `T${++tickets}` } : {})
    }
    const part = form.get('file')
    const name = part instanceof File ? part.name : ''
    // Built before the transfer is pushed, so the IDs start at 1 and rise with each transfer, also
    // for a file that is sent again: the one at position 3 gets ID 4.
    const stored = { success: true, files: [record(transfers.length + 1, { title: name })] }
    return new Promise((resolve) => {
      function answer(body: unknown = stored) {
        resolve(body)
        // Lets the code under test work through the answer before the test goes on. The body may
        // also be a `Response` or a rejected promise, which the held promise then follows.
        return flushPromises()
      }
      transfers.push({ name, form, answer })
    })
  })
  const alert = vi.spyOn(dialogs, 'alert').mockResolvedValue()
  // A transfer starts only after its ticket has come and its turn is reached, so the test has to
  // wait until the position is filled.
  const transfer = (position: number) => vi.waitUntil(() => transfers[position], { interval: 1 })
  return { api: uploads.getApi('tasks/attachement', { zubID: 3 }, ticket), seen, transfers, transfer, alert }
}

describe('transfers', () => {
  it('sends one file at a time with one ticket, and goes on after a failure', async () => {
    const { api, seen, transfers, transfer } = setUp()
    // Two events of one selection, however busy the machine is.
    vi.spyOn(Date, 'now').mockReturnValue(Date.now())
    const batch = api.onFileSelect([file('a'), file('b'), file('c')])
    // The clock stands still, so this second selection falls in the same moment as the first and
    // is ignored. If it were taken, a fourth transfer would follow.
    expect(api.onFileSelect([file('twice')])).toBeUndefined()

    const first = await transfer(0)
    expect(transfers).toHaveLength(1)
    expect([...first.form.keys()]).toEqual(['zubID', 'ticket', 'file'])
    await first.answer()
    // An answer with status 200 but `success: false` counts as a failure. The file moves to
    // `failed`, the batch goes on with the next, and resolves to the stored files alone.
    await (await transfer(1)).answer({ success: false, error_msg: 'Virus found' })
    const last = await transfer(2)
    expect(api.uploadIsReady()).toBe(false)
    await last.answer()

    expect(titles((await batch) ?? [])).toEqual(['a', 'c'])
    expect([titles(api.uploaded), titles(api.failed), api.uploadIsReady()]).toEqual([['a', 'c'], ['b'], true])
    expect(seen.filter(({ path }) => path.endsWith('getTicket'))).toHaveLength(1)
  })

  it('cancels a waiting file without touching the running one', async () => {
    const { api, transfers, transfer } = setUp()
    const waiting = file('b')
    const outcomes = Promise.allSettled([file('a'), waiting, file('c')].map((each) => api.doUpload(each)))
    await transfer(0)

    api.cancelUpload(waiting)
    expect([titles(api.uploading), titles(api.queue)]).toEqual([['a'], ['c']])
    // Iterates over a copy, so that the loop does not depend on a list that cancelling changes.
    api.uploading.slice().forEach(api.cancelUpload)
    // Position 1 is already "c", as "b" was cancelled before it was ever sent. The answer to "a"
    // comes last, after its cancelling, and must not bring the file back into the list.
    await (await transfer(1)).answer()
    await (await transfer(0)).answer()

    expect(await outcomes).toMatchObject([
      { reason: { message: 'canceled' } },
      { reason: { message: 'cancel' } },
      { value: { title: 'c' } },
    ])
    expect([transfers.length, titles(api.uploaded), api.failed]).toEqual([2, ['c'], []])
  })

  it('renews an invalid ticket, but only once for a file', async () => {
    const { api, transfers, transfer } = setUp(undefined, 'old')
    const outcome = api.doUpload(file('a')).catch(() => 'failed')
    await (await transfer(0)).answer(failWith(403, { error: 'invalidTicket' }))
    // The second refusal in a row ends the attempt. A further renewal could go round forever with
    // a server that refuses every ticket.
    await (await transfer(1)).answer(failWith(403, { error: 'invalidTicket' }))

    expect(await outcome).toBe('failed')
    expect(transfers.map(({ form }) => form.get('ticket'))).toEqual(['old', 'T1'])
  })

  it('sends the files of an expired ticket again, before the reference that leads to the save', async () => {
    // Used up by the plain requests in order: the first `addRef` is refused, the ticket request
    // falls back to T1, and the second `addRef` succeeds. The transfers take nothing from this
    // list.
    const answers = [failWith(403, { error: 'invalidTicket' }), undefined, { files: [record(8)] }]
    const { api, seen, transfer } = setUp(() => answers.shift(), 'old')
    api.setUploaded([record(9)])
    api.attach(file('a'))
    await (await transfer(0)).answer()

    // Not awaited yet, since it cannot settle before the test has answered the transfer at
    // position 1.
    const reference = api.addReference({ ID: 1 }, 'checklist')
    const again = await transfer(1)
    // "a" has left the list together with its ticket, while 9 belongs to the stored item and
    // stays. The single `addRef` so far is the refused one: its repetition waits for the file.
    expect([again.name, again.form.get('ticket'), titles(api.uploaded)]).toEqual(['a', 'T1', ['9.png']])
    expect(seen.filter(({ path }) => path.endsWith('addRef'))).toHaveLength(1)
    await again.answer()
    await reference
    expect(titles(api.uploaded)).toEqual(['9.png', 'a', '8.png'])
  })

  it.each<[string, string[], (api: UploadApi) => unknown]>([
    ['sent again', ['a', 'b'], (api) => api.failed.slice().forEach(api.retry)],
    ['taken out', ['a'], (api) => api.failed.slice().forEach(api.cancelUpload)],
    ['left out', ['a'], (api) => api.notReadyAlert(() => undefined)],
  ])('a file whose answer was lost, and that is %s, is saved as it is listed', async (_, listed, act) => {
    const { api, transfers, transfer } = setUp()
    for (const name of ['a', 'b']) api.attach(file(name))
    await (await transfer(0)).answer()
    await (await transfer(1)).answer(Promise.reject(new TypeError('Failed to fetch')))
    // The server may hold "b" without the client knowing. The ticket is therefore given up,
    // although "a" was stored under it, and the form is not complete until a new one has all the
    // listed files.
    expect([titles(api.failed), api.ticket, api.isComplete()]).toEqual([['b'], null, false])

    void act(api)
    // Positions 0 and 1 are the first attempts, so those under the new ticket start at 2. With "b"
    // sent again there are two of them, otherwise just the one for "a".
    for (let next = 2; next < 2 + listed.length; next++) await (await transfer(next)).answer()
    await vi.waitUntil(api.isComplete)
    // A save takes whatever the final ticket holds, so the transfers under that ticket must match
    // the list exactly.
    const saved = transfers.filter(({ form }) => form.get('ticket') === api.ticket)
    expect([saved.map(({ name }) => name), titles(api.uploaded)]).toEqual([listed, listed])
  })

  it('a kept draft starts over only if a file may have arrived unheard, and lies on the phone', async () => {
    const { api, transfer, alert } = setUp(undefined, 'old')
    const leak = { title: 'leak.jpg', file: 'file:///leak.jpg', former: record(5) }
    api.restore({ ticket: 'old', sent: [leak] })
    // Nothing is on its way and the ticket is current, so it can be kept as it is.
    expect(api.toKeep()).toMatchObject({ ticket: 'old', sent: [leak], unsent: [] })

    api.attach(file('b'))
    const running = await transfer(0)
    // "b" is still being sent, so the old ticket may come to hold a file that nobody lists. As
    // "leak.jpg" can be read again from its address, the kept state goes without the ticket.
    const kept = api.toKeep()
    const next = uploads.getApi('tasks/attachement', {}, kept.ticket)
    next.restore(kept)
    // Without a ticket the picture from the phone is sent again, and so is unfinished and not
    // uploaded. "b" existed only as a `File` of the page, which is not kept, so the member is told
    // its name.
    expect([titles(next.uploaded), titles(next.unfinished())]).toEqual([[], ['leak.jpg']])
    expect(alert.mock.lastCall?.[0].message).toContain('b')

    await running.answer()
    // The page's own file would be gone with its ticket.
    api.attach(file('c'))
    // Again a transfer is running, but now "b" is among the sent files and has no address to be
    // read from. Giving up the ticket would lose it, so "old" is kept despite the doubt.
    await transfer(1)
    expect(api.toKeep()).toMatchObject({ ticket: 'old', sent: [leak, { title: 'b' }] })
  })

  it('a save waits for the files that a lost reference sends again', async () => {
    const { api, transfer } = setUp(({ path }) =>
      path.endsWith('addRef') ? Promise.reject(new TypeError('Failed to fetch')) : undefined,
    )
    api.attach(file('a'))
    await (await transfer(0)).answer()
    // The lost answer leaves open whether the reference was attached, which costs the ticket. T2
    // then gets "a" alone, because a reference that failed is not noted as a step to repeat.
    await api.addReference({ ID: 1 }, 'chat/origin').catch(() => undefined)

    const ticket = api.prepareFiles(false)
    // `prepareFiles` must still be pending here. If it gave out T2 before this answer, the save
    // would go ahead without "a".
    await (await transfer(1)).answer()
    expect([await ticket, titles(api.uploaded)]).toEqual(['T2', ['a']])
  })

  it('only what the item does not have yet takes a ticket', async () => {
    const { api } = setUp()
    // The last argument tells whether the files are borrowed. Those of the item itself need no
    // ticket for a save, but those of a template or a draft reach a new item only through one.
    api.adopt({ poolId: 1 }, [record(9)], false)
    expect(await api.prepareFiles(false)).toBeUndefined()
    api.adopt({ poolId: 2 }, [record(9)], true)
    expect(await api.prepareFiles(false)).toBe('T1')
  })

  it('nothing is submitted before a new ticket has what was removed and referred to under the one before', async () => {
    let isDown = false
    const { api, seen, transfer } = setUp(({ path }) => {
      if (path.endsWith('addRef')) return { files: [record(8)] }
      return isDown ? failWith(503) : undefined
    })
    const submit = vi.fn()
    // The index differs from the position 0, which shows that the repeated removal still names the
    // server's own number after the record has left the list.
    const old = record(9, { index: 4 })
    api.setUploaded([old])
    await api.remove(old)
    await api.addReference({ ID: 1 }, 'template')
    api.attach(file('a'))
    await transfer(0)
    // From here on no new ticket can be had. Cancelling the running file costs the present one, so
    // the removal and the reference are left without a ticket, and submitting now would lose both.
    isDown = true
    api.uploading.slice().forEach(api.cancelUpload)
    await api.notReadyAlert(submit)
    expect([api.isComplete(), submit.mock.calls]).toEqual([false, []])

    isDown = false
    await api.notReadyAlert(submit)
    // The repeated steps must come in their first order, the removal before the reference. "a" is
    // missing because it was cancelled.
    const again = seen.filter(({ body }) => (body as { ticket?: string }).ticket === 'T2')
    expect([submit.mock.calls.length, api.ticket, again.map(({ body }) => body)]).toMatchObject([
      1,
      'T2',
      [{ index: 4 }, { role: 'template' }],
    ])
  })

  it("tells of a kept draft's files when their ticket has expired, and of a failed file before a save", async () => {
    const { api, transfer, alert } = setUp(undefined, 'old')
    // This sent file has no address, so nothing is left to send again once the ticket has expired.
    // It can only be dropped from the list and named to the member.
    api.restore({ ticket: 'old', own: [record(9)], sent: [{ title: '5.png', former: record(5) }] })
    api.attach(file('a'))
    await (await transfer(0)).answer(failWith(403, { error: 'invalidTicket' }))
    expect(titles(api.uploaded)).toEqual(['9.png'])
    expect(alert.mock.lastCall?.[0].message).toContain('5.png')

    await (await transfer(1)).answer({ success: false })
    // Ready means that nothing is on its way any more; complete also demands that no file has
    // failed.
    expect([api.uploadIsReady(), api.isComplete()]).toEqual([true, false])
  })

  it('crops a picture that is sent again as it was cropped, and is not ready before', async () => {
    let cropping: unknown = { new: { file_name: 'cropped' } }
    const { api, seen, transfer } = setUp(({ path }) => (path.endsWith('cropImage') ? cropping : undefined))
    const crops = () => seen.filter(({ path }) => path.endsWith('cropImage')).map(({ body }) => body)
    const box = { top: 0.5, left: 0, height: 0.5, width: 1 }
    const picture = api.doUpload(file('a'))
    await (await transfer(0)).answer()
    await api.cropImage(await picture, box)

    let finish = () => {}
    // Holds the second crop open, so that the test can see the form waiting for it after all
    // transfers have ended.
    cropping = new Promise((resolve) => (finish = () => resolve({ new: { file_name: 'cropped again' } })))
    api.attach(file('b'))
    // "b" meets the expired ticket and is sent again at position 2 under T2. "a", which had gone
    // with T1, follows at position 3 and therefore has ID 4, under which the crop is repeated.
    await (await transfer(1)).answer(failWith(403, { error: 'invalidTicket' }))
    await (await transfer(2)).answer()
    await (await transfer(3)).answer()
    await vi.waitFor(() => expect(crops()).toHaveLength(2))
    expect(crops()[1]).toMatchObject({ ticket: 'T2', attachementID: 4, newPicturePercentages: box })
    expect(api.uploadIsReady()).toBe(false)

    finish()
    await vi.waitUntil(api.uploadIsReady)
    // The order has turned round, since "a" was taken out of the list and added anew after "b".
    expect(api.uploaded).toMatchObject([{ title: 'b' }, { title: 'a', file_name: 'cropped again' }])
  })

  it.each([
    ['without an answer', () => Promise.reject(new TypeError('Failed to fetch'))],
    ['under an expired ticket', () => failWith(403, { error: 'invalidTicket' })],
  ])('sends a picture again as a whole when it was cropped %s', async (_, respond) => {
    const { api, transfer } = setUp(({ path }) => (path.endsWith('cropImage') ? respond() : undefined))
    const picture = api.doUpload(file('a'))
    await (await transfer(0)).answer()
    await expect(api.cropImage(await picture, { top: 0, left: 0, height: 1, width: 0.5 })).rejects.toThrow()
    // The crop is noted only after it has succeeded, so this transfer carries the whole picture
    // and no crop is repeated after it.
    const again = await transfer(1)
    expect([again.form.get('ticket'), api.isComplete()]).toEqual(['T2', false])
    await again.answer()
    await vi.waitUntil(api.isComplete)
    expect(titles(api.uploaded)).toEqual(['a'])
  })

  it('asks again after a failed ticket request, and alerts a file that is too large', async () => {
    // Only the first ticket request fails. The retry asks for a ticket anew, and the failure must
    // not stick to the session.
    const answers = [failWith(500)]
    const { api, transfer, alert } = setUp(() => answers.shift())
    await expect(api.doUpload(file('a'))).rejects.toThrow('could not get ticket')

    for (const failed of [...api.failed]) api.retry(failed)
    await (await transfer(0)).answer(failWith(413))
    // Exactly one alert is expected, so the failed ticket request before it must have raised none.
    await vi.waitFor(() =>
      expect(alert.mock.calls).toMatchObject([[{ message: 'Error! Uploaded file is too large!' }]]),
    )
  })

  it('keeps a transfer of the old ticket out of the list after a reset', async () => {
    const { api, transfer } = setUp()
    api.attach(file('a'))
    const late = await transfer(0)
    api.reset()
    // The answer belongs to a session that was given up. Neither its file nor its ticket may show
    // in the fresh one.
    await late.answer()
    expect([api.uploaded, api.ticket, api.uploadIsReady()]).toEqual([[], null, true])
  })

  it('names a pasted picture and puts it into the text', async () => {
    const { api, transfer } = setUp()
    const insertHtml = vi.fn()
    api.bindEditor({ insertHtml, takeOut: vi.fn() })
    // With room for one file, the new picture pushes 9 out of the list, as the newest are kept.
    api.setMaxFiles(1)
    api.setUploaded([record(9)])

    // "nodrop" turns away only what is dropped; the same argument lets the paste on the next line
    // through.
    expect(api.onFileSelect([file('dropped')], new Event('drop'), 'nodrop')).toBeUndefined()
    const batch = api.onFileSelect([file('')], new Event('paste'), 'nodrop')
    await (await transfer(0)).answer()
    await batch
    expect(titles(api.uploaded)).toEqual(['imagePasted1.png'])
    expect(insertHtml).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('alt="imagePasted1.png"'))
  })
})

describe('stored files', () => {
  it('removes a file by its position when it has no index, and keeps one that the server refuses', async () => {
    const answers = [{ success: false }]
    const { api, seen } = setUp(() => answers.shift(), 'T')
    // An index of 0 counts as none, so the position in the list is used instead, which is 1.
    const second = record(2, { index: 0 })
    api.setUploaded([record(1), second])

    await expect(api.remove(second)).rejects.toThrow('request failed')
    expect(api.uploaded).toHaveLength(2)
    // The second call finds the record gone and sends nothing, so the server has seen just two
    // requests: the refused one and its repetition, with equal bodies.
    expect([await api.remove(second), await api.remove(second)]).toEqual(['done', 'not found'])
    expect(seen.map(({ body }) => body)).toEqual(
      Array(2).fill({ zubID: 3, ticket: 'T', index: 1, attachementID: 2, forceRemove: false }),
    )
  })

  it('removes several files, and settles when the ticket comes back empty', async () => {
    const { api, seen } = setUp(() => ({ success: true }), 'T')
    api.setUploaded([record(4, { index: 7 }), record(5), record(6)])
    // IDs may come as text or as numbers. The file with ID 4 goes by its own index 7, the one with
    // ID 6 has none and goes by its position 2.
    await api.removeMultiple(['4', 6])
    expect([seen[0]?.body, titles(api.uploaded)]).toEqual([
      { zubID: 3, ticket: 'T', indexes: [7, 2] },
      ['5.png'],
    ])

    const empty = setUp(() => ({ ticket: '' }))
    await expect(empty.api.removeMultiple([1])).rejects.toThrow('request failed')
    expect(empty.alert).toHaveBeenCalledOnce()
  })

  it('replaces a reference, with a new ticket where the old one has expired', async () => {
    const answers = [
      failWith(403, { error: 'invalidTicket' }),
      undefined,
      { files: [record(8, { hidden: 1 })] },
    ]
    const { api, seen } = setUp(() => answers.shift(), 'old')
    const replaced = record(2, { index: 5 })
    api.setUploaded([replaced])

    await api.addReference({ ID: 1 }, 'checklist', { hidden: true, replaced })
    // The third request, after the refused reference and the new ticket. It still names index 5,
    // as the replaced file leaves the list only once the new reference is stored.
    expect(seen[2]?.body).toMatchObject({
      ticket: 'T1',
      role: 'checklist',
      directlyAddTo: null,
      replaceIndex: 5,
    })
    expect([titles(api.uploaded), api.visible]).toEqual([['8.png'], []])
  })

  it('counts a file that is not hidden, also where the server says so in words', () => {
    const { api } = setUp()
    api.setUploaded([record(1, { hidden: '0' }), record(2, { hidden: '1' })])
    expect(api.visible).toHaveLength(1)
  })

  it.each([
    ['f/1', 'f/2'],
    ['file?pool=3&file=1', 'file?pool=3&file=2'],
  ])('a text follows a file that was sent again, from %s to %s', (before, after) => {
    const former = record(1, { file_name: before, hash: 'ab' })
    const moved = record(2, { file_name: after, hash: 'cd' })
    // The text holds its addresses with `&amp;`, as HTML writes them, so the replacement has to
    // recognise them in that form.
    const stored = (file: AttachmentRecord) =>
      getHtmlOfAttachement({ ...file, title: 'Leak' }).replaceAll('&', '&amp;')
    // Moving the file must give the very text that inserting the new one would have given, with
    // address, hash and index all changed.
    expect(withMovedFile(stored(former), former, moved)).toBe(stored(moved))
  })

  it.each([
    ['f/1', 'f/12'],
    ['f/leak.png?h=ab&i=1&SI=old', 'f/leak.png?h=ab&i=12&SI=old'],
    ['file?pool=3&file=1', 'file?pool=3&file=12'],
  ])('takes %s out of a text, and leaves %s there', (...paths) => {
    // The address or index of the first file is the beginning of the second's, as 1 is of 12. A
    // search for the bare text would damage the file that stays.
    const [gone, kept] = paths.map((file_name, index) =>
      record([1, 12][index] ?? 0, { file_name, hash: 'ab' }),
    )
    if (!gone || !kept) throw new Error('Two files are needed')
    const text = getHtmlForInsertion(gone) + getHtmlForInsertion(kept)
    // `mediaBeside` gives the files that the text does not show: none while both are in it, and
    // only the removed one afterwards.
    expect(mediaBeside(text, [gone, kept])).toEqual([])
    expect(mediaBeside(withoutFile(text, gone), [gone, kept])).toEqual([gone])
  })

  it.each<[Partial<AttachmentRecord>, string]>([
    [
      { role: 'attachement', mimeType: 'application/pdf', title: '<b>' },
      '<a href="/f/1?title=%3Cb%3E&h=ab&i=1&SI=cd&noDownload" target="_blank">&lt;b&gt;</a>',
    ],
    [
      { title: '"x', meta: { width: 501 } },
      '<img src="/f/1?title=%22x&h=ab&i=1&SI=cd" width="500" title="&quot;x" alt="&quot;x">',
    ],
    [
      { role: 'video', meta: { preview: 'f/1.jpg', width: 4, height: 3 } },
      '<img class="video" src="/f/1.jpg?h=ab&i=1&SI=cd" width="4" height="3">',
    ],
  ])('inserts %j into the text', (fields, html) => {
    const api = uploads.getApi()
    const insertHtml = vi.fn()
    api.bindEditor({ insertHtml, takeOut: vi.fn() })
    // The hash goes into the addresses as `SI`, so it has to be set before the HTML is built. The
    // rows also show that a width of 501 is cut to 500, while 4 stays as it is.
    ajax.setSIHash('cd')
    api.insertFile(record(1, { file_name: 'f/1', hash: 'ab', ...fields }))
    expect(insertHtml).toHaveBeenCalledWith(html)
  })
})
