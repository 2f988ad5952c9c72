/*
 * Checks what a picker sheet leaves in its picker, depending on how it ends. The first two tables
 * open `PickerSheet` through `dialogs`, change the draft, end the dialog and compare the answer
 * with what the picker holds. The tests at the end need no dialog: they call `usePickerSheet` on a
 * draft of free tags from `openWith`.
 */
import { expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { dialogs } from '@/ui/dialogs/dialogs'
import { TagItemSearch } from '../autocomplete/TagItemSearch'
import { useCandidates } from '../autocomplete/useCandidates'
import { labelSearch } from '../lists/listSearches'
import { createDraft, type Draft } from './draft'
import { openPickerSheet } from './openPickerSheet'
import PickerSheet from './PickerSheet.vue'
import { usePickerSheet } from './usePickerSheet'

/** Ticks three labels, of which the last is vetoed, in a picker that holds the first and takes two. */
async function tickAndLeave(reason: string, autoselect: boolean) {
  const api = labelSearch.get([1, 2, 3, 4].map((ID) => ({ ID, name: `Label ${ID}` }))).max(2)
  api.selectResult({ ref: '1' })
  // Stands in for a picker's own veto, which `add` asks before it ticks an entry.
  api.mayAdd = ({ ref }) => Promise.resolve(ref !== '4')

  let opened: Draft | undefined
  // `openPickerSheet` runs up to its first `await` at once, so `opened` is set by the time this
  // call returns.
  const choice = openPickerSheet(api, { autoselect }, (draft) =>
    dialogs.open(PickerSheet, { draft: (opened = draft) }),
  )
  // One after the other, as each `add` builds on the list the last one left: 1 and 2, then 3
  // pushes out 1, then 4 is refused, which leaves 2 and 3.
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

// "Label" finds Label 1, so after a dismissal it counts as a mere search and is dropped. "Linen"
// finds nothing and is kept. Without a reason the sheet was closed regularly, and then even
// "Label" stays as text.
it.each([
  ['tags', undefined, 'Linen', 'Linen', ''],
  ['tags', 'backPressed', 'Linen', 'Linen', ''],
  ['tags', 'x clicked', 'Label', '', ''],
  ['text', 'backPressed', 'Linen', '', 'Linen'],
  ['text', 'backPressed', 'Label', '', ''],
  ['text', undefined, 'Label', '', 'Label'],
  [undefined, 'backPressed', 'Linen', '', ''],
] as const)(
  'where free %s may be typed and the sheet ends by %s, "%s" gives the entry "%s" and the text "%s"',
  async (freetext, reason, typed, entry, text) => {
    const api = labelSearch.get([{ ID: 1, name: 'Label 1' }])
    const choice = openPickerSheet(api, { freetext }, (draft) => {
      draft.type(typed)
      return dialogs.open(PickerSheet, { draft })
    })
    if (reason) dialogs.top?.leave(reason)
    else dialogs.top?.close(undefined)
    expect((await choice)?.map(({ ref }) => ref).join()).toBe(entry)
    expect(api.freeTextQuery).toBe(text)
  },
)

/** A sheet for free tags, of which so many may be chosen. */
async function openWith(most: number, ...chosen: string[]) {
  // Outside a component the composable needs a scope to run in. `run` answers undefined if that
  // scope is no longer active, hence the check.
  const candidates = effectScope().run(() => useCandidates(() => ({})))
  if (!candidates) throw new Error('The scope has ended')
  const tags = new TagItemSearch(candidates, {})
  tags.max(most)
  const draft = createDraft(tags, {})
  for (const text of chosen) await draft.add({ ref: `tag:${text}` })
  return { draft, sheet: usePickerSheet(draft, (results) => results, vi.fn()) }
}

it('what was looked for to untick an entry is no entry itself', async () => {
  const { draft, sheet } = await openWith(12, 'Towels', 'Linen')
  draft.type('Towels')
  // The entry is ticked, so this unticks it. The text has to go as well, or it would be added
  // again as a tag when the sheet ends.
  await sheet.pick({ ref: 'tag:Towels' })
  expect([draft.text, draft.list]).toEqual(['', [{ ref: 'tag:Linen' }]])
})

// In a field for one, the last entry is removed only because it was typed. A picked one would
// stay.
it.each([12, 1])('Backspace gives a typed entry back, in a field for %s', async (most) => {
  const { draft, sheet } = await openWith(most, 'Linen')
  sheet.onKeydown(new KeyboardEvent('keydown', { key: 'Backspace' }))
  expect([draft.text, draft.list]).toEqual(['Linen', []])
})
