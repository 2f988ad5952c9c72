import { expect, it } from 'vitest'
import { dialogs } from '@/ui/dialogs/dialogs'
import { labelSearch } from '../lists/listSearches'
import type { Draft } from './draft'
import { openPickerSheet } from './openPickerSheet'
import PickerSheet from './PickerSheet.vue'

/** Ticks three labels, of which the last is vetoed, in a picker that holds the first and takes two. */
async function tickAndLeave(reason: string, autoselect: boolean) {
  const api = labelSearch.get([1, 2, 3, 4].map((ID) => ({ ID, name: `Label ${ID}` }))).max(2)
  api.selectResult({ ref: '1' })
  api.mayAdd = ({ ref }) => Promise.resolve(ref !== '4')

  let opened: Draft | undefined
  const choice = openPickerSheet(api, { autoselect }, (draft) =>
    dialogs.open(PickerSheet, { draft: (opened = draft) }),
  )
  for (const ref of ['2', '3', '4']) await opened?.add({ ref })
  dialogs.top?.leave(reason)
  return [await choice, api.list].map((list) => list?.map(({ ref }) => ref).join())
}

it.each([
  ['backPressed', true, '2,3', '2,3'],
  ['backPressed', false, '2,3', '1'],
  ['cancel', true, undefined, '1'],
])('left by %s with autoselect %s, answers %s and holds %s', async (reason, autoselect, answer, held) => {
  expect(await tickAndLeave(reason, autoselect)).toEqual([answer, held])
})
