/*
 * Loads the asset types as reference data and offers them as a tree. Each node is reduced to the
 * fields of AssetTypeFields on reading, and the tree operations are merged into the reference
 * object, so callers load and search through one export.
 */
import { defineReference, type ReferenceAnswer } from '@/core/reference/reference'
import { readForest, treeOperations, type TreeNode, type WireForest } from '@/core/reference/tree'
import { toFlag, toNumber, type WireFlag, type WireNumber } from '@/lib/wire'

interface WireAssetTypeFields {
  dataTypeID?: WireNumber | null
  dataTypeName?: string | null
  inheritCustomFields?: WireFlag
}

interface AssetTypeFields {
  /** Null where the data type of an ancestor applies. */
  dataTypeID: number | null
  dataTypeName: string
  inheritCustomFields: boolean
}

export type AssetTypeRecord = TreeNode<AssetTypeFields>

export interface AssetTypesAnswer extends ReferenceAnswer {
  assetTypes?: WireForest<WireAssetTypeFields>
}

/**
 * An ID of 0 becomes null as well, so a test for null is enough to know that a type has no data
 * type of its own.
 */
const readFields = (node: WireAssetTypeFields): AssetTypeFields => ({
  dataTypeID: toNumber(node.dataTypeID) || null,
  dataTypeName: node.dataTypeName ?? '',
  inheritCustomFields: toFlag(node.inheritCustomFields),
})

const reference = defineReference({
  endpoint: 'assetManagement/getTypes',
  cacheKey: 'assetTypes',
  read: (answer: AssetTypesAnswer) => ({ assetTypes: readForest(answer.assetTypes, readFields) }),
})

/** Each zub's tree of asset types. */
export const assetTypes = Object.assign(
  reference,
  treeOperations(() => reference.data.assetTypes),
)
