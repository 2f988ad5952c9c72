import type { ChargeRequest, MinibarRecord, StockChange } from './minibarApi'

/** Stock changes name no minibar, so an article that stands in two of them gets its count in both. */
export function updateConsumptionState(
  minibarList: readonly MinibarRecord[],
  changes: readonly StockChange[],
): MinibarRecord[] {
  return minibarList.map((minibar) => ({
    ...minibar,
    articles: minibar.articles.map((article) => ({
      ...article,
      used: changes.findLast(({ articleID }) => articleID === article.ID)?.articleCount ?? article.used,
    })),
  }))
}

/** Those that hold an article whose stock has changed. The others may still have to be counted. */
export function bookedAmong(
  minibarList: readonly MinibarRecord[],
  changes: readonly StockChange[],
): ReadonlySet<number> {
  const isChanged = ({ ID }: { ID: number }) => changes.some(({ articleID }) => articleID === ID)
  return new Set(minibarList.filter(({ articles }) => articles.some(isChanged)).map(({ ID }) => ID))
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
