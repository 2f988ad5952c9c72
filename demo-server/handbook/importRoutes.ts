/*
 * Registers the import endpoints through onImport, which checks the category right before it runs
 * an endpoint's own function and adds the result to the success answer. Those functions store
 * nothing: they read the fields they expect and return fixed data.
 */
import type { Api, Call } from '../api'
import { hasRight, memberOf } from '../hotel/hotel'
import { mark } from '../lang'
import { HANDBOOK_CATEGORY as IN } from '../reference/categories'
import { refuse } from '../refusals'
import { ticketsOf } from '../uploads/pools'

/** The imports are the real server's business. Here they check what they are sent, and answer the same each time. */
export function importRoutes(api: Api): void {
  const { demo } = api

  function onImport(endpoint: string, answer: (call: Call) => object): void {
    api.post(endpoint, (call) => {
      const member = memberOf(demo, call.userID)
      if (!hasRight(member, call.body.number('zubID'), 'handbook', 'category')) refuse('no access')
      return { success: true, ...answer(call) }
    })
  }

  onImport('handbook/import/articles', ({ body }) => {
    // The values are not used; reading them is the check.
    for (const name of ['url', 'fileUrl']) body.text(name)
    body.number('categoryID')
    // An unknown ticket and a ticket without added files are refused alike.
    if (!ticketsOf(demo).get(body.text('ticket'))?.added.length) refuse('no file')
    return {}
  })
  onImport('confluence/articles/import', ({ body }) => {
    for (const name of ['tag', 'brand']) body.text(name)
    body.number('categoryID')
    return {}
  })
  onImport('confluence/articles/update', ({ body }) => {
    body.number('category')
    return {}
  })
  onImport('confluence/articles/show', ({ body }) => {
    body.oneOf('showInactive', ['Y', 'N'])
    return {}
  })
  onImport('confluence/articles/countDetails', () => ({
    importedDataCount: [
      { category: IN.housekeeping, articles: 24, inactive: 2, lastImportState: mark('finished', 'article') },
      { category: IN.kitchen, articles: 9, inactive: 0, lastImportState: mark('finished', 'article') },
    ],
  }))
  // The lists agree with the counts given by countDetails: two inactive articles for housekeeping,
  // none for the kitchen. Whoever changes one has to change the other.
  onImport('confluence/articles/inactive', ({ body }) => ({
    inactiveList:
      body.number('category') === IN.housekeeping
        ? [
            { sourceID: '48211', title: 'Folding towels for the pool' },
            { sourceID: '48377', title: 'The old linen cupboards' },
          ]
        : [],
  }))
}
