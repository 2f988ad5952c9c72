import { missing, there, unclear } from '@/core/errors/outcome'
import { unlessRefused } from '@/core/http/refusals'
import { toStamp } from '@/lib/dates/stamps'
import type { SentTry } from '@/ui/fields/openForms'
import { askToReplace, askWhetherSent, type SentEntry } from './askWhetherSent'
import { copyOf, saysSame } from './written'
import type { Inquiry } from './inquiry'
import { knownEntries } from './knownEntries'
import { findMade, type NewEntry } from './newEntry'
import { sentTries } from './sentTries'

interface Form {
  /** By which its tries are told from those of other forms. */
  ID?: string
  /** What it says now. */
  contents: () => object
  excerpt: () => string | undefined
  /** The hidden item of its draft. */
  draftItem?: () => number | undefined
}

/** For what makes something new, by its list: what is newer than all that the phone knew before, and says the same. */
export function createEntryInquiry<Found>({ ID: ownID, contents, excerpt, draftItem }: Form) {
  type Source = NewEntry<Found>
  let newestAtFirst: number | undefined

  /** Looks for what a try has made. Whoever may make an entry, but not list them, has no list. */
  async function look(tried: SentTry, source: Source) {
    const entries = await unlessRefused(source.read(tried.said ?? contents(), tried.newestID))
    return findMade(tried, entries, await sentTries.besides(ownID, source.kind))
  }

  /** Gives a try with the entry that it has made, or nothing if it has to be sent anew. */
  async function findArrived(former: SentTry, source: Source): Promise<SentTry | undefined> {
    // Whether a later change of it has arrived is not known.
    if (former.arrived) return { ...former, isKnown: false }
    const { said, draftID } = former
    const { news, clear, isSure } = await look(former, source)
    const isNext = source.takesNext && !saysSame(contents(), said)
    const ask = () => askWhetherSent(excerpt(), clear ? [clear] : news, clear !== undefined)
    const arrived = clear && !isNext ? clear : await ask()
    const saysOther = arrived && arrived !== clear && !arrived.isSame(said ?? contents())
    const choice = saysOther ? await askToReplace(arrived) : 'overwrite'
    if (!choice) return findArrived(former, source)
    // What differs from what it `holds`, or may be that of another form, is changed to all that this one says.
    const holds = arrived && isSure(arrived) ? said : undefined
    const found = arrived && {
      ...former,
      arrived,
      isKnown: true,
      said: choice === 'discard' ? copyOf(contents()) : holds,
    }
    // Another form may have found the same one meanwhile.
    const isFree = !found || found.arrived.ID === draftID || (await sentTries.claim(ownID, found))
    return isFree ? found : findArrived(former, source)
  }

  return {
    inquireBy: (source: Source): Inquiry<Found> => ({
      async find(tried) {
        // An entry does not tell whether a later change of it has arrived.
        if (tried.arrived) return unclear
        const { news, clear, isSure } = await look(tried, source)
        if (clear && isSure(clear)) return there(clear.saved)
        return news ? missing : unclear
      },
      async settle(former) {
        const before = await findArrived(former, source)
        const arrived = before?.arrived as SentEntry<Found> | undefined
        const isDone = arrived && before?.isKnown && saysSame(contents(), before.said)
        return { before, ...(isDone && { done: { answer: arrived.saved } }) }
      },
    }),

    /** What the phone has seen by the way may be old, so it looks at what is there while the form is being filled. */
    async getToKnow(source: Source): Promise<void> {
      if (source.newestID !== undefined) return
      const entries = await source.read(contents(), Infinity)
      newestAtFirst = entries && Math.max(0, ...entries.map(({ ID }) => ID))
    },

    /** What the entry that a try makes is to be known by. */
    factsOf: async ({ kind, newestID }: Source): Promise<SentTry> => ({
      kind,
      newestID: newestID ?? (await knownEntries.newestOf(kind)) ?? newestAtFirst,
      draftID: draftItem?.(),
      time: toStamp(new Date()),
    }),

    /** Notes which entry has come of it. Not every answer names that. */
    async noteMade(source: Source, { said = {}, arrived }: SentTry, ID = arrived?.ID): Promise<void> {
      if (!source.kind || source.newestID !== undefined) return
      const news = ID ? [{ ID }] : (await source.read(said))?.filter((entry) => entry.isSame(said))
      const made = Math.max(0, ...(news ?? []).map((entry) => entry.ID))
      if (made) await sentTries.note(`${source.kind} ${made}`, { kind: source.kind, arrived: { ID: made } })
    },
  }
}
