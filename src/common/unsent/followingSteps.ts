import type { IntentInfos, IntentResult } from '@/shell/intents/quivoraIntent'

export type Facts = { [Name in keyof IntentInfos]-?: NonNullable<IntentInfos[Name]> }

/** What is done with one fact once the entry is saved. */
export interface FollowingStep<Fact> {
  /** `isAgain` says that an earlier try may have arrived. After a failure that is no refusal it is tried again. */
  run: (fact: Fact, answer: IntentResult, isAgain: boolean) => Promise<unknown>
  /** Left out where the member can do nothing about a refusal. */
  tellRefusal?: (failure: unknown) => unknown
}

/** Each under the name that its fact has in `IntentInfos`. */
export type FollowingSteps = { [Name in keyof Facts]?: () => Promise<FollowingStep<Facts[Name]>> }

/** Filled by `app/startFollowing`. */
export const followingSteps: FollowingSteps = {}
