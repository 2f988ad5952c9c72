/*
 * Serves a list of 700 generated entries, filtered, sorted and paged as the request asks. The
 * entries are made once, when the module loads, from their index alone, so equal requests get
 * equal answers. Each request works on a filtered copy.
 */
import type { SampleEntry } from '@/shell/list/gallery/sampleEntry'
import type { Api } from '../api'
import { ZUB } from '../hotel/ids'
import { pageOf } from '../paging'
import { ROOM_NUMBERS, roomID } from '../reference/locations'
import { referenceOf } from '../reference/seed'
import { isWithin } from '../reference/tree'

const titles = [
  'Dripping tap',
  'Reading light flickers',
  'Door lock sticks',
  'No hot water',
  'Curtain rail loose',
  'Safe will not open',
  'Noisy fan',
]
const states = ['inProgress', 'inProcess', 'pending', 'inProgress', 'done'] as const
const rooms = ROOM_NUMBERS[ZUB.city].flat()

/**
 * The two remainders spread a few urgent entries through the list: IDs 2, 232, 462 and 692 are
 * max, IDs 3, 173, 343, 513 and 683 are high.
 */
const entries = Array.from({ length: 700 }, (_, index): SampleEntry => ({
  ID: index + 1,
  title: titles[index % titles.length] ?? '',
  locationID: roomID(ZUB.city, rooms[(index * 11) % rooms.length] ?? 0),
  state: states[index % states.length] ?? 'done',
  priority: index % 230 === 1 ? 'max' : index % 170 === 2 ? 'high' : 'normal',
}))

const rank = (entry: SampleEntry) => ['max', 'high', 'normal'].indexOf(entry.priority)

/** A long list for the gallery's list page. The real server has no such endpoint. */
export function galleryRoutes(api: Api): void {
  api.post('gallery/list', ({ body }) => {
    const { locations } = referenceOf(api.demo)
    // A requested state must match exactly; without one, done entries appear only with showDone.
    // The filter makes a new array, so sorting and reversing below leave entries untouched.
    const matching = entries.filter(
      ({ title, state, locationID }) =>
        title.toLowerCase().includes(body.text('name', '').toLowerCase()) &&
        (body.has('state') ? state === body.text('state') : state !== 'done' || body.flag('showDone')) &&
        (!body.has('locationID') || isWithin(locations, locationID, body.number('locationID'))),
    )
    if (body.text('sort') === 'priority') matching.sort((a, b) => rank(a) - rank(b))
    if (body.text('sort') === 'createTimeDesc') matching.reverse()
    return { success: true, ...pageOf(matching, body) }
  })
}
