import { WordedFailure } from '@/core/errors/WordedFailure'
import { unlessRefused } from '@/core/http/refusals'
import { t } from '@/i18n/lang'
import { absenceText } from '@/shell/detail/absenceText'
import { secondTap } from '@/ui/gestures/secondTap'
import { toast } from '@/ui/toast/toast'
import { tellOutdated } from '../form/sendOnce'

/** Reads an entry right before a change of it is saved. `isIt` tells it from another one that came in its place. */
export async function readAgain<Entry>(
  reading: Promise<Entry | undefined>,
  isIt: (entry: Entry) => boolean = () => true,
): Promise<Entry> {
  const entry = await unlessRefused(reading)
  if (entry === undefined || !isIt(entry)) throw new WordedFailure(absenceText('gone'))
  return entry
}

/**
 * Nobody decides on what they have not read: what has changed since it was on show comes first. With this answer to an action's
 * `ask`, nothing is sent.
 */
export async function showFirst(
  reload: () => unknown = tellOutdated,
  reason = t('This has just been changed. Please read it again.', 'tasks'),
): Promise<false> {
  await reload()
  void secondTap.keepOut()
  toast.show(reason)
  return false
}

interface Tree<Node> {
  refresh: () => Promise<boolean>
  getPath: (ID: number) => Node[] | null
}

/** The same of an entry of a tree that is read as a whole. Gives the way to it from its root. */
export const readPathAgain = <Node>(tree: Tree<Node>, ID: number): Promise<Node[]> =>
  readAgain(tree.refresh().then(() => tree.getPath(ID) ?? undefined))
