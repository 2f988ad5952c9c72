/*
 * Searches a small index built with `searchIndexDefaultConfig` in several scripts and compares the
 * ids in ranked order.
 */
import MiniSearch from 'minisearch'
import { expect, it } from 'vitest'
import { searchIndexDefaultConfig } from './searchIndex'

// "an" must find neither "Jan" nor "and", and "มาล" not the longer "มาลี".
it.each([
  ['pool', [2, 1]],
  ['an', [3]],
  ['MÜLLER', [1]],
  ['经理', [4]],
  ['204', [4]],
  ['ibrahim', [5]],
  ['IŞIK', [5]],
  ['ışık', [5]],
  ['Κώστας', [6]],
  ['nguyen', [3]],
  ['２０４', [4]],
  ['มาลี', [7]],
  ['มาล', []],
])('finds "%s", titles first', (query, ids) => {
  const index = new MiniSearch(searchIndexDefaultConfig())
  index.addAll([
    { id: 1, title: 'Jan Meier-Müller', body: 'Pool' },
    { id: 2, title: 'Pool and spa area' },
    { id: 3, title: 'An Nguyễn' },
    { id: 4, title: '前台经理204' },
    { id: 5, title: 'İbrahim Işık' },
    { id: 6, title: 'ΚΩΣΤΑΣ' },
    { id: 7, title: 'มาลี' },
  ])
  // Arrays must match in length here, so a surplus hit fails too.
  expect(index.search(query)).toMatchObject(ids.map((id) => ({ id })))
})
