import type { WireNumber } from '@/lib/wire'
import { leadsOn, type PageAnswer } from './pages'

/**
 * Reads a listing that begins with the newest, page by page, until it comes to what the phone has known before. Without a
 * `newestID` that is its first page.
 */
export async function readBack<Answer extends PageAnswer, Entry>(
  read: (first: WireNumber | undefined) => Promise<Answer>,
  entriesIn: (answer: Answer) => readonly Entry[],
  idOf: (entry: Entry) => number,
  newestID = Infinity,
): Promise<Entry[]> {
  const all: Entry[] = []
  let first: WireNumber | undefined
  for (;;) {
    const answer = await read(first)
    const entries = entriesIn(answer)
    all.push(...entries)
    const isBack = entries.some((entry) => idOf(entry) <= newestID)
    if (isBack || !entries.length || !leadsOn({ first, answer }, false)) return all
    first = answer.next ?? undefined
  }
}
