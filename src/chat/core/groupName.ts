/** The name that a group was given. For want of one, the server may call it "Group Chat". */
export const toGroupName = (name: string | null | undefined): string =>
  !name || name === 'Group Chat' ? '' : name
