import { isRecord, readEach, toNumber, type WireList, type WireNumber } from '@/lib/wire'

/** A node of a category, type or location tree, with the further fields of its kind of tree. */
export type TreeNode<Fields = unknown> = Fields & {
  ID: number
  zubID: number
  treeID: number
  name: string
  /** 1 for the root of a zub's tree. */
  level: number
  /** Nested-set bounds: a node lies inside another when its `l` to `r` lies inside the other's. */
  l: number
  r: number
  children: TreeNode<Fields>[]
}

export type WireTreeNode<Fields = unknown> = Fields & {
  ID: WireNumber
  zubID?: WireNumber
  treeID?: WireNumber
  name: string
  level: WireNumber
  l?: WireNumber
  r?: WireNumber
  children?: WireList<WireTreeNode<Fields>>
}

/** The root of each zub's tree, by zub ID in ascending order. */
export type Forest<Fields = unknown> = ReadonlyMap<number, TreeNode<Fields>>
export type WireForest<Fields = unknown> = Record<string, WireTreeNode<Fields> | null>

/** What a search input shows for a chosen node. */
export interface TreeInputValue {
  ID: number
  type: 'category'
  /** The names from below the root down to the node, joined by " > ". */
  name: string
  shortName: string
}

export function readForest<Wire, Fields>(
  roots: WireForest<Wire> | null | undefined,
  readFields: (node: WireTreeNode<Wire>) => Fields,
): Forest<Fields> {
  const readNode = (node: WireTreeNode<Wire>, zubID: number): TreeNode<Fields> => ({
    ...readFields(node),
    ID: toNumber(node.ID),
    zubID,
    treeID: toNumber(node.treeID) || zubID,
    name: node.name,
    level: toNumber(node.level),
    l: toNumber(node.l),
    r: toNumber(node.r),
    children: readEach(node.children, (child) => readNode(child, zubID)),
  })
  return new Map(
    Object.entries(roots ?? {})
      .flatMap(([zubID, root]) => (isRecord(root) ? [readNode(root, toNumber(zubID))] : []))
      .sort((a, b) => a.zubID - b.zubID)
      .map((root) => [root.zubID, root]),
  )
}

/** The nodes and all below them, depth first. */
export function flattenTree<Fields>(nodes: Iterable<TreeNode<Fields>>): TreeNode<Fields>[] {
  return [...nodes].flatMap((node) => [node, ...flattenTree<Fields>(node.children)])
}

/** Where each node lies, as the child index at every level. Built once per answer: each list row asks for a path. */
const indexes = new WeakMap<Forest, Map<number, { zubID: number; steps: number[] }>>()

function indexOf(forest: Forest) {
  const known = indexes.get(forest)
  if (known) return known
  const index = new Map<number, { zubID: number; steps: number[] }>()
  const visit = (node: TreeNode, zubID: number, steps: number[]) => {
    if (!index.has(node.ID)) index.set(node.ID, { zubID, steps })
    node.children.forEach((child, step) => visit(child, zubID, [...steps, step]))
  }
  forest.forEach((root, zubID) => visit(root, zubID, []))
  indexes.set(forest, index)
  return index
}

/** The nodes from the zub's root down to the node with that ID. */
export function pathIn<Fields>(forest: Forest<Fields>, ID: WireNumber): TreeNode<Fields>[] | null {
  const place = indexOf(forest).get(toNumber(ID))
  if (!place) return null
  const path: TreeNode<Fields>[] = []
  for (let node = forest.get(place.zubID); node; node = node.children[place.steps[path.length - 1] ?? -1]) {
    path.push(node)
  }
  return path
}

/** The look-ups that every tree service offers, over whatever `forest` currently gives. */
export function treeOperations<Fields>(forest: () => Forest<Fields>) {
  return {
    get: (zubID: WireNumber): TreeNode<Fields> | undefined => forest().get(toNumber(zubID)),
    find: (ID: WireNumber): TreeNode<Fields> | null => pathIn(forest(), ID)?.at(-1) ?? null,
    getPath: (ID: WireNumber): TreeNode<Fields>[] | null => pathIn(forest(), ID),
    getSearchInputValue(ID: WireNumber): TreeInputValue | null {
      const named = pathIn(forest(), ID)?.filter((node) => node.level !== 1) ?? []
      const last = named.at(-1)
      if (!last) return null
      const name = named.map((node) => node.name).join(' > ')
      return { name, ID: last.ID, type: 'category', shortName: last.name }
    },
  }
}

export type TreeOperations<Fields = unknown> = ReturnType<typeof treeOperations<Fields>>
