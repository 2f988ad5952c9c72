/** Where a node stands in its tree. Bounds are only comparable within one tree. */
export interface NestedSetBounds {
  treeID: number
  l: number
  r: number
}

/** A node of a category, location or type tree. */
export interface NestedSetNode extends NestedSetBounds {
  ID: number
  name: string
  level: number
  children: NestedSetNode[]
}

export function isNestedSetDescendant(
  node: NestedSetBounds | null | undefined,
  ancestor: NestedSetBounds | null | undefined,
  includeSelf = false,
): boolean {
  if (!node || node.treeID !== ancestor?.treeID) return false
  const isSelf = node.l === ancestor.l && node.r === ancestor.r
  return isSelf ? includeSelf : node.l > ancestor.l && node.r < ancestor.r
}

/** The last `depth` names of a path from the root: "Floor 2 > Room 204". */
export function pathString(
  path: readonly ({ name: string } | null | undefined)[] | null | undefined,
  depth = 2,
  separator = ' > ',
): string {
  return (path ?? [])
    .slice(-Math.max(depth, 1))
    .flatMap((node) => (node ? [node.name] : []))
    .join(separator)
}
