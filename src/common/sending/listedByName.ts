import { LostAnswer } from '@/core/errors/lostAnswer'
import type { Reference } from '@/core/reference/reference'
import type { TreeOperations } from '@/core/reference/tree'
import { readAgain } from './readAgain'
import type { OnceOptions } from './sendOnce'

/** What `listedByName` gives, whatever the entries are. */
export type SendingByName = Pick<OnceOptions<unknown, unknown>, 'newest' | 'catchUp' | 'send'>

interface ListedOptions<Entry, Saved> {
  /** The entry that the form changes. Nothing for a new one. */
  edited?: number
  /** All entries, as the server has them now. */
  list: () => Promise<readonly Entry[]>
  /** Takes over what others have made of the edited entry since the form was filled. */
  catchUp?: (now: Entry) => unknown
  /** Changes the entry with that ID, or makes a new one. */
  save: (ID: number | undefined) => Promise<Saved>
}

/** How a form sends what is set up by name, such as a type or a label: its list is short, and read as a whole. */
export function listedByName<Entry extends { ID: number; name: string }, Saved>({
  edited,
  list,
  catchUp,
  save,
}: ListedOptions<Entry, Saved>) {
  const read = async () =>
    (await list()).map((saved) => ({
      ID: saved.ID,
      // The form may not have been filled yet.
      isSame: ({ name }: { name?: string }) => saved.name.trim() === name?.trim(),
      title: saved.name,
      saved,
    }))
  return {
    newest: () => (edited ? undefined : { read }),
    catchUp: async () =>
      edited && catchUp?.(await readAgain(list().then((all) => all.find(({ ID }) => ID === edited)))),
    send: (arrived?: { ID: number }) => save(arrived?.ID ?? edited),
  }
}

/** The entries below one of a tree, for `listedByName`. */
export async function listBelow(tree: Reference<unknown> & TreeOperations, parentID: number) {
  if (!(await tree.refresh())) throw new LostAnswer(undefined)
  return tree.find(parentID)?.children ?? []
}
