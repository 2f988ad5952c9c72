/*
 * Turns the counts of a reaction pool into what is read on screen: the used types in order, and a
 * short text that sets the member apart from the others.
 */
import { t, tKey, tn } from '@/i18n/lang'
import type { ReactionPool, ReactionType } from './reactionRecord'

export const reactionName = ({ name }: ReactionType) => tKey(name, 'reactions')

function totalOf({ reactionPoolSummary }: ReactionPool): number {
  return Object.values(reactionPoolSummary).reduce<number>((sum, count = 0) => sum + count, 0)
}

/** The types that somebody has used, the most frequent first. */
export function usedTypes(types: readonly ReactionType[], pool: ReactionPool) {
  // `map` makes a new array of copies, so the sorting leaves the caller's `types` alone.
  return types
    .map((type) => ({ ...type, count: pool.reactionPoolSummary[type.id] ?? 0 }))
    .filter(({ count }) => count > 0)
    .sort((a, b) => b.count - a.count)
}

export function summaryText(pool: ReactionPool, asText: boolean): string {
  const total = totalOf(pool)
  if (!asText || !pool.reactionTypeID) return String(total)
  // The total includes the member's own reaction: counts of 1 and 3 make 4, which reads "You and 3
  // others".
  const others = total - 1
  if (others <= 0) return t('You', 'reactions')
  return tn('You and %count% other', 'You and %count% others', others, 'reactions', { '%count%': others })
}
