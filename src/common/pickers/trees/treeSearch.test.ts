/*
 * Checks that a tree search keeps up with its tree, and what a field shows for a picked node. Both
 * use a small tree for zub 5: Root, Bathroom and one leaf.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { computed, shallowRef } from 'vue'
import { readForest, treeOperations, type Forest } from '@/core/reference/tree'
import TreeField from './TreeField.vue'
import { treeSearch } from './treeSearch'

const forestWith = (leaf: string) =>
  readForest(
    {
      5: {
        ID: 1,
        name: 'Root',
        level: 1,
        children: [{ ID: 2, name: 'Bathroom', level: 2, children: [{ ID: 3, name: leaf, level: 3 }] }],
      },
    },
    () => ({}),
  )

it('finds a node before those below it, and follows a tree that arrives or changes', () => {
  const forest = shallowRef<Forest>(new Map())
  const api = treeSearch.get(
    treeOperations(() => forest.value),
    5,
  )
  // A computed value, so the test fails if the search does not depend reactively on the forest.
  const found = computed(() => ['bath', 'tap', 'root'].map((text) => api.query(text).map(({ ref }) => ref)))
  expect(found.value).toEqual([[], [], []])

  forest.value = forestWith('Shower')
  // "bath" also finds node 3, because its path contains Bathroom. The root itself is never found.
  expect(found.value).toEqual([['2', '3'], [], []])
  forest.value = forestWith('Tap')
  expect(found.value).toEqual([['2', '3'], ['3'], []])
})

it.each([
  ['its name', 3, {}, 'Bathroom > Tap'],
  ['that it was removed', 9, {}, 'Removed'],
  ['nothing of that before its tree is there', 9, { isResolved: false }, 'Loading'],
])('says of a picked node %s', (_, modelValue, progress, shown) => {
  // Spread last, so that the case decides whether the tree counts as resolved.
  const tree = { ...treeOperations(() => forestWith('Tap')), ...progress }
  const field = mount(TreeField, { props: { modelValue, tree, label: 'Place', zubId: 5 } })
  expect(field.get('.chips').text()).toBe(shown)
})
