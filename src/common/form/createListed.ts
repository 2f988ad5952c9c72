import { LostAnswer } from '@/core/errors/lostAnswer'
import type { Reference } from '@/core/reference/reference'
import type { TreeOperations } from '@/core/reference/tree'
import { createOnce, isSameText } from './sendOnce'

interface Named {
  ID: number
  name: string
}

interface ListedOptions {
  kind: string
  /** The entry that the form changes. Nothing for a new one. */
  edited?: number
  /** All that the member can change. */
  contents: () => { name: string }
  /** What the phone has of the list already. */
  present: () => readonly Named[]
  /** All entries, as the server has them now. */
  list: () => Promise<readonly Named[]>
  /** Changes the entry with that ID, or makes a new one. */
  save: (ID: number | undefined) => Promise<unknown>
}

/** `createOnce` for what is set up by name, such as a type or a label: its list is short, and read as a whole. */
export function createListed({ kind, edited, contents, present, list, save }: ListedOptions) {
  return createOnce<{ name: string }, Named | undefined>({
    kind: () => kind,
    contents,
    present,
    find: edited
      ? undefined
      : async (isArrival, { name }) =>
          (await list()).find((one) => isArrival({ ID: one.ID }) && isSameText(one.name, name)),
    async save(arrived) {
      await save(arrived?.ID ?? edited)
      return arrived
    },
  })
}

/** The entries below one of a tree, for `createListed`. */
export function listedBelow(tree: Reference<unknown> & TreeOperations, parentID: number) {
  const present = () => tree.find(parentID)?.children ?? []
  return {
    present,
    async list() {
      if (!(await tree.refresh())) throw new LostAnswer(undefined)
      return present()
    },
  }
}
