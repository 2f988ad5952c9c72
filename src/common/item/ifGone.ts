import { LostAnswer } from '@/core/errors/lostAnswer'
import { unlessRefused } from '@/core/http/refusals'

/**
 * What the answer to an action was, by what it has ended: `true` if that is no longer so, or if the item can no longer be
 * read. Rejects while nobody can say.
 */
export const ifNoLonger = async (isSo: Promise<boolean>): Promise<true | undefined> =>
  (await unlessRefused(isSo)) ? undefined : true

/** The same of a deletion, by reading the item. */
export const ifGone = (reading: Promise<object>): Promise<true | undefined> =>
  ifNoLonger(reading.then(() => true))

/** The same of an entry that is only read with its list. A list that is refused says nothing about it. */
export async function ifMissing(
  reading: Promise<readonly { ID: number }[] | undefined>,
  missingID: number,
): Promise<true | undefined> {
  const entries = await reading
  return entries && !entries.some(({ ID }) => ID === missingID) ? true : undefined
}

interface Tree {
  refresh: () => Promise<boolean>
  getPath: (ID: number) => unknown
}

/** The same of an entry of a tree that is read as a whole. */
export async function ifPruned(tree: Tree, prunedID: number): Promise<true | undefined> {
  if (!(await tree.refresh())) throw new LostAnswer(undefined)
  return tree.getPath(prunedID) ? undefined : true
}
