import { roomLocations } from '@/core/reference/roomLocations'
import type { TreeNode } from '@/core/reference/tree'
import { guestRequestTypes, repairType } from '@/core/reference/typeTrees'
import type { TmToolTree } from '@/core/zubs/tmTools'
import type { WireNumber } from '@/lib/wire'
import { tmToolType } from '@/tasks/types/tmToolType'
import { familyOf, type ItemFamily } from '../contract/itemFamily'
import type { StatisticInputs } from '../contract/statisticInputs'

interface CountTree {
  load(): Promise<unknown>
  get(zubID: WireNumber): TreeNode | null | undefined
  getPath(ID: WireNumber): TreeNode[] | null
}

/** What is counted, and by which tree. */
export interface CountSource {
  family: ItemFamily
  /** The middle of the two endpoints' names. */
  counted: 'location' | 'type' | 'tree'
  tree: CountTree
  /** For a tree of a tool that is not its main one. */
  toolTree?: TmToolTree
  /** The filter by which the family's list takes a node. */
  filterKey: string
}

/** Undefined for a tool or a tree that there is none of. */
export function countSourceOf(inputs: StatisticInputs): CountSource | undefined {
  const family = familyOf(inputs)
  const { type = 'location' } = inputs
  if (!family) return undefined
  if (type === 'location') {
    return { family, counted: 'location', tree: roomLocations, filterKey: 'locationID' }
  }

  const { tool } = family
  if (!tool) {
    const tree = family.type === 'GUEST' ? guestRequestTypes : repairType
    return type === 'type' ? { family, counted: 'type', tree, filterKey: 'categoryID' } : undefined
  }
  // The main tree need not be among the tool's `trees`.
  const isMain = type === 'type'
  const key = isMain ? tool.categoryTreeKey : type
  const toolTree = isMain ? undefined : tool.trees?.find((tree) => tree.key === key)
  if (!key || (!isMain && !toolTree)) return undefined
  return {
    family,
    counted: 'tree',
    tree: tmToolType.forKey(key),
    toolTree,
    filterKey: `${key}ID`,
  }
}

const MANUAL_ENDPOINTS = { location: 'manualLocations', type: 'manualTypes', tree: 'manualTrees' }

export const countEndpoint = ({ counted }: CountSource) => `tmStatistic/${counted}CountExport`
export const manualEndpoint = ({ counted }: CountSource) => `tmStatistic/${MANUAL_ENDPOINTS[counted]}Export`
