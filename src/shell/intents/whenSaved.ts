import { rootBus } from '@/lib/rootBus'
import type { IntentInfos, IntentResult } from './quivoraIntent'

type Facts = { [Name in keyof IntentInfos]-?: NonNullable<IntentInfos[Name]> }

/** What follows for whoever has asked, by the fact that asks for it. Each sees to its own failure. */
export type FollowingSteps = {
  [Name in keyof Facts]?: () => Promise<(facts: Facts[Name], answer: IntentResult) => unknown>
}

let steps: FollowingSteps = {}

async function follow<Name extends keyof Facts>(
  name: Name,
  facts: Facts[Name],
  answer: IntentResult,
): Promise<void> {
  const step = await steps[name]?.()
  await step?.(facts, answer)
}

/**
 * What is done for whoever has asked for an entry, once it is saved. The asking screen may have gone by then, or the app have
 * ended, so it follows from plain data, which is kept with the form and with its draft.
 */
export const whenSaved = {
  setSteps(given: FollowingSteps): void {
    steps = given
  },

  /** What a draft has to keep of the facts. */
  factsIn(infos: IntentInfos = {}): IntentInfos | undefined {
    const facts = Object.entries(infos).filter(([name, value]) => name in steps && value)
    return facts.length ? Object.fromEntries(facts) : undefined
  },

  async carryOut(infos: IntentInfos | undefined, answer: IntentResult): Promise<void> {
    const facts = Object.entries(whenSaved.factsIn(infos) ?? {}) as [keyof Facts, never][]
    if (!facts.length) return
    await Promise.allSettled(facts.map(([name, value]) => follow(name, value, answer)))
    // The entry or its origin may be open by now, and have been read without all that.
    rootBus.emit('readAnew', 'outdated')
  },
}
