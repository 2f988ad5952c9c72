/*
 * Checks that a selection follows its list, with the composable run in an effect scope as it would
 * be in a component.
 */
import { effectScope, ref } from 'vue'
import { expect, onTestFinished, test } from 'vitest'
import { useSelection } from './useSelection'

function openSelection(listed: () => readonly number[]) {
  const scope = effectScope()
  onTestFinished(() => scope.stop())
  const selection = scope.run(() => useSelection(listed))
  if (!selection) throw new Error('The scope has ended')
  return selection
}

test('an entry that the list has lost meanwhile is no longer selected', () => {
  const listed = ref([1, 2, 3])
  const selection = openSelection(() => listed.value)
  selection.start()
  for (const ID of [3, 1]) selection.toggleSelection(ID)
  // 3 and 1 stay chosen, but the filter against the new list leaves 3.
  listed.value = [2, 3]
  expect(selection.selectedItems).toEqual([3])
})
