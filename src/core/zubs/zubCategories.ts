import { toNumber } from '@/lib/wire'
import type { CategoryNode } from './records'
import { zubsCore } from './zubsCore'

function findCategory(nodes: CategoryNode[] | undefined, ID: number): CategoryNode | undefined {
  for (const node of nodes ?? []) {
    const found = toNumber(node.ID) === ID ? node : findCategory(node.children, ID)
    if (found) return found
  }
  return undefined
}

/** The category trees that screens attach to the zubs. */
export const zubCategories = {
  setIdeaCategories(zubID: number, tree: CategoryNode[]): void {
    const zub = zubsCore.get()[zubID]
    if (zub) zub.ideaCategories = tree
  },

  getIdeaCategories: (zubID: number) => zubsCore.get()[zubID]?.ideaCategories,

  getIdeaCategory: (zubID: number, categoryID: number) =>
    findCategory(zubsCore.get()[zubID]?.ideaCategories, categoryID),

  /** The top-level categories of all zubs; nothing when those of a zub have yet to be loaded. */
  getAllIdeaCategories(): CategoryNode[] | undefined {
    const trees = zubsCore.getArray().map((zub) => zub.ideaCategories)
    return trees.every((tree) => tree !== undefined) ? trees.flat() : undefined
  },
}
