import type { WireReactionPool } from '@/common/reactions/reactionRecord'
import { defineState, type Demo } from '../state'

export type ReactionKey = `${'moment' | 'comment'}:${number}`

const stateOf = defineState(() => new Map<ReactionKey, Map<number, number>>())

/** The reaction type of each member who has reacted. */
export function reactionsTo(demo: Demo, key: ReactionKey): Map<number, number> {
  const reactions = stateOf(demo).get(key) ?? new Map<number, number>()
  stateOf(demo).set(key, reactions)
  return reactions
}

/** A moment's or comment's `subjectReactionPool` as this member gets it. */
export function embedReactions(demo: Demo, key: ReactionKey, viewerID: number): WireReactionPool {
  const reactions = reactionsTo(demo, key)
  const reactionPoolSummary: Record<string, number> = {}
  for (const typeID of reactions.values())
    reactionPoolSummary[typeID] = (reactionPoolSummary[typeID] ?? 0) + 1
  return { reactionPoolSummary, reactionTypeID: reactions.get(viewerID) ?? null }
}
