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

export function chargesOf({ articles }: MinibarRecord): NonNullable<ChargeRequest['charges']> {
  return articles.filter(({ used }) => used).map(({ ID, used }) => ({ articleID: ID, count: used }))
}
