/** A member carries a gender or is a placeholder; a group carries `meta`. The two kinds can share an ID. */
interface UserOrGroup {
  ID: number
  gender?: unknown
  isDummy?: unknown
  meta?: unknown
}

const isMember = (entry: UserOrGroup) => Boolean(entry.gender) || Boolean(entry.isDummy)

function isSame(a: UserOrGroup, b: UserOrGroup): boolean {
  return a.ID === b.ID && ((isMember(a) && isMember(b)) || (Boolean(a.meta) && Boolean(b.meta)))
}

function userOrGroupInList(entry: UserOrGroup, list: readonly UserOrGroup[]): boolean {
  return list.some((other) => isSame(entry, other))
}

export const userOrGroupListHelper = {
  userOrGroupInList,

  getGroupOrUserListDiff: <Entry extends UserOrGroup>(
    list: readonly Entry[],
    other: readonly UserOrGroup[],
  ) => list.filter((entry) => !userOrGroupInList(entry, other)),

  /** Removes the first match from the list itself. */
  removeUserOrGroupFromList<Entry extends UserOrGroup>(entry: UserOrGroup, list: Entry[]): Entry[] {
    const index = list.findIndex((other) => isSame(entry, other))
    if (index >= 0) list.splice(index, 1)
    return list
  },
}
