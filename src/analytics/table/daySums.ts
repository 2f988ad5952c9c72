import { ajax } from '@/core/http/ajax'
import { ensureHolds } from '@/core/http/answers'
import { isRecord } from '@/lib/wire'
import { sinceAndUntil, type Period } from '../period/period'

/** Summed daily statistics by their keys. A value may be missing or null. */
export type Sums = Record<string, unknown>

interface SumsAnswer {
  /** An empty map is written as `[]`. */
  result?: unknown
}

/**
 * The sums of a period. With `groupZubs` they come by zub, and for a single zub some come by member below that; without
 * it there is one set for all the zubs.
 */
export async function getDaySums(
  zubs: readonly number[],
  types: readonly string[],
  period: Period,
  { groupZubs = true } = {},
): Promise<Sums> {
  const answer = await ajax<SumsAnswer>('qvStatistic/getStatistics').post({
    zubs,
    types,
    period: 'day',
    sumTypes: true,
    groupZubs,
    ...sinceAndUntil(period),
  })
  const { result } = ensureHolds(answer, 'result')
  return isRecord(result) ? result : {}
}
