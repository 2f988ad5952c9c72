/*
 * Loads the handbook's category trees and adds lookups for permissions and default templates. Each
 * node of an answer passes through `readFields` once, so the lookups compare plain numbers and
 * need not care whether the server sent a text. The general tree operations and the two template
 * lookups share the data held by `reference`, and using them starts its load.
 */
import { toNumber, type WireNumber } from '@/lib/wire'
import { defineReference, type ReferenceAnswer } from './reference'
import { flattenTree, readForest, treeOperations, type TreeNode, type WireForest } from './tree'
import type { StoredRecipients } from './typeNode'

/** A permission left empty is inherited from the nearest category above that has one. */
interface Permissions {
  /** Set for every category except a zub's root. */
  parent?: WireNumber | null
  readPermission?: StoredRecipients | null
  editPermission?: StoredRecipients | null
  /** 0 switches an inherited approval off. */
  approvalPermission?: StoredRecipients | 0 | null
}

export interface WireHandbookFields extends Omit<Permissions, 'approvalPermission'> {
  approvalPermission?: StoredRecipients | WireNumber | null
  approveCount?: WireNumber | null
  defaultTemplateID?: WireNumber | null
}

interface HandbookFields extends Permissions {
  approveCount: number
  defaultTemplateID: number | null
}

export type HandbookCategoryRecord = TreeNode<HandbookFields>

export interface HandbookCategoriesAnswer extends ReferenceAnswer {
  categories?: WireForest<WireHandbookFields>
}

/**
 * Approvers that arrive as a bare text or number, such as '0', become the number 0, while null or
 * a missing value stays and so still means inherited. A template ID of 0 becomes null, which lets
 * the search for an ancestor's template pass over that node.
 */
function readFields(node: WireHandbookFields): HandbookFields {
  const { approvalPermission: approvers } = node
  return {
    ...node,
    approvalPermission: typeof approvers === 'string' || typeof approvers === 'number' ? 0 : approvers,
    approveCount: toNumber(node.approveCount),
    defaultTemplateID: toNumber(node.defaultTemplateID) || null,
  }
}

const reference = defineReference({
  endpoint: 'handbook/categories',
  cacheKey: 'handbookCats',
  read: (answer: HandbookCategoriesAnswer) => ({ categories: readForest(answer.categories, readFields) }),
})

/**
 * Takes a function, not the trees themselves, so that each lookup sees the latest answer and the
 * load does not start on import.
 */
const tree = treeOperations(() => reference.data.categories)

/**
 * `reference` has to be the target here. Copied from as a source, its getters would be read once
 * and frozen; as the target it keeps them live.
 */
export const handbookCategories = Object.assign(reference, tree, {
  // Finds categories that name the template themselves, not those that inherit it.
  findByDefaultTemplate: (templateID: WireNumber): HandbookCategoryRecord[] =>
    flattenTree<HandbookFields>(reference.data.categories.values()).filter(
      (node) => node.defaultTemplateID === toNumber(templateID),
    ),

  /** The category's own default template, else that of its nearest ancestor. */
  findDefaultTemplateID: (ID: WireNumber): number | false =>
    tree.getPath(ID)?.findLast((node) => node.defaultTemplateID)?.defaultTemplateID ?? false,
})
