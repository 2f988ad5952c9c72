/*
 * Checks the path and body that four kinds of PDF send, from loading the zub's defaults to
 * submitting. The fake server answers the expected path with a PDF and any other with the
 * defaults, and saving the file is mocked. Bodies are matched in part, so each row names just what
 * matters for its kind.
 */
import { effectScope } from 'vue'
import { expect, onTestFinished, test, vi } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { fileSystem } from '@/platform/files/fileSystem'
import type { PdfKind } from './itemPdfKinds'
import { useItemPdfCtrl } from './useItemPdfCtrl'

/**
 * As switches, '2' becomes true and 0 false, while `picturesPerRow` becomes the number 3.
 */
const part = { format: 'landscape', comments: '2', likers: 0, picturesPerRow: '3' }
/**
 * The base size of 10 gives 12 points for news, whose offset is 2, and 10 for ideas, whose offset
 * is 0. The nested `time` is flattened, so `startHour` lands directly in `pdfOption`.
 */
const defaults = {
  fontSize: '10',
  news: part,
  ideas: part,
  handbook: { description: 0, disclaimerText: 'No liability' },
  calendar: { time: { startHour: 7 } },
  header: { a: 'logo', b: '' },
  footer: { a: 'elsewhere' },
}
const item = { ID: 7, taskID: 3, dayID: 0, zubID: 1, title: 'Fire drill' }

// An untouched empty slot stays '' in a map but goes out as '...' in the calendar's list, as does
// 'elsewhere', which is no known choice.
test.each<[PdfKind, string, object]>([
  [
    'news',
    'news/pdf/7',
    {
      pdfOption: {
        format: 'landscape',
        comments: true,
        likers: false,
        picturesPerRow: 3,
        fontSize: { point: 12 },
      },
    },
  ],
  ['idea', 'ideas/pdf/7', { pdfOption: { fontSize: { point: 10 } }, header: { a: 'logo', b: '' } }],
  [
    'article',
    'handbook/pdf/7',
    { pdfOption: { description: false, version: true, disclaimerText: 'No liability' }, showHtml: false },
  ],
  [
    'calendar',
    'calendar2/showCalendarEventPDFVersion',
    {
      taskID: 3,
      dayID: 0,
      header: ['logo', '...'],
      footer: ['...'],
      pdfOption: { startHour: 7, text: true },
    },
  ],
])('the request for the PDF of a %s', async (kind, path, body) => {
  vi.spyOn(fileSystem, 'saveAndOpen').mockResolvedValue(true)
  const requests = fakeServer(({ path: asked }) =>
    asked === path
      ? new Response('%PDF', { headers: { 'Content-Type': 'application/pdf' } })
      : { pdfOption: defaults },
  )
  // The scope lets the controller's watcher and computed values be stopped after the test.
  const scope = effectScope()
  onTestFinished(() => scope.stop())
  const onDone = vi.fn()
  const ctrl = scope.run(() => useItemPdfCtrl({ kind, item }, onDone))
  // Submitting before the defaults are there would send no font size and no slots.
  await vi.waitUntil(() => ctrl?.isLoading === false)
  await ctrl?.submit()
  expect(requests.at(-1)).toMatchObject({ path, body })
  expect(onDone).toHaveBeenCalledOnce()
})
