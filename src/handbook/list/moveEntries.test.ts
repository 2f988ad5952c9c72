/*
 * Checks two rules of moving a selection: an entry's key keeps its kind, and backing out of the
 * picker sends no move request.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { fakeServer } from '@/core/http/fakeServer'
import { useSelection } from '@/shell/list/selection/useSelection'
import { dialogs } from '@/ui/dialogs/dialogs'
import { toItemsList, useMoveEntries } from './useMoveEntries'

test('an article and a category of the same ID are two entries of a selection', () => {
  expect(toItemsList(['7article', '7category'])).toEqual({
    '7article': 'article',
    '7category': 'category',
    length: 2,
  })
})

test('a member who picks no category moves nothing, and keeps the selection', async () => {
  const seen = fakeServer(() => ({ success: true }))
  // No component is mounted here, so a scope owns the composables' effects until the test ends.
  const scope = effectScope()
  onTestFinished(() => scope.stop())
  const selection = scope.run(() => useSelection<string>(() => ['7article']))
  selection?.selectAll()
  const place = { zubID: () => 5, categoryID: () => null, show: vi.fn() }
  const moving = selection && scope.run(() => useMoveEntries(selection, place).actions[0]?.run())
  // The run stays pending until the picker is answered; awaiting it before closing the dialog
  // would hang the test.
  await vi.waitUntil(() => dialogs.top)
  dialogs.top?.leave('backPressed')
  await moving
  expect(seen.filter(({ path }) => path === 'article/moveSelection')).toEqual([])
  expect(selection?.selectedItems).toEqual(['7article'])
})
