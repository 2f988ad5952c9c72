import type { IntentInfos, IntentResult } from '@/shell/intents/quivoraIntent'

export type Facts = { [Name in keyof IntentInfos]-?: NonNullable<IntentInfos[Name]> }

/** What follows from one fact for whoever has asked for an entry. */
export interface FollowingStep<Fact> {
  /** `isAgain` says that an earlier try may have arrived. After a failure that is no refusal it is tried again. */
  run: (fact: Fact, answer: IntentResult, isAgain: boolean) => Promise<unknown>
  /** For what the member can do something about. */
  tellRefusal?: (failure: unknown) => unknown
}

/** By the fact that asks for it. */
export type FollowingSteps = { [Name in keyof Facts]?: () => Promise<FollowingStep<Facts[Name]>> }

/** Apart from `whenSaved`, which a start can do without. */
export const followingSteps: FollowingSteps = {}
