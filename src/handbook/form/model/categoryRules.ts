import type { HandbookCategoryRecord } from '@/core/reference/handbookCategories'
import { user } from '@/core/session/user'
import { zubs } from '@/core/zubs/zubs'
import { toRecipientSet } from '@/shell/recipients/recipientSet'

type Path = readonly HandbookCategoryRecord[]

/** What holds for a category: its own setting, else that of the nearest one above. `path` leads down to it. */
const settingOf = (path: Path, name: 'editPermission' | 'approvalPermission') =>
  path.findLast((category) => category[name] != null)?.[name] ?? null

/** The member may not write in the category. */
export function categoryInvalid(path: Path, zubID: number): boolean {
  const editors = settingOf(path, 'editPermission')
  const member = user.get()
  if (!editors || user.getUserIsAdmin(member, zubID)) return false
  const { user: members, group: groups } = toRecipientSet(editors)
  return !members.includes(member.ID) && !zubs.getUser2Groups(member.ID).some((ID) => groups.includes(ID))
}

/** Who has to approve what is written in the category; nobody when there is no need. */
export function approversOf(path: Path) {
  const approvers = settingOf(path, 'approvalPermission')
  return approvers ? toRecipientSet(approvers) : undefined
}
