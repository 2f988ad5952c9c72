/*
 * Checks the rules behind showing attachments: sorting and renaming in the list, rows of tiles,
 * the slider's ratio and dots, and the gestures of the viewer. Most cases call plain functions
 * with small made-up records; renaming runs against a fake server, and the viewer gets a fixed
 * stage in place of measured elements.
 */
import { describe, expect, it, vi } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import type { AttachmentRecord } from './attachmentRecord'
import { attachmentsApi } from './attachmentsApi'
import { listedRecords, splitTitle } from './list/listRules'
import { adjustWindow } from './slider/dotWindow'
import { sliderRatio } from './slider/sliderRatio'
import { layOutTiles, tiledRecords } from './tiles/tileLayout'
import { useViewer } from './viewer/useViewer'

const record = (ID: number, fields: Partial<AttachmentRecord> = {}): AttachmentRecord => ({
  ID,
  title: '',
  role: 'image',
  ...fields,
})
const IDs = (records: AttachmentRecord[]) => records.map(({ ID }) => ID)
const still = { x: 0, y: 0 }

describe('the list', () => {
  // Records 4 and 5 must never be listed. Record 3 must, since a hidden value of "0" means not
  // hidden.
  const records = [
    record(3, { title: 'img10', hidden: '0' }),
    record(10, { title: 'Ímg2' }),
    record(1, { title: 'plan' }),
    record(4, { hidden: 1 }),
    record(5, { doNotShow: true }),
  ]

  // By title the order is Ímg2, img10, plan: numbers compare by value, and case and accent don't
  // separate the first two. Without a sort the IDs ascend.
  it.each([
    [undefined, [1, 3, 10]],
    ['ID_desc', [10, 3, 1]],
    ['natural', [10, 3, 1]],
    ['natural_desc', [1, 3, 10]],
  ])('sorts by %s', (sort, expected) => expect(IDs(listedRecords(records, sort))).toEqual(expected))

  it('renames without the extension, and a checklist answer’s file at its own address', async () => {
    expect(['report.final.pdf', 'README'].map(splitTitle)).toEqual([
      { rawTitle: 'report.final', fileType: '.pdf' },
      { rawTitle: 'README', fileType: '' },
    ])
    const seen = fakeServer(() => ({}))
    // The empty answer lacks a success, so the rename rejects, yet the request has been sent and
    // can be checked.
    await expect(attachmentsApi.rename(record(1), 'a', { questID: 2, item: { ID: 7 } })).rejects.toThrow()
    expect(seen).toMatchObject([
      { path: 'checklist/attachement/rename', body: { attachementID: 1, item: { ID: 7 } } },
    ])
  })
})

describe('tiles', () => {
  const sized = (width: number, height: number) => record(1, { meta: { width, height } })
  const shapes = (...records: AttachmentRecord[]) =>
    layOutTiles(records, 400, 300).map(({ tiles, share }) => [tiles.map(({ ratio }) => ratio), share])

  it('are the pictures and then the videos that are not hidden with 2', () => {
    const records = [
      record(1, { role: 'video' }),
      record(2, { hidden: '2' }),
      record(3, { hidden: true }),
      record(4, { role: 'attachement' }),
    ]
    // Only "2" hides a tile; record 3 is hidden for the list but still shown here. The picture
    // comes before the video although it stands later.
    expect(IDs(tiledRecords(records))).toEqual([3, 1])
  })

  it('fill their rows, and a large portrait alone is square', () => {
    expect(shapes(sized(600, 1200))).toEqual([[[1], 1]])
    // The two portraits of 0.75 share a full row. The last one, of ratio 0.5, is 300 × 0.5 = 150
    // wide, which is 0.375 of 400.
    expect(shapes(sized(600, 800), sized(600, 800), sized(800, 400), sized(400, 800))).toEqual([
      [[0.75, 0.75], 1],
      [[2], 1],
      [[0.5], 0.375],
    ])
  })
})

describe('the slider', () => {
  // The narrowest picture decides, as 600 / 640 does beside 800 / 600. The result stays between 4
  // / 5 and 1.91, and unknown sizes give 1.
  it.each([
    [[[800, 600]], 4 / 3],
    [
      [
        [800, 600],
        [600, 640],
      ],
      600 / 640,
    ],
    [[[400, 1200]], 4 / 5],
    [[[3000, 300]], 1.91],
    [[[0, 0]], 1],
  ])('makes room for %j', (sizes, ratio) => {
    expect(sliderRatio(sizes.map(([width, height]) => ({ meta: { width, height } })))).toBe(ratio)
  })

  it('moves the window of dots one step at a time', () => {
    // Each call gets the window end that the last one returned. A jump straight to 6 moves the end
    // from 5 to 6 only.
    expect([1, 2, 3, 4, 5, 6].reduce((end, index) => adjustWindow(index, 10, end), 5)).toBe(8)
    expect(adjustWindow(6, 10, 5)).toBe(6)
  })
})

describe('the viewer', () => {
  function open() {
    const close = vi.fn()
    const stage = { container: { width: 300, height: 700 }, base: { width: 300, height: 200 }, origin: still }
    return { close, ...useViewer({ count: 3, first: 2, measure: () => stage, close }) }
  }

  it('springs back from a short swipe, and wraps around on a long one', () => {
    const { gestures, position, indexAt } = open()
    // The stage is 300 wide: a swipe of 100 stays on picture 2, and one of 101 passes the last
    // picture and lands on 0.
    gestures.panEnd({ x: -100, y: 0 }, still)
    expect(indexAt(position.value)).toBe(2)
    gestures.panEnd({ x: -101, y: 0 }, still)
    expect(indexAt(position.value)).toBe(0)
  })

  it('keeps the tapped edge in place, and then pans without opening a gap', () => {
    const { gestures, zoom, position } = open()
    gestures.doubleTap({ x: 290, y: 350 })
    // At factor 3 the picture is 900 wide, so it can shift by (900 - 300) / 2 = 300 each way. Its
    // height of 600 still fits into 700, so y stays 0.
    expect(zoom.value).toEqual({ factor: 3, x: -300, y: 0 })
    gestures.pan({ x: 200, y: 80 })
    expect(zoom.value).toEqual({ factor: 3, x: -100, y: 0 })
    gestures.panEnd({ x: 200, y: 80 }, { x: 5, y: 0 })
    expect([zoom.value.x, position.value]).toEqual([300, 2])
  })

  it('closes on a pinch inwards, unless the picture was zoomed', () => {
    const { gestures, zoom, close } = open()
    // The second pinch starts at factor 2 and only returns to 1. The third starts at 1 and closes.
    const factors = [2, 0.4, 0.6].map((scale) => {
      gestures.pinchStart({ x: 150, y: 350 })
      gestures.pinch(scale)
      gestures.pinchEnd(scale)
      return [zoom.value.factor, close.mock.calls.length]
    })
    expect(factors).toEqual([
      [2, 0],
      [1, 0],
      [1, 1],
    ])
  })
})
