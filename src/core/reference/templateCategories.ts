/*
 * Keeps one forest per kind of template category, together with the set of category IDs that are
 * read-only. The look-ups take the kind as a further argument and pick its forest before they
 * search. Only `getAll` and `get` can leave out the read-only categories; `getPath` and `find`
 * search the full forest.
 */
import { toList, toNumber, type WireList, type WireNumber } from '@/lib/wire'
import { defineReference, type ReferenceAnswer } from './reference'
import { pathIn, readForest, type Forest, type TreeNode, type WireForest } from './tree'

const kinds = ['handover', 'news', 'idea', 'article', 'task', 'walk', 'inspection', 'calendar'] as const

export type TemplateCategoryKind = (typeof kinds)[number]

export interface TemplateCategoriesAnswer
  extends ReferenceAnswer, Partial<Record<TemplateCategoryKind, WireForest>> {
  /** The categories that the member may not use. */
  readOnly?: WireList<WireNumber>
}

const reference = defineReference({
  endpoint: 'templateCategories/get',
  cacheKey: 'templateCategories',
  // A kind that the answer leaves out still gets an entry, an empty forest.
  read: (answer: TemplateCategoriesAnswer) => ({
    trees: new Map<TemplateCategoryKind, Forest>(
      kinds.map((kind) => [kind, readForest(answer[kind], () => ({}))]),
    ),
    readOnly: new Set(toList(answer.readOnly).map(toNumber)),
  }),
})

const forestOf = (kind: TemplateCategoryKind): Forest => reference.data.trees.get(kind) ?? new Map()

/** A read-only category takes its whole subtree with it. */
function usable(nodes: TreeNode[]): TreeNode[] {
  // Filtering comes first, so nothing below a read-only node is visited. The kept nodes are
  // copied, because the originals belong to the shared forest: with 7 read-only below 3, the
  // result has a copy of 3 without 7.
  return nodes
    .filter((node) => !reference.data.readOnly.has(node.ID))
    .map((node) => ({ ...node, children: usable(node.children) }))
}

/** The root of every zub's tree of that kind. */
function getAll(kind: TemplateCategoryKind, dropReadOnly = false): TreeNode[] {
  const roots = [...forestOf(kind).values()]
  return dropReadOnly ? usable(roots) : roots
}

export const templateCategories = Object.assign(reference, {
  getAll,
  // Gives undefined for a zub without a tree, and with `dropReadOnly` also when the root itself is
  // read-only.
  get: (zubID: WireNumber, kind: TemplateCategoryKind, dropReadOnly = false) =>
    getAll(kind, dropReadOnly).find((root) => root.zubID === toNumber(zubID)),
  getPath: (ID: WireNumber, kind: TemplateCategoryKind) => pathIn(forestOf(kind), ID),
  find: (ID: WireNumber, kind: TemplateCategoryKind) => pathIn(forestOf(kind), ID)?.at(-1) ?? null,
})
