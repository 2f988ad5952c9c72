import { WordedFailure } from '@/core/errors/WordedFailure'
import { unlessRefused } from '@/core/http/refusals'
import { t } from '@/i18n/lang'
import { within } from '@/lib/within'
import { absenceText } from '@/shell/detail/absenceText'
import { contentOf } from '@/ui/markup/inert'

const LONGEST_LOOK_MS = 4000

/** Reads an entry right before a change of it is saved. `isIt` tells it from another one that came in its place. */
export async function readAgain<Entry>(
  reading: Promise<Entry | undefined>,
  isIt: (entry: Entry) => boolean = () => true,
): Promise<Entry> {
  const entry = await unlessRefused(reading)
  if (entry === undefined || !isIt(entry)) throw new WordedFailure(absenceText('gone'))
  return entry
}

/** What was read by `readAgain`, or nothing while nobody can tell: a server that does not answer is not waited for. */
export const ifKnown = <Entry>(reading: Promise<Entry>): Promise<Entry | undefined> =>
  within(
    LONGEST_LOOK_MS,
    reading.catch((failure: unknown) => {
      if (failure instanceof WordedFailure) throw failure
      return undefined
    }),
  )

/** What a sheet begins with: the entry as it is now, or else as it was `shown`. Rejects if it has gone. */
export const asItIsNow = async <Entry>(
  reading: Promise<Entry | undefined>,
  shown: NoInfer<Entry>,
): Promise<Entry> => (await ifKnown(readAgain(reading))) ?? shown

interface Look<Entry> {
  isSame: (now: Entry) => boolean
  /** Brings what has changed before the member. */
  show?: (now: Entry) => unknown
  /** Says why nothing was sent. */
  reasonOf?: (now: Entry) => string | undefined
}

/**
 * Nobody agrees to what they have not read, nor undoes it: what has changed since it was on show comes first, and they decide again. For
 * the `catchUp` of a step, with a `reading` by `readAgain`. Rejects with what the member is to hear.
 */
export async function ensureAsShown<Entry>(
  reading: Promise<Entry>,
  { isSame, show, reasonOf }: Look<Entry>,
): Promise<void> {
  const now = await ifKnown(reading)
  if (now === undefined || isSame(now)) return
  await within(LONGEST_LOOK_MS, Promise.resolve(show?.(now)))
  throw new WordedFailure(reasonOf?.(now) ?? t('This has just been changed. Please read it again.', 'tasks'))
}

/** Whether both say the same to whoever reads these facts. */
export const readsSame = <Entry>(one: Entry, other: Entry, facts: readonly (keyof Entry)[]): boolean =>
  facts.every((fact) => contentOf(String(one[fact])) === contentOf(String(other[fact])))

interface Tree<Node> {
  refresh: () => Promise<boolean>
  getPath: (ID: number) => Node[] | null
}

/** The same of an entry of a tree that is read as a whole. Gives the way to it from its root. */
export const readPathAgain = <Node>(tree: Tree<Node>, ID: number): Promise<Node[]> =>
  readAgain(tree.refresh().then(() => tree.getPath(ID) ?? undefined))
