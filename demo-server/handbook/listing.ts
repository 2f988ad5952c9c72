/*
 * Builds the pages of a category and the results of a search. Both start from readable, so an
 * article the member may not read never gets into a list or its paging. For a category, the
 * articles are filtered and sorted, joined with the subcategories and only then cut into pages, so
 * one page can hold both kinds.
 */
import type { Call } from '../api'
import { now } from '../clock'
import type { Fields } from '../fields'
import { HELP_ZUB } from '../hotel/ids'
import { memberOf, zubIDsOf } from '../hotel/hotel'
import { pageOf } from '../paging'
import { referenceOf } from '../reference/seed'
import { flatten, pathTo, type DemoNode } from '../reference/tree'
import { refuse } from '../refusals'
import type { Demo } from '../state'
import { plainText } from '../tasks/names'
import { mayReadCategory, rightsOn } from './access'
import { articlesOf, currentOf, type DemoArticle } from './store'
import { toArticle } from './wire'

/**
 * An article without a review date is never due; one whose date is exactly now is.
 */
const needsReview = ({ reviewStartDate }: DemoArticle) => reviewStartDate !== null && reviewStartDate <= now()

const ORDERS: Record<string, (a: DemoArticle, b: DemoArticle) => number> = {
  alphabetically: (a, b) => currentOf(a).title.localeCompare(currentOf(b).title),
  alphabeticallyDesc: (a, b) => currentOf(b).title.localeCompare(currentOf(a).title),
  createTimeDesc: (a, b) => currentOf(b).createTime - currentOf(a).createTime,
  createTimeAsc: (a, b) => currentOf(a).createTime - currentOf(b).createTime,
}

function sorted(articles: DemoArticle[], body: Fields): DemoArticle[] {
  // An unknown sort falls back to the alphabet. The sort works in place, which is fine for the
  // filtered copy that listCategory passes.
  const inOrder = articles.sort(ORDERS[body.text('sort', '')] ?? ORDERS.alphabetically)
  if (body.text('sortFirst', '') !== 'ReviewArticlesFirst') return inOrder
  // Sorting is stable, so articles due for review come first and both groups keep the order made
  // above.
  return inOrder.sort((a, b) => Number(needsReview(b)) - Number(needsReview(a)))
}

const readable = (demo: Demo, userID: number) =>
  articlesOf(demo).filter((article) => rightsOn(demo, article, userID).read)

/** One category: what lies in it, or all below it that needs a review. */
export function listCategory(demo: Demo, { body, userID }: Pick<Call, 'body' | 'userID'>) {
  const forest = referenceOf(demo).handbookCategories
  // The help zub is open to everyone. This list only picks the default category, the first root
  // the member has, when the request names none.
  const own = [...zubIDsOf(memberOf(demo, userID)), HELP_ZUB]
  const roots = [...forest].flatMap(([zubID, root]) => (own.includes(zubID) ? root : []))
  const categoryID = body.number('categoryID', roots[0]?.ID ?? 0)
  const path = pathTo(forest, categoryID)
  const current = path.at(-1) ?? refuse('not found')
  const onlyReview = body.text('filter', '') === 'reviewOnly'

  // A review list covers the whole subtree, which is why it shows no subcategories to open.
  const within = new Set((onlyReview ? flatten(current) : [current]).map(({ ID }) => ID))
  const articles = readable(demo, userID).filter(
    (article) => within.has(article.categoryID) && (!onlyReview || needsReview(article)),
  )
  const toCategory = ({ ID, name }: DemoNode) => ({ ID, name, type: 'category' })
  const categories = onlyReview
    ? []
    : current.children.filter(({ ID }) => mayReadCategory(demo, ID, userID)).map(toCategory)
  const listed = sorted(articles, body).map((article) => toArticle(demo, article))
  const all = ['articlesFirst', 'ReviewArticlesFirst'].includes(body.text('sortFirst', ''))
    ? [...listed, ...categories]
    : [...categories, ...listed]
  const { entries, ...paging } = pageOf(all, body)
  return {
    success: true,
    results: entries,
    current: toCategory(current),
    isHelpZub: path[0] === forest.get(HELP_ZUB),
    ...paging,
  }
}

/** Those that hold every word, the ones that have them in the title first. */
export function searchArticles(demo: Demo, userID: number, q: string): DemoArticle[] {
  // Blanks at the ends leave no empty words. A query without words matches every readable article.
  const words = q.toLowerCase().split(/\s+/).filter(Boolean)
  const holds = (text: string) => words.every((word) => text.toLowerCase().includes(word))
  return readable(demo, userID)
    .filter((article) => {
      const { title, text, tags } = currentOf(article)
      // The words may be spread out: one in the title and another in the tags is enough to match,
      // though not to be listed first.
      return holds(`${title} ${plainText(text)} ${tags}`)
    })
    .sort((a, b) => Number(holds(currentOf(b).title)) - Number(holds(currentOf(a).title)))
}
