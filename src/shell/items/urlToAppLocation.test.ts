/*
 * Checks which links become a phone route and which give false, one link to a row.
 */
import { expect, it } from 'vitest'
import { urlToAppLocation } from './urlToAppLocation'

// `zubID=8` must not be read as `ID=8`, so that news address stays as it is. The last row lacks
// `#!`, so its address still begins with `https:` and fits no rule for a list.
it.each([
  ['https://hotel.test/handover/show/31', '/handover/detail/31'],
  ['https://hotel.test/handbook/show/article-4', '/handbooks/detail/4'],
  ['https://hotel.test/handbook/show/category-9', '/handbooks?categoryID=9'],
  ['https://hotel.test/#!/news?ID=8#currentItem', '/news/detail/8'],
  ['https://hotel.test/#!/handovers?filter=my&ID=8', '/handover/detail/8'],
  ['https://hotel.test/#!/news?zubID=8', '/news?zubID=8'],
  ['https://hotel.test/#!/tasks?taskID=5&dayID=2', '/tasks/detail/5/2'],
  ['https://hotel.test/#!/repair', '/repair'],
  ['https://hotel.test/#!/tmTool/lost-found?taskID=5', '/tmTool/lost-found/detail/5/0'],
  ['https://hotel.test/#!/ppm?workid=3', '/ppm/detail/3'],
  ['https://hotel.test/#!/housekeeping/detail/3', '/housekeeping/detail/3'],
  ['https://hotel.test/#!/housekeeping', false],
  ['https://hotel.test/#!/profile', false],
  ['https://hotel.test/news?ID=8', false],
])('%s leads to %s', (link, route) => {
  expect(urlToAppLocation(link)).toBe(route)
})
