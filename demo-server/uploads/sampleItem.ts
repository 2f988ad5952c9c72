import type { Api } from '../api'
import { addFile, addPicture } from '../files/store'
import { defineState } from '../state'
import { createPool, embedAttachments } from './pools'

export const sampleOf = defineState((demo) => ({
  poolID: createPool(demo, [
    addPicture(demo, 'Room 10'),
    addPicture(demo, 'Room 2'),
    addFile(demo, { title: 'Minibar.stock.csv', mimeType: 'text/csv', content: 'Water;2\nJuice;1\n' }),
    addPicture(demo, 'Bathroom', 'bathroom'),
    addPicture(demo, 'Terrace', 'outdoors'),
  ]),
}))

/** The item whose pictures the gallery's slider shows. The real server has no such address. */
export function sampleItemRoutes(api: Api): void {
  api.get('gallery/attachments', () => embedAttachments(api.demo, sampleOf(api.demo).poolID))
}
