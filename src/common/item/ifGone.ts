import { LostAnswer } from '@/core/errors/lostAnswer'
import { isFinalRefusal } from '@/core/http/refusals'

/**
 * What the lost answer to a deletion was: `true` if the item can no longer be read, or if what was read says `false`.
 * Rejects while nobody can say.
 */
export async function ifGone(reading: Promise<unknown>): Promise<true | undefined> {
  try {
    return (await reading) === false ? true : undefined
  } catch (failure) {
    if (isFinalRefusal(failure)) return true
    throw failure
  }
}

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
