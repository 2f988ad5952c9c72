import { toFlag, toNumber, type WireNumber } from '@/lib/wire'

/** The reactions to one moment or comment. */
export interface ReactionPool {
  /** How many there are of each type, by type ID; the member's own included. */
  reactionPoolSummary: Partial<Record<string, number>>
  /** The type of the member's own. */
  reactionTypeID: string | null
}

export interface WireReactionPool {
  reactionPoolSummary?: Record<string, WireNumber> | WireNumber[] | null
  reactionTypeID?: WireNumber | null
}

export function toReactionPool({ reactionPoolSummary, reactionTypeID }: WireReactionPool): ReactionPool {
  const counts = Object.entries(reactionPoolSummary ?? {}).map(
    ([id, count]) => [id, toNumber(count)] as const,
  )
  return {
    reactionPoolSummary: Object.fromEntries(counts),
    reactionTypeID: toFlag(reactionTypeID) ? String(reactionTypeID) : null,
  }
}

export interface ReactionType {
  id: string
  /** In English; the catalogues translate it. */
  name: string
  iconUrl?: string
  /** Of a message. The server may say how often a type is used. */
  count?: number
}

export interface MemberReaction {
  userID: number
  reactionTypeID: string
}

/** The fields that name a moment or one of its comments. Every request sends them. */
export type ReactionSubject = { subjectID: number } & Record<string, string | number | boolean | undefined>
