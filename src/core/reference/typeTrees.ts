/*
 * Builds the services for trees whose nodes carry defaults for new items. Answers with `types`
 * share one definition, while the task categories have their own, since their answer also names a
 * default category per zub. In both cases `readForest` turns the wire nodes into a forest with
 * `readTypeFields`, and the tree look-ups then work on the current data.
 */
import { toNumber, type WireNumber } from '@/lib/wire'
import { defineReference, type ReferenceAnswer } from './reference'
import { readForest, treeOperations, type WireForest } from './tree'
import { readTypeFields, type WireTypeFields } from './typeNode'

export interface TypesAnswer extends ReferenceAnswer {
  types?: WireForest<WireTypeFields>
}

export interface TaskCategoriesAnswer extends ReferenceAnswer {
  categories?: WireForest<WireTypeFields>
  defaultCategories?: Record<string, WireNumber>
}

/** A service over one type tree per zub. */
export function defineTypeTree(endpoint: string, cacheKey: string) {
  const reference = defineReference({
    endpoint,
    cacheKey,
    read: (answer: TypesAnswer) => ({ types: readForest(answer.types, readTypeFields) }),
  })
  // Each call makes a reference of its own, so the two services below share no data.
  return Object.assign(
    reference,
    treeOperations(() => reference.data.types),
  )
}

export const repairType = defineTypeTree('repairTypes/get', 'repairTypes')
export const guestRequestTypes = defineTypeTree('guestRequestTypes/get', 'guestTypes')

const categories = defineReference({
  endpoint: 'tasks2/categories',
  cacheKey: 'taskCategories',
  // The defaults are read first, because every node is compared with them while the forest is
  // built.
  read(answer: TaskCategoriesAnswer) {
    // Object keys are text, so the zub IDs become numbers here to match the look-up in
    // `getDefaultCategory`.
    const defaultCategories = new Map(
      Object.entries(answer.defaultCategories ?? {}).map(([zubID, ID]) => [toNumber(zubID), toNumber(ID)]),
    )
    // Nodes are matched by ID alone, at whatever depth they lie.
    const defaultIDs = new Set(defaultCategories.values())
    return {
      defaultCategories,
      categories: readForest(answer.categories, (node) => ({
        ...readTypeFields(node),
        isDefault: defaultIDs.has(toNumber(node.ID)),
      })),
    }
  },
})

export const taskCategories = Object.assign(
  categories,
  treeOperations(() => categories.data.categories),
  { getDefaultCategory: (zubID: WireNumber) => categories.data.defaultCategories.get(toNumber(zubID)) },
)
