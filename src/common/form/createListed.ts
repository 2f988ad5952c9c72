import { LostAnswer } from '@/core/errors/lostAnswer'
import type { Reference } from '@/core/reference/reference'
import type { TreeOperations } from '@/core/reference/tree'
import { createOnce } from './sendOnce'

interface ListedOptions<Entry, Saved> {
  /** The entry that the form changes. Nothing for a new one. */
  edited?: number
  /** All that the member can change. */
  contents: () => object
  /** All entries, as the server has them now. */
  list: () => Promise<readonly Entry[]>
  /** Changes the entry with that ID, or makes a new one. */
  save: (ID: number | undefined) => Promise<Saved>
}

/** `createOnce` for what is set up by name, such as a type or a label: its list is short, and read as a whole. */
export function createListed<Entry extends { ID: number; name: string }, Saved>({
  edited,
  contents,
  list,
  save,
}: ListedOptions<Entry, Saved>) {
  const newest = async () => (await list()).map((saved) => ({ ID: saved.ID, title: saved.name, saved }))
  return createOnce({
    contents,
    newest: () => (edited ? undefined : newest),
    save: (arrived) => save(arrived?.ID ?? edited),
  })
}

/** The entries below one of a tree, for `createListed`. */
export async function listBelow(tree: Reference<unknown> & TreeOperations, parentID: number) {
  if (!(await tree.refresh())) throw new LostAnswer(undefined)
  return tree.find(parentID)?.children ?? []
}
