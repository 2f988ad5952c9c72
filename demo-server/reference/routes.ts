/*
 * Answers the client's requests for reference data: locations, types, categories, meta types and
 * absences. Most handlers take a forest from the seeded state and pass it through `visible`, which
 * keeps the trees of the member's own zubs and converts them for sending. Apart from ending an
 * absence, the handlers only read.
 */
import type { Api } from '../api'
import { DAY } from '../clock'
import { memberOf, zubIDsOf } from '../hotel/hotel'
import { HELP_ZUB, ZUB } from '../hotel/ids'
import { MANAGEMENT_TEMPLATE_CATEGORY } from './categories'
import { referenceOf } from './seed'
import { toWire, type DemoForest } from './tree'

export function referenceRoutes(api: Api): void {
  const data = () => referenceOf(api.demo)
  // Visibility is decided per tree, by zub. Permission fields inside a tree hide nothing here;
  // they are sent along with their nodes.
  const visible = (forest: DemoForest, userID: number) => toWire(forest, zubIDsOf(memberOf(api.demo, userID)))

  api.get('roomLocation/get', ({ userID }) => ({
    success: true,
    locations: visible(data().locations, userID),
  }))
  api.get('repairTypes/get', ({ userID }) => ({ success: true, types: visible(data().repairTypes, userID) }))
  api.get('guestRequestTypes/get', ({ userID }) => ({
    success: true,
    types: visible(data().guestRequestTypes, userID),
  }))

  api.get('tasks2/categories', ({ userID }) => ({
    success: true,
    categories: visible(data().taskCategories, userID),
    defaultCategories: data().defaultCategories,
  }))

  // `visible` would drop the guide, since it is stored under `HELP_ZUB`, so that key is added to
  // the member's own.
  api.get('handbook/categories', ({ userID }) => ({
    success: true,
    categories: toWire(data().handbookCategories, [...zubIDsOf(memberOf(api.demo, userID)), HELP_ZUB]),
  }))

  // Each kind becomes a key of the answer itself, beside `success` and `readOnly`, so a kind must
  // not bear either name.
  api.get('templateCategories/get', ({ userID }) => ({
    success: true,
    ...Object.fromEntries(
      [...data().templateCategories].map(([kind, forest]) => [kind, visible(forest, userID)]),
    ),
    readOnly: memberOf(api.demo, userID).role === 'manager' ? [] : [MANAGEMENT_TEMPLATE_CATEGORY],
  }))

  api.get('meta/getMetaTypes.json', () => ({ types: data().metaTypes }))

  api.get('api/partner', () => ({
    partners: [{ ID: 1, zubID: ZUB.city, name: 'Front desk system', type: 'pms' }],
  }))

  api.get('user/absence.json', () => {
    // Absence times are compared in seconds, hence the division. The start counts as running and
    // the end is stretched by one `DAY`, so an absence still shows on the day that begins at its
    // `endTime`.
    const now = Date.now() / 1000
    const running = [...data().absences].filter(
      ([, { startTime, endTime }]) => Number(startTime) <= now && now < Number(endTime) + DAY,
    )
    return { success: true, absence: Object.fromEntries(running) }
  })

  // Deleting by the caller's own ID means that members can end only their own absence. Without
  // one, the call changes nothing and still succeeds.
  api.get('user/endAbsence', ({ userID }) => {
    data().absences.delete(userID)
    return { success: true }
  })
}
