import { sendWatched } from '@/core/errors/lostAnswer'
import { isFinalRefusal } from '@/core/http/refusals'
import { userCore } from '@/core/session/userCore'
import { rootBus } from '@/lib/rootBus'
import { uuid } from '@/lib/uuid'
import type { IntentInfos, IntentResult } from '@/shell/intents/quivoraIntent'
import { followingSteps, type Facts } from './followingSteps'
import { unsentList } from './unsentList'
import { unsentQueue, type UnsentEntry } from './unsentQueue'

interface Following extends UnsentEntry {
  name: keyof Facts
  fact: never
  answer: IntentResult
  isAgain: boolean
}

const list = unsentList<Following>('following', { toEntry: (entry) => ({ ...entry, isAgain: true }) })

async function follow({ ID, name, fact, answer, isAgain }: Following): Promise<void> {
  const step = await followingSteps[name]?.()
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
 * Does what another screen has asked for once the new entry is saved, such as linking it to a room. That screen may have gone by
 * then, or the app have ended. So the wishes are plain data: kept with the form and its draft, and then here until they are done.
 */
export const whenSaved = {
  start: queue.start,

  /** Those for which there is a step, which a draft has to keep. */
  factsIn(infos: IntentInfos = {}): IntentInfos | undefined {
    const facts = Object.entries(infos).filter(([name, value]) => name in followingSteps && value)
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
