import { LostAnswer } from '@/core/errors/lostAnswer'
import type { Reference } from '@/core/reference/reference'
import type { TreeOperations } from '@/core/reference/tree'
import { createOnce } from './sendOnce'
import type { SentEntry } from './sentEntry'

interface Named {
  ID: number
  name: string
}

interface ListedOptions {
  kind: string
  /** The entry that the form changes. Nothing for a new one. */
  edited?: number
  /** All that the member can change. */
  contents: () => object
  /** All entries, as the server has them now. */
  list: () => Promise<readonly Named[]>
  /** Changes the entry with that ID, or makes a new one. */
  save: (ID: number | undefined) => Promise<unknown>
}

/** Those of a list that tells only names. IDs count up. */
export const newestFirst = <Entry extends Named>(entries: readonly Entry[]): SentEntry<Entry>[] =>
  entries.toSorted((a, b) => b.ID - a.ID).map((saved) => ({ ID: saved.ID, title: saved.name, saved }))

/** `createOnce` for what is set up by name, such as a type or a label: its list is short, and read as a whole. */
export function createListed({ kind, edited, contents, list, save }: ListedOptions) {
  return createOnce<Named | undefined>({
    kind: () => kind,
    contents,
    newest: () => (edited ? undefined : async () => newestFirst(await list())),
    async save(arrived) {
      await save(arrived?.ID ?? edited)
      return arrived
    },
  })
}

/** The entries below one of a tree, for `createListed`. */
export async function listBelow(tree: Reference<unknown> & TreeOperations, parentID: number) {
  if (!(await tree.refresh())) throw new LostAnswer(undefined)
  return tree.find(parentID)?.children ?? []
}
