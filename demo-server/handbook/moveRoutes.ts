/*
 * Moves a mixed selection of articles and categories into one target category, item by item. What
 * may not be moved is collected and returned by name, while the rest still moves.
 */
import type { Api } from '../api'
import { memberOf } from '../hotel/hotel'
import { referenceOf } from '../reference/seed'
import { flatten, pathTo } from '../reference/tree'
import { refuse } from '../refusals'
import { mayWriteIn, rightsOn } from './access'
import { currentOf, findArticle } from './store'

/** Articles and categories change their place together. Those that the member may not edit stay. */
export function moveRoutes(api: Api): void {
  const { demo } = api

  api.post('article/moveSelection', ({ body, userID }) => {
    const forest = referenceOf(demo).handbookCategories
    const target = pathTo(forest, body.number('destinationID')).at(-1) ?? refuse('category not found')
    const isAdmin = Boolean(memberOf(demo, userID).record.isAdmin)
    // The selection looks like an array but is keyed by ID, such as 12 for an article and 7 for a
    // category with a length of 2. The length must match the number of other keys.
    const chosen = Object.entries(body.record('itemsList').raw).filter(([key]) => key !== 'length')
    if (body.record('itemsList').number('length') !== chosen.length) refuse('length does not match')

    const unsuccessfulEdits = chosen.flatMap(([key, kind]) => {
      const ID = Number.parseInt(key)
      if (kind === 'article') {
        const article = findArticle(demo, ID) ?? refuse('article not found')
        if (!rightsOn(demo, article, userID).edit) {
          return { ID, itemType: kind, curentVersion: { title: currentOf(article).title } }
        }
        article.categoryID = target.ID
        return []
      }
      const path = pathTo(forest, ID)
      // A root has no parent and so cannot be moved.
      const [category, parent] = [path.at(-1), path.at(-2)]
      if (!category || !parent) return refuse('category not found')
      // A category that holds the target stays, since moving it would cut its subtree off from the
      // root.
      if (!(isAdmin || mayWriteIn(demo, ID, userID)) || flatten(category).includes(target)) {
        return { ID, name: category.name }
      }
      parent.children = parent.children.filter((child) => child !== category)
      target.children.push(category)
      return []
    })
    return { success: true, unsuccessfulEdits }
  })
}
