/*
 * Checks both ways a file leaves the app: `download`, which shows an address in the viewer or
 * offers the browser, and the savers, which fetch bytes and write them to the phone. Platform
 * objects are replaced by spies and the server by `fakeServer`, so the assertions read which
 * address or file name reached the last step. The one-at-a-time flag in `download` is module state
 * shared by these tests, so each started download has to settle before the next test.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { dialogs } from '@/platform/dialogs'
import { fileSystem } from '@/platform/files/fileSystem'
import { fileViewer } from '@/platform/files/fileViewer'
import { outside } from '@/platform/outside'
import { toast } from '@/ui/toast/toast'
import { download } from './download'
import { downloadFileToDevice, downloadZip } from './downloadFileToDevice'

describe('download on an Android phone', () => {
  beforeEach(() => {
    fileViewer.isAvailable = true
    vi.stubGlobal('navigator', { userAgent: 'Android 14' })
  })

  it('opens one file at a time', async () => {
    const open = vi.spyOn(fileViewer, 'openDocument').mockResolvedValue()
    const first = download('uploads/f/a.pdf')
    // The flag is set before the first `await`, so this second call is turned away while `first`
    // is still open. `c.pdf` gets through because the flag falls once `first` has settled.
    await expect(download('uploads/f/b.pdf')).rejects.toThrow('Already downloading')
    await first
    await download('uploads/f/c.pdf')

    expect(open.mock.calls.flat()).toEqual([
      'https://app.quivora.example/uploads/f/a.pdf',
      'https://app.quivora.example/uploads/f/c.pdf',
    ])
  })

  it('offers the browser when the viewer fails', async () => {
    vi.spyOn(fileViewer, 'openDocument').mockRejectedValue(new Error('No app'))
    // Positions count from 1 in the order of the buttons: 1 is "No" and rejects, 2 is "Yes" and
    // opens the browser.
    vi.spyOn(dialogs, 'confirm').mockResolvedValueOnce(1).mockResolvedValueOnce(2)
    const open = vi.spyOn(outside, 'open').mockReturnValue(true)

    await expect(download('uploads/f/no.pdf')).rejects.toThrow('User rejected download')
    await download('uploads/f/yes.pdf')
    expect(open.mock.calls).toEqual([['https://app.quivora.example/uploads/f/yes.pdf']])
  })
})

describe('saving a file from the server', () => {
  // `decodeURI` leaves `%2F` encoded, so `März%2F1.csv` stays one segment, but it turns `%5C` into
  // a backslash, and the cut after the last separator leaves `b.txt`. The malformed `100%` makes
  // decoding throw, which gives an empty name and so the timestamped one, as `..` does.
  it.each([
    ['attachment; filename="report.pdf"', /^report\.pdf$/],
    ["attachment; filename*=UTF-8''M%C3%A4rz%2F1.csv; size=9", /^März%2F1\.csv$/],
    ['attachment; filename="../../shared_prefs/x.xml"', /^x\.xml$/],
    ['attachment; filename=a%5Cb.txt', /^b\.txt$/],
    ['attachment; filename=".."', /^quivora_\d+\.txt$/],
    ['attachment; filename=100%.pdf', /^quivora_\d+\.txt$/],
    ['inline', /^quivora_\d+\.txt$/],
  ])('takes the name from %s', async (disposition, name) => {
    fakeServer(() => new Response('bytes', { headers: { 'Content-Disposition': disposition } }))
    const save = vi.spyOn(fileSystem, 'saveAndOpen').mockResolvedValue(true)
    await downloadFileToDevice('report/download')
    expect(save.mock.lastCall?.[0]).toMatch(name)
  })

  it('says that it is saved where no app can open it', async () => {
    fakeServer(
      () => new Response('bytes', { headers: { 'Content-Disposition': 'attachment; filename=list.xlsx' } }),
    )
    vi.spyOn(fileSystem, 'saveAndOpen').mockResolvedValue(false)
    await downloadFileToDevice('report/download')
    expect(toast.current?.text).toMatch(/^“list.xlsx” has been saved/)
  })

  it.each([
    ['fails', () => new Response('', { status: 500 })],
    ['is refused', () => ({ success: false })],
    ['ends at a login page', () => new Response('<html>', { headers: { 'Content-Type': 'text/html' } })],
  ])('saves nothing when the request %s', async (_name, answer) => {
    fakeServer(answer)
    // Spying again on a spied method can return the same mock, so earlier calls are cleared before
    // asserting that there were none.
    const save = vi.spyOn(fileSystem, 'saveAndOpen').mockClear()
    await expect(downloadZip([1, 2])).rejects.toThrow('Download failed')
    // No message is expected here: `downloadZip` wraps whatever the request rejects with, while
    // this function passes the error on as it is.
    await expect(downloadFileToDevice('tasks2/showPDFVersion')).rejects.toThrow()
    expect(save).not.toHaveBeenCalled()
  })
})
