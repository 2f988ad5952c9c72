import type { WireForest, WireTreeNode } from '@/core/reference/tree'

/** A stored node. Level and nested-set bounds are worked out when it is sent, so an editor only moves children. */
export interface DemoNode<Fields = object> {
  ID: number
  name: string
  fields?: Fields
  children: DemoNode<Fields>[]
}

/** The root of each zub's tree, by zub ID. */
export type DemoForest<Fields = object> = Map<number, DemoNode<Fields>>

export function node<Fields = never>(
  ID: number,
  name: string,
  children: DemoNode<Fields>[] = [],
  fields?: Fields,
): DemoNode<Fields> {
  return { ID, name, fields, children }
}

/** Leaves with the IDs that follow `parentID`. */
export function branch<Fields = never>(parentID: number, name: string, leaves: string[], fields?: Fields) {
  const children = leaves.map((leaf, index) => node<Fields>(parentID + index + 1, leaf))
  return node(parentID, name, children, fields)
}

export function flatten<Fields>(root: DemoNode<Fields>): DemoNode<Fields>[] {
  return [root, ...root.children.flatMap(flatten)]
}

/** The nodes from a zub's root down to the one with that ID; empty when there is none. */
export function pathTo<Fields>(forest: DemoForest<Fields>, ID: number): DemoNode<Fields>[] {
  const descend = (from: DemoNode<Fields>): DemoNode<Fields>[] => {
    if (from.ID === ID) return [from]
    const below = from.children.flatMap(descend)
    return below.length ? [from, ...below] : []
  }
  return [...forest.values()].flatMap(descend)
}

/** Whether a node is the other one or lies below it, as list filters ask. */
export function isWithin(forest: DemoForest, ID: number, ancestorID: number): boolean {
  return pathTo(forest, ID).some((step) => step.ID === ancestorID)
}

/** The trees of these zubs as the API sends them. */
export function toWire(forest: DemoForest, zubIDs: number[]): WireForest {
  const trees = [...forest].filter(([zubID]) => zubIDs.includes(zubID))
  return Object.fromEntries(
    trees.map(([zubID, root]) => {
      let bound = 0
      const convert = ({ ID, name, fields, children }: typeof root, level: number, parent: number | null) => {
        const l = ++bound
        const below: WireTreeNode[] = children.map((child) => convert(child, level + 1, ID))
        return { ...fields, ID, zubID, treeID: root.ID, parent, name, level, l, r: ++bound, children: below }
      }
      return [zubID, convert(root, 1, null)]
    }),
  )
}
