import { sendWatched } from '@/core/errors/lostAnswer'
import { isFinalRefusal } from '@/core/http/refusals'
import { userCore } from '@/core/session/userCore'
import { rootBus } from '@/lib/rootBus'
import { uuid } from '@/lib/uuid'
import type { IntentInfos, IntentResult } from '@/shell/intents/quivoraIntent'
import { unsentList } from './unsentList'
import { unsentQueue, type UnsentEntry } from './unsentQueue'

type Facts = { [Name in keyof IntentInfos]-?: NonNullable<IntentInfos[Name]> }

/** What follows from one fact for whoever has asked for an entry. */
export interface FollowingStep<Fact> {
  /** `isAgain` says that an earlier try may have arrived. After a failure that is no refusal it is tried again. */
  run: (fact: Fact, answer: IntentResult, isAgain: boolean) => Promise<unknown>
  /** For what the member can do something about. */
  tellRefusal?: (failure: unknown) => unknown
}

/** By the fact that asks for it. */
export type FollowingSteps = { [Name in keyof Facts]?: () => Promise<FollowingStep<Facts[Name]>> }

interface Following extends UnsentEntry {
  name: keyof Facts
  fact: never
  answer: IntentResult
  isAgain: boolean
}

let steps: FollowingSteps = {}

const list = unsentList<Following>('following', { toEntry: (entry) => ({ ...entry, isAgain: true }) })

async function follow({ ID, name, fact, answer, isAgain }: Following): Promise<void> {
  const step = await steps[name]?.()
  try {
    if (step) await sendWatched(() => step.run(fact, answer, isAgain))
  } catch (failure) {
    if (!isFinalRefusal(failure)) throw failure
    step?.tellRefusal?.(failure)
  }
  list.remove(ID)
  // The entry or its origin may be open by now, and have been read without all that.
  if (!list.entries.length) rootBus.emit('readAnew', 'outdated')
}

const queue = unsentQueue<Following, unknown>(list, {
  lineOf: ({ ID }) => ID,
  send: follow,
  held: () => ({ isAgain: true }),
})

/**
 * What is done for whoever has asked for an entry, once it is saved. The asking screen may have gone by then, or the app have
 * ended, so it follows from plain data, which is kept with the form and with its draft, and after that by itself until it is done.
 */
export const whenSaved = {
  setSteps(given: FollowingSteps): void {
    steps = given
  },

  start: queue.start,

  /** What a draft has to keep of the facts. */
  factsIn(infos: IntentInfos = {}): IntentInfos | undefined {
    const facts = Object.entries(infos).filter(([name, value]) => name in steps && value)
    return facts.length ? Object.fromEntries(facts) : undefined
  },

  carryOut(infos: IntentInfos | undefined, answer: IntentResult): void {
    const userID = userCore.get().ID
    for (const [name, fact] of Object.entries(whenSaved.factsIn(infos) ?? {}) as [keyof Facts, never][]) {
      const entry = { ID: uuid.generate(), userID, name, fact, answer, isAgain: false }
      void list.add(entry, { isUrgent: true })
      void queue.deliver(entry.ID)
    }
  },
}
