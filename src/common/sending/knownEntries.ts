import { debounce } from '@/lib/debounce'
import { storedList } from '../unsent/storedList'

/** Under the name of what is counted, such as "task". */
const stored = storedList<{ ID: string; newestID: number }>('knownEntries')
const newest = new Map<string, number>()
/** Once for a whole list, whose entries are noted one by one. */
const storeSoon = debounce(() => void stored.update(withNews))

function withNews(list: { ID: string; newestID: number }[]) {
  for (const { ID, newestID } of list) newest.set(ID, Math.max(newestID, newest.get(ID) ?? 0))
  return [...newest].map(([ID, newestID]) => ({ ID, newestID }))
}

/**
 * Which entries the phone has heard of. IDs count up, so what it makes next has a higher one. Each kind notes its entries where their
 * answers are read, so that nobody has to ask for them.
 */
export const knownEntries = {
  note(kind: string, ID: number): void {
    if (ID <= (newest.get(kind) ?? -1)) return
    newest.set(kind, ID)
    storeSoon()
  },

  /** Nothing for a kind of which the phone has seen no entry yet. */
  newestOf: async (kind?: string): Promise<number | undefined> =>
    withNews(await stored.read()).find(({ ID }) => ID === kind)?.newestID,
}
