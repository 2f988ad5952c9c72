import type { TypeNodeRecord } from '@/core/reference/typeNode'
import { defineTypeTree } from '@/core/reference/typeTrees'
import { path } from '@/lib/path'
import type { WireNumber } from '@/lib/wire'

function defineToolTree(key: string) {
  const tree = defineTypeTree(path`tmToolTypes/get?key=${key}`, `tmToolType_${key}`)
  return Object.assign(tree, { key, getDefaultCategory: tree.get })
}

/** The trees of one key, one per zub. It has the shape of the built-in trees, so screens treat both alike. */
export type ToolTree = ReturnType<typeof defineToolTree>

const trees = new Map<string, ToolTree>()

function forKey(key: string): ToolTree {
  const tree = trees.get(key) ?? defineToolTree(key)
  trees.set(key, tree)
  return tree
}

/** The type trees of the task tools by tree key. The look-ups are reactive and start the key's load. */
export const tmToolType = {
  /** At once, whether loaded or not: for pickers and templates, which follow the load by themselves. */
  forKey,

  /** The root of that zub's tree. */
  get: (key: string, zubID: WireNumber): TypeNodeRecord | null => forKey(key).get(zubID) ?? null,
  find: (key: string, ID: WireNumber) => forKey(key).find(ID),
  getPath: (key: string, ID: WireNumber) => forKey(key).getPath(ID),
  getSearchInputValue: (key: string, ID: WireNumber) => forKey(key).getSearchInputValue(ID),
}
