import { isSame } from '@/lib/collections/keepSame'
import type { ChargeRequest, MinibarRecord, StockChange } from './minibarApi'

/** Stock changes name no minibar, so an article that stands in two of them gets its count in both. */
export function updateConsumptionState(
  minibarList: readonly MinibarRecord[],
  changes: readonly StockChange[],
): MinibarRecord[] {
  const changeOf = ({ ID }: { ID: number }) => changes.findLast(({ articleID }) => articleID === ID)
  return minibarList.map((minibar) => ({
    ...minibar,
    isBooked: minibar.articles.some(changeOf),
    articles: minibar.articles.map((article) => ({
      ...article,
      used: changeOf(article)?.articleCount ?? article.used,
    })),
  }))
}

export const usedOf = ({ articles }: MinibarRecord, articleID: number): number | undefined =>
  articles.find(({ ID }) => ID === articleID)?.used

/** Such as "3 × Beer, 1 × Cola". */
export const consumptionText = (articles: MinibarRecord['articles']): string =>
  articles
    .filter(({ used }) => used)
    .map(({ title, used }) => `${used} × ${title}`)
    .join(', ')

export function chargesOf({ articles }: MinibarRecord): NonNullable<ChargeRequest['charges']> {
  return articles.filter(({ used }) => used).map(({ ID, used }) => ({ articleID: ID, count: used }))
}

export const isChargedAs = (one: MinibarRecord, other: MinibarRecord): boolean =>
  isSame(chargesOf(one), chargesOf(other))

/** Whether `count`, of a member who knows the minibar as `known`, would take the place of others' count in what is booked `now`. */
export function replacesOthers(
  count: MinibarRecord,
  now: MinibarRecord,
  known: MinibarRecord | undefined,
): boolean {
  // No article tells of "No consumption".
  if (!chargesOf(now).length) return true
  const before = known ? (ID: number) => usedOf(known, ID) : () => 0
  return now.articles.some(({ ID, used }) => used !== usedOf(count, ID) && used !== before(ID))
}

/** Whether what is booked `now` is no news to a member who knows the minibar as `known`. */
export const isKnownAs = (now: MinibarRecord, known: MinibarRecord | undefined): boolean =>
  !now.isBooked || (known?.isBooked === true && isChargedAs(now, known))
