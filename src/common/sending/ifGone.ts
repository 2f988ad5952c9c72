import { LostAnswer } from '@/core/errors/lostAnswer'
import { thereIf, unclear, type Outcome } from '@/core/errors/outcome'
import { unlessRefused } from '@/core/http/refusals'

/** What has become of an action, by what it has ended: it is there if that is no longer so, or if the item can no longer be read. */
export const ifNoLonger = async (isSo: Promise<boolean>): Promise<Outcome> =>
  thereIf(!(await unlessRefused(isSo)))

/** The same of a deletion, by reading the item. */
export const ifGone = (reading: Promise<object>): Promise<Outcome> => ifNoLonger(reading.then(() => true))

/** The same of an entry that is only read with its list. A list that is refused says nothing about it. */
export async function ifMissing(
  reading: Promise<readonly { ID: number }[] | undefined>,
  missingID: number,
): Promise<Outcome> {
  const entries = await reading
  return entries ? thereIf(!entries.some(({ ID }) => ID === missingID)) : unclear
}

interface Tree {
  refresh: () => Promise<boolean>
  getPath: (ID: number) => unknown
}

/** The same of an entry of a tree that is read as a whole. */
export async function ifPruned(tree: Tree, prunedID: number): Promise<Outcome> {
  if (!(await tree.refresh())) throw new LostAnswer(undefined)
  return thereIf(!tree.getPath(prunedID))
}
