/*
 * Shows the minibars of a room and records what was taken from them. The minibars are not stored
 * but derived from the unit at each request, while bookings are kept for the demo by minibar and
 * day. Searching can look at any day, whereas debiting and resetting replace the bookings of
 * today.
 */
import type { SearchAnswer } from '@/housekeeping/minibar/minibarApi'
import type { Api, Call } from '../api'
import { dayFromToday, dayOfText } from '../clock'
import { hasRight, memberOf } from '../hotel/hotel'
import { badRequest, refuse } from '../refusals'
import { defineState } from '../state'
import type { DemoUnit } from './model'
import { housekeepingOf } from './state'

const DRINKS = {
  ID: 1,
  title: 'Minibar',
  articles: [
    { ID: 1, title: 'Still water', price: '3.50' },
    { ID: 2, title: 'Schwarzkirschschorle', price: '4.50' },
    { ID: 3, title: 'Beer', price: '5.00' },
    { ID: 4, title: 'Salted nuts', price: '4.00' },
    { ID: 5, title: 'Chocolate', price: '3.00' },
  ],
}

const WINES = {
  ID: 2,
  title: 'Wine cooler',
  articles: [
    { ID: 6, title: 'White wine', price: '24.00' },
    { ID: 7, title: 'Sparkling wine', price: '32.00' },
  ],
}

interface Booking {
  minibarID: number
  day: number
  articleID: number
  articleCount: number
}

export const stockOf = defineState((): { bookings: Booking[] } => ({ bookings: [] }))

/** Every guest room has a minibar, and a suite a wine cooler as well. */
function minibarsOf(unit: DemoUnit) {
  if (unit.roomType !== 'room') return []
  // A group ID that ends in 2 marks a suite: 12 gets both types, 11 only the drinks.
  const types = unit.superSettingGroupID % 10 === 2 ? [DRINKS, WINES] : [DRINKS]
  // The type's digit is appended to the unit ID, so unit 305 has the minibars 3051 and 3052. This
  // stays unique only while type IDs have a single digit.
  return types.map((type) => ({ ...type, ID: unit.ID * 10 + type.ID, minibarTypeID: type.ID }))
}

export function minibarRoutes(api: Api): void {
  const { demo } = api

  function requestedMinibars({ body, userID }: Call, ...actions: string[]) {
    const unit =
      housekeepingOf(demo).units.find(({ ID }) => ID === body.number('unitID')) ?? refuse('room not found')
    // One of the given actions is enough: reading suffices to search, but booking takes the right
    // to use.
    const may = actions.some((action) => hasRight(memberOf(demo, userID), unit.zubID, 'minibar', action))
    return may ? minibarsOf(unit) : refuse('no permission')
  }

  // Only the minibars of the requested unit are searched, so the ID of one in another room is
  // turned down.
  const requestedMinibar = (call: Call) =>
    requestedMinibars(call, 'use').find(({ ID }) => ID === call.body.number('minibarID')) ??
    badRequest('the unit has no such minibar')

  function replaceBookings(minibarID: number, counts: Pick<Booking, 'articleID' | 'articleCount'>[]) {
    const stock = stockOf(demo)
    const day = dayFromToday(0)
    // Only today's bookings of this minibar are dropped before the new ones go in. Sending the
    // same counts twice therefore leaves them as they were instead of adding up.
    stock.bookings = [
      ...stock.bookings.filter((booking) => booking.minibarID !== minibarID || booking.day !== day),
      ...counts.map((count) => ({ ...count, minibarID, day })),
    ]
    return { success: true }
  }

  api.post('minibar/searchMinibar', (call): SearchAnswer => {
    const minibarList = requestedMinibars(call, 'use', 'read')
    const day = call.body.has('date') ? dayOfText(call.body.text('date')) : dayFromToday(0)
    const minibarStockChanges = stockOf(demo).bookings.filter(
      (booking) => booking.day === day && minibarList.some(({ ID }) => ID === booking.minibarID),
    )
    return { minibarList, minibarStockChanges }
  })

  api.post('minibar/debitMinibarStock', (call) => {
    const { ID, articles } = requestedMinibar(call)
    const charges = call.body.records('charges')
    // An article without a charge is booked as 0, and a charge for an article that the minibar
    // lacks is ignored. Charging two beers stores 2 for article 3 and 0 for the other four drinks
    // and snacks.
    const countOf = (articleID: number) =>
      charges.find((charge) => charge.number('articleID') === articleID)?.number('count') ?? 0
    return replaceBookings(
      ID,
      articles.map((article) => ({ articleID: article.ID, articleCount: countOf(article.ID) })),
    )
  })

  // With no counts to add, today's bookings disappear altogether, whereas a debit without charges
  // stores zeros.
  api.post('minibar/resetMinibarStock/:minibarID', (call) => replaceBookings(requestedMinibar(call).ID, []))
}
