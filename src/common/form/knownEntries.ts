import { storedList } from '../unsent/storedList'

interface KnownKind {
  /** What is counted, such as "task". */
  ID: string
  newestID: number
  /** The latest that this phone has made, if the answer has named them. */
  made: number[]
}

const MOST_MADE = 50
const PAUSE_MS = 500

const stored = storedList<KnownKind>('knownEntries')
/** What was learned since the last look into the store. */
const news = new Map<string, { newestID: number; made: number[] }>()

let timer: ReturnType<typeof setTimeout> | undefined

/** With one timer for a whole list, whose entries are noted one by one. */
function storeSoon(): void {
  timer ??= setTimeout(() => {
    timer = undefined
    void stored.update(withNews)
  }, PAUSE_MS)
}

function withNews(list: KnownKind[]): KnownKind[] {
  const known = new Map(list.map((one) => [one.ID, one]))
  for (const [ID, { newestID, made }] of news) {
    const former = known.get(ID)
    known.set(ID, {
      ID,
      newestID: Math.max(newestID, former?.newestID ?? 0),
      made: [...new Set([...(former?.made ?? []), ...made])].slice(-MOST_MADE),
    })
  }
  return [...known.values()]
}

/**
 * Which entries the phone has heard of. IDs count up, so what it makes next has a higher one. Each kind notes its entries where their
 * answers are read, so that nobody has to ask for them.
 */
export const knownEntries = {
  note(kind: string, ID: number): void {
    const { newestID = -1, made = [] } = news.get(kind) ?? {}
    if (ID <= newestID) return
    news.set(kind, { newestID: ID, made })
    storeSoon()
  },

  /** The answer to a save has named it. */
  noteMade(kind: string, ID: number): void {
    knownEntries.note(kind, ID)
    news.get(kind)?.made.push(ID)
    storeSoon()
  },

  /** Nothing for a kind of which the phone has seen no entry yet. */
  of: async (kind: string): Promise<KnownKind | undefined> =>
    withNews(await stored.read()).find(({ ID }) => ID === kind),
}
