import { WordedFailure } from '@/core/errors/WordedFailure'
import { unlessRefused } from '@/core/http/refusals'
import { absenceText } from '@/shell/detail/absenceText'

/** Reads an entry right before a change of it is saved. `isIt` tells it from another one that came in its place. */
export async function readAgain<Entry>(
  reading: Promise<Entry | undefined>,
  isIt: (entry: Entry) => boolean = () => true,
): Promise<Entry> {
  const entry = await unlessRefused(reading)
  if (entry === undefined || !isIt(entry)) throw new WordedFailure(absenceText('gone'))
  return entry
}

interface Tree<Node> {
  refresh: () => Promise<boolean>
  getPath: (ID: number) => Node[] | null
}

/** The same of an entry of a tree that is read as a whole. Gives the way to it from its root. */
export const readPathAgain = <Node>(tree: Tree<Node>, ID: number): Promise<Node[]> =>
  readAgain(tree.refresh().then(() => tree.getPath(ID) ?? undefined))
