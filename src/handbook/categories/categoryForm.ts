import { recipientResult } from '@/common/pickers/recipients/recipientRef'
import type { HandbookCategoryRecord } from '@/core/reference/handbookCategories'
import { userCount } from '@/shell/recipients/userCount'
import { storedRecipients, recipientsToJson, type WireRecipientSet } from '@/shell/recipients/recipientSet'

/** As the server counts them. */
export const APPROVAL = { none: 0, own: 1, inherited: 2 } as const
type Approval = (typeof APPROVAL)[keyof typeof APPROVAL]

type People = ReturnType<typeof storedRecipients>
type Permission = 'readPermission' | 'editPermission' | 'approvalPermission'

export interface NewCategory {
  name: string
  defaultTemplateID: number | null
}

export interface CategoryForm {
  name: string
  defaultTemplateID: number | null
  /** The category above; null at the top of the tree. */
  parentID: number | null
  /** Without its own readers or editors, a category takes those from above. */
  restrictsReaders: boolean
  readers: People
  restrictsEditors: boolean
  editors: People
  approval: Approval
  approvers: People
  /** How many of them have to agree. */
  approveCount: number
}

function approvalOf({ approvalPermission: own }: HandbookCategoryRecord, hasParent: boolean): Approval {
  if (own == null) return hasParent ? APPROVAL.inherited : APPROVAL.none
  return typeof own === 'object' ? APPROVAL.own : APPROVAL.none
}

/** What a form starts with. `path` leads from the root down to the category. */
export function toCategoryForm(path: readonly HandbookCategoryRecord[]): CategoryForm | undefined {
  const category = path.at(-1)
  if (!category) return undefined
  const { name, zubID, readPermission, editPermission, approvalPermission, approveCount, defaultTemplateID } =
    category
  const people = (set?: WireRecipientSet | 0 | null) => storedRecipients(set ? set : {}, { zubID })
  return {
    name,
    defaultTemplateID,
    parentID: path.at(-2)?.ID ?? null,
    restrictsReaders: readPermission != null,
    readers: people(readPermission),
    restrictsEditors: editPermission != null,
    editors: people(editPermission),
    approval: approvalOf(category, path.length > 1),
    approvers: people(approvalPermission),
    approveCount: approveCount || 1,
  }
}

/** What holds for a category that has no setting of its own: that of the nearest category above. */
export function inheritedFrom(path: readonly HandbookCategoryRecord[], permission: Permission) {
  return path.slice(0, -1).findLast((category) => category[permission] != null)?.[permission] ?? null
}

/** How many members can approve. A group stands for all that are active in it. */
export const countApprovers = ({ approvers }: Pick<CategoryForm, 'approvers'>): number =>
  userCount.getUserCount(approvers.map((approver) => recipientResult(approver).ref))

export function toCategoryRequest(path: readonly HandbookCategoryRecord[], form: CategoryForm) {
  const category = path.at(-1)
  const own = (isOwn: boolean, people: People) => (isOwn ? recipientsToJson(people) : null)
  return {
    categoryID: category?.ID,
    name: form.name.trim(),
    newParent: path.length > 1 ? (form.parentID ?? path[0]?.ID) : undefined,
    defaultTemplateID: form.defaultTemplateID,
    readRights: own(form.restrictsReaders, form.readers),
    editRights: own(form.restrictsEditors, form.editors),
    approvalBy: own(form.approval === APPROVAL.own, form.approvers),
    approveCount:
      form.approval === APPROVAL.none ? null : Math.max(1, Math.min(form.approveCount, countApprovers(form))),
    approvalSetting: form.approval,
  }
}
